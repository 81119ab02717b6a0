import clsx from 'clsx'
import { useLayoutEffect, useRef, useState } from 'react'
import type { ReactNode } from 'react'

import { ONBOARDING_TOUR_STEPS, useOnboardingTourStep } from '../../foundation/tour/tour.ts'
import { TabHead, TabLink } from '../corelib/tabs.tsx'
import { ThreeDotsLoading } from '../corelib/three-dots-loading.tsx'
import styles from './tabs.module.css'

export interface TabRecord {
  /** Unique in the list. */
  id: string
  title: ReactNode
  icon?: ReactNode
  content: ReactNode
  /** Leaves the tab out of the menu; its content can still be shown. */
  isHideTab?: boolean
  isDisabled?: boolean
  /** Such as why it is disabled. */
  tooltip?: ReactNode
  loading?: boolean
  gaClickData?: string
}

interface TabsProps {
  tabs: readonly TabRecord[]
  /** "blue" is for tabs in a panel. */
  activeColor?: string
  tabMenucontainerClassName?: string
  tabContentContainerClassName?: string
  onTabActive?(id: string): void
  /** Where the chosen tab outlives the page. */
  localStorageKey?: string
  className?: string
}

export function Tabs(props: TabsProps) {
  const { tabs, activeColor = '', onTabActive, localStorageKey, className } = props
  const [activeId, setActiveId] = useState(
    () => (localStorageKey && localStorage.getItem(localStorageKey)) || tabs[0]?.id,
  )
  const tour = useTourHighlight()

  function activate(id: string) {
    setActiveId(id)
    onTabActive?.(id)
    if (localStorageKey) localStorage.setItem(localStorageKey, id)
  }

  return (
    <div ref={tour.element} className={clsx(styles.tabs, tour.className, className)}>
      <TabHead className={clsx(activeColor === 'blue' && 'isBlue', props.tabMenucontainerClassName)}>
        {tabs
          .filter(({ isHideTab }) => !isHideTab)
          .map((tab) => (
            <TabLink
              key={tab.id}
              tabId={tab.id}
              text={<TabTitle {...tab} />}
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

const TabTitle = ({ icon, title, loading }: TabRecord) => (
  <>
    {icon}
    {title}
    {loading && <ThreeDotsLoading loadingSize="sm" />}
  </>
)

/** The onboarding tour points at the tabs that hold a channel's tracks. */
function useTourHighlight() {
  const { currentTourStep, setHighlightTourElementPosition } = useOnboardingTourStep()
  const isPointedAt = currentTourStep === ONBOARDING_TOUR_STEPS.TRACKS
  const element = useRef<HTMLDivElement>(null)
  useLayoutEffect(() => {
    if (isPointedAt) setHighlightTourElementPosition(element.current!.getBoundingClientRect())
  }, [isPointedAt, setHighlightTourElementPosition])
  return { element, className: isPointedAt && 'highlightElement pointer-events-none' }
}
