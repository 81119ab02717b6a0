import type { ReactNode } from 'react'

import { CLICK_DATA_EVENTS_WEB } from '../../foundation/vocabulary/click-data.ts'
import { t } from '../../texts/texts.ts'
import {
  LoadingState,
  Tab,
  TabHead,
  TabLink,
  TabPane,
  ThreeDotsLoading,
} from '../../widgets/screen/screen.ts'
import styles from './event.module.css'
import { explainTab, TabStateView } from './tab-state.tsx'
import type { TabState } from './tab-state.tsx'

const click = CLICK_DATA_EVENTS_WEB

/** In the order in which they are shown. */
const describeTabs = () => ({
  callStack: { name: t('eventPage.tab.callStack'), clickData: click.GAME_CRASH_DETAIL_CALLSTACK },
  general: { name: t('eventPage.tab.general'), clickData: click.GAME_CRASH_DETAIL_GENERAL },
  crashVideo: { name: t('eventPage.tab.crashVideo'), clickData: click.GAME_CRASH_DETAIL_CRASH_VIDEO },
  dxDiagOutput: { name: t('eventPage.tab.dxDiagOutput'), clickData: click.GAME_CRASH_DETAIL_HARDWARE_INFO },
  log: { name: t('eventPage.tab.log'), clickData: click.GAME_CRASH_DETAIL_LOG },
  modules: { name: t('eventPage.tab.modules'), clickData: click.GAME_CRASH_DETAIL_MODULES },
  crashContext: { name: t('eventPage.tab.crashContext'), clickData: click.GAME_CRASH_DETAIL_CRASH_CONTEXT },
  flightRecorder: { name: t('eventPage.tab.flightRecorder'), clickData: undefined },
})
export type EventTabId = keyof ReturnType<typeof describeTabs>

interface EventTabsProps {
  openId: EventTabId
  onOpen(id: EventTabId): void
  /** Null while the crash is loading. */
  states: Record<EventTabId, TabState> | null
  /** Shown at the right end of the tab row. */
  children?: ReactNode
}

export function EventTabs({ openId, onOpen, states, children }: EventTabsProps) {
  const tabs = describeTabs()
  const ids = Object.keys(tabs) as EventTabId[]
  return (
    <Tab>
      <div className={styles.head}>
        <TabHead className={styles.tabs}>
          {ids.map((id) => (
            <TabLink
              key={id}
              tabId={id}
              isActive={id === openId}
              changeTab={onOpen}
              isDisabled={states?.[id].phase === 'lacking'}
              tooltip={states && explainTab(states[id])}
              clickData={tabs[id].clickData}
              text={
                <>
                  {tabs[id].name}
                  {states?.[id].phase === 'reading' && (
                    <ThreeDotsLoading loadingSize="sm" className={styles.reading} />
                  )}
                </>
              }
            />
          ))}
        </TabHead>
        {children}
      </div>
      {states ? (
        ids.map((id) => (
          <TabPane key={id} isActive={id === openId} className={styles.pane}>
            <TabStateView state={states[id]} />
          </TabPane>
        ))
      ) : (
        <LoadingState />
      )}
    </Tab>
  )
}
