import clsx from 'clsx'
import { useLayoutEffect, useRef, useState } from 'react'
import type { ReactNode } from 'react'

import { ONBOARDING_TOUR_STEPS, useOnboardingTourStep } from '../../foundation/tour/tour.ts'
import { CLICK_DATA_ATTRIBUTE } from '../../foundation/vocabulary/click-data.ts'
import { moveFocusInRow } from '../corelib/menu-keys.ts'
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
      <div
        role="tablist"
        onKeyDown={moveFocusInRow}
        className={clsx(styles.menu, activeColor === 'blue' && styles.blue, props.tabMenucontainerClassName)}
      >
        {tabs
          .filter(({ isHideTab }) => !isHideTab)
          .map((tab) => (
            <TabButton key={tab.id} tab={tab} isActive={tab.id === activeId} onClick={activate} />
          ))}
      </div>
      <div role="tabpanel" className={clsx(styles.content, props.tabContentContainerClassName)}>
        {tabs.find(({ id }) => id === activeId)?.content}
      </div>
    </div>
  )
}

interface TabButtonProps {
  tab: TabRecord
  isActive: boolean
  onClick(id: string): void
}

const TabButton = ({ tab, isActive, onClick }: TabButtonProps) => (
  <button
    type="button"
    role="tab"
    aria-selected={isActive}
    disabled={tab.isDisabled}
    className={clsx(styles.tab, isActive && styles.active)}
    onClick={() => onClick(tab.id)}
    {...{ [CLICK_DATA_ATTRIBUTE]: tab.gaClickData }}
  >
    {tab.icon}
    {tab.title}
    {tab.loading && <ThreeDotsLoading loadingSize="sm" />}
  </button>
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
