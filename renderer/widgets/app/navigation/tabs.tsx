import clsx from 'clsx'
import { useState } from 'react'
import type { ReactNode } from 'react'

import { keptTextHere } from '../../../foundation/hooks/hooks.ts'
import { ONBOARDING_TOUR_STEPS } from '../../../foundation/tour/tour.ts'
import { useTourSpot } from '../../../foundation/tour/tour-spot.ts'
import { TabHead, TabLink } from '../../corelib/navigation/tabs.tsx'
import { ThreeDotsLoading } from '../../corelib/waiting/three-dots-loading.tsx'
import styles from './tabs.module.css'

export interface TabRecord {
  /** Unique in the list. */
  id: string
  title: ReactNode
  icon?: ReactNode
  content: ReactNode
  /** Hides the tab in the menu. Its content can still be shown. */
  isHideTab?: boolean
  isDisabled?: boolean
  /** For example why the tab is disabled. */
  tooltip?: ReactNode
  loading?: boolean
  gaClickData?: string
}

interface TabsProps {
  tabs: readonly TabRecord[]
  /** Use "blue" for tabs in a panel. */
  activeColor?: string
  tabMenucontainerClassName?: string
  tabContentContainerClassName?: string
  onTabActive?(id: string): void
  /** Stores the selected tab under this key of local storage. */
  localStorageKey?: string
  className?: string
}

export function Tabs(props: TabsProps) {
  const { tabs, activeColor = '', onTabActive, localStorageKey, className } = props
  const [firstId] = useState(() => (localStorageKey && keptTextHere(localStorageKey).get()) || tabs[0]?.id)
  const [chosenId, setChosenId] = useState<string | null>(null)
  // The selected tab may have been hidden since.
  const activeId = tabs.find(({ id, isHideTab }) => id === chosenId && !isHideTab)?.id ?? firstId
  // These tabs contain the tracks of a channel.
  const spot = useTourSpot<HTMLDivElement>(ONBOARDING_TOUR_STEPS.TRACKS)

  function activate(id: string) {
    setChosenId(id)
    onTabActive?.(id)
    if (localStorageKey) keptTextHere(localStorageKey).set(id)
  }

  return (
    <div ref={spot.ref} className={clsx(styles.tabs, spot.className, className)}>
      <TabHead className={clsx(activeColor === 'blue' && 'isBlue', props.tabMenucontainerClassName)}>
        {tabs
          .filter(({ isHideTab }) => !isHideTab)
          .map((tab) => (
            <TabLink
              key={tab.id}
              tabId={tab.id}
              text={describeTab(tab)}
              isActive={tab.id === activeId}
              isDisabled={tab.isDisabled}
              tooltip={tab.tooltip}
              changeTab={activate}
              clickData={tab.gaClickData}
            />
          ))}
      </TabHead>
      <div role="tabpanel" className={clsx(styles.content, props.tabContentContainerClassName)}>
        {tabs.find(({ id }) => id === activeId)?.content}
      </div>
    </div>
  )
}

const describeTab = ({ icon, title, loading }: TabRecord) => (
  <>
    {icon}
    {title}
    {loading && <ThreeDotsLoading loadingSize="sm" />}
  </>
)
