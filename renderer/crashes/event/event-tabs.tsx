import { useState } from 'react'
import type { ReactNode } from 'react'

import type { CrashEvent, Event } from '../../../shared/api/crash-events/records.ts'
import { CLICK_DATA_EVENTS_WEB } from '../../foundation/vocabulary/click-data.ts'
import { DEFAULT_UUID } from '../../foundation/vocabulary/constants.ts'
import { useCrashSession, useDxDiagDump } from '../../page-shell/data/replies/events.ts'
import type { EventNames } from '../../page-shell/data/replies/events.ts'
import { useFileContent, useIsFileStored } from '../../page-shell/data/replies/files.ts'
import { t } from '../../texts/texts.ts'
import { Tab, TabHead, TabLink, TabPane, ThreeDotsLoading } from '../../widgets/screen/screen.ts'
import { CallstackTab } from './callstack/callstack-tab.tsx'
import { DownloadMenu } from './download-menu.tsx'
import styles from './event.module.css'
import { FlightRecorderTab } from './flight-recorder-tab.tsx'
import { GeneralTab } from './general/general-tab.tsx'
import { describeHardware } from './hardware.tsx'
import { LogTab } from './log-tab.tsx'
import { LongText } from './long-text.tsx'
import { ModulesTab } from './modules-tab.tsx'
import { describeSource, explainTab, TabStateView, useSource } from './tab-state.tsx'
import type { TabState } from './tab-state.tsx'
import { describeVideo } from './video.tsx'

interface EventTabsProps {
  asked: EventNames
  event: Event
  crash: CrashEvent
  onComment(comment: string): void
}

interface EventTab {
  id: string
  name: ReactNode
  clickData?: string
  state: TabState
}

const click = CLICK_DATA_EVENTS_WEB

const ready = (content: ReactNode): TabState => ({ phase: 'ready', content })

/** A game may crash before it has told of its session. */
const sessionOf = ({ session_id: id }: CrashEvent) => (id === DEFAULT_UUID ? '' : id)

/** Everything is read at once, and each tab waits only for its own. */
export function EventTabs({ asked, event, crash, onComment }: EventTabsProps) {
  const { namespace, gameId, gameVersionId } = asked
  const sessionId = sessionOf(crash)
  const session = useSource(
    useCrashSession(),
    sessionId ? { namespace, gameId, gameVersionId, sessionId } : null,
  )
  const report = useSource(useDxDiagDump(), crash.is_live ? null : asked)
  const log = useSource(useFileContent(), { fileUrl: crash.log_file_url })
  const context = useSource(useFileContent(), { fileUrl: crash.crash_xml_url })
  const video = useSource(useIsFileStored(), crash.is_live ? null : { fileUrl: crash.video_url })

  const [openId, setOpenId] = useState('callStack')
  const tabs: EventTab[] = [
    {
      id: 'callStack',
      name: t('eventPage.tab.callStack'),
      clickData: click.GAME_CRASH_DETAIL_CALLSTACK,
      state: ready(<CallstackTab asked={asked} crash={crash} />),
    },
    {
      id: 'general',
      name: t('eventPage.tab.general'),
      clickData: click.GAME_CRASH_DETAIL_GENERAL,
      state: ready(
        <GeneralTab
          asked={asked}
          event={event}
          crash={crash}
          sessionId={sessionId}
          session={session}
          onComment={onComment}
        />,
      ),
    },
    {
      id: 'crashVideo',
      name: t('eventPage.tab.crashVideo'),
      clickData: click.GAME_CRASH_DETAIL_CRASH_VIDEO,
      state: describeVideo(crash, video),
    },
    {
      id: 'dxDiagOutput',
      name: t('eventPage.tab.dxDiagOutput'),
      clickData: click.GAME_CRASH_DETAIL_HARDWARE_INFO,
      state: describeHardware(crash, { report, session: sessionId ? session : null }),
    },
    {
      id: 'log',
      name: t('eventPage.tab.log'),
      clickData: click.GAME_CRASH_DETAIL_LOG,
      state: describeSource(log, t('data.label.crashLog'), (text) => ready(<LogTab log={text} />)),
    },
    {
      id: 'modules',
      name: t('eventPage.tab.modules'),
      clickData: click.GAME_CRASH_DETAIL_MODULES,
      state: ready(<ModulesTab modules={crash.modules} />),
    },
    {
      id: 'crashContext',
      name: t('eventPage.tab.crashContext'),
      clickData: click.GAME_CRASH_DETAIL_CRASH_CONTEXT,
      state: describeSource(context, t('CrashContextTab.data.label'), (text) =>
        ready(<LongText>{text}</LongText>),
      ),
    },
    {
      id: 'flightRecorder',
      name: t('eventPage.tab.flightRecorder'),
      state: ready(
        <FlightRecorderTab
          namespace={namespace}
          gameId={gameId}
          sessionId={sessionId}
          session={session.data}
          isOpen={openId === 'flightRecorder'}
        />,
      ),
    },
  ]
  return (
    <Tab>
      <div className={styles.head}>
        <TabHead className={styles.tabs}>
          {tabs.map(({ id, name, clickData, state }) => (
            <TabLink
              key={id}
              tabId={id}
              isActive={id === openId}
              changeTab={setOpenId}
              isDisabled={state.phase === 'lacking'}
              tooltip={explainTab(state)}
              clickData={clickData}
              text={
                <>
                  {name}
                  {state.phase === 'reading' && <ThreeDotsLoading loadingSize="sm" />}
                </>
              }
            />
          ))}
        </TabHead>
        <DownloadMenu asked={asked} crash={crash} hasLog={!log.error} hasContext={!context.error} />
      </div>
      {tabs.map(({ id, state }) => (
        <TabPane key={id} isActive={id === openId} className={styles.pane}>
          <TabStateView state={state} />
        </TabPane>
      ))}
    </Tab>
  )
}
