import './tabs.css'
import clsx from 'clsx'
import { Children, Fragment, isValidElement, useState } from 'react'
import type { PropsWithChildren, ReactNode } from 'react'

import { CLICK_DATA_ATTRIBUTE } from '../../../foundation/vocabulary/click-data.ts'
import { moveFocusInRow } from '../menus/menu-keys.ts'
import { CorelibTooltip } from '../texts/tooltip.tsx'
import { useSidewaysRow } from './use-sideways-row.ts'

interface PartProps {
  className?: string
  children?: ReactNode
}

/** A tab head with a content area, which together fill their parent. The caller stores which tab is active. */
export const Tab = ({ className, children }: PartProps) => (
  <div className={clsx('tabSet', className)}>{children}</div>
)

/** Scrolls sideways when the tabs do not fit. */
export const TabHead = ({ className, children }: PartProps) => (
  <div
    {...useSidewaysRow<HTMLDivElement>('[aria-selected=true]')}
    className={clsx('tabHead', className)}
    role="tablist"
    onKeyDown={moveFocusInRow}
  >
    {children}
  </div>
)

/** The active tab has a bold name, which is wider. Each tab reserves that width, so that the tabs never move. */
function keepRoom(text: ReactNode): ReactNode {
  if (typeof text === 'string') {
    return (
      <span className="tabName" data-name={text}>
        {text}
      </span>
    )
  }
  const isFragment = isValidElement<PropsWithChildren>(text) && text.type === Fragment
  return isFragment ? Children.map(text.props.children, keepRoom) : text
}

interface TabLinkProps<Id> {
  text: ReactNode
  isActive?: boolean
  textClassName?: string
  changeTab?(tabId: NoInfer<Id>): void
  tabId: Id
  isDisabled?: boolean
  tooltip?: ReactNode
  clickData?: string
}

export function TabLink<Id extends string>(props: TabLinkProps<Id>) {
  const { text, isActive = false, textClassName, changeTab, tabId, isDisabled = false, tooltip } = props
  const [tooltipId] = useState(() => `tab-link-${crypto.randomUUID()}`)
  const link = (
    <button
      type="button"
      role="tab"
      aria-selected={isActive}
      disabled={isDisabled}
      className={clsx('tabLink', isActive && 'isActive')}
      onClick={() => changeTab?.(tabId)}
      {...{ [CLICK_DATA_ATTRIBUTE]: props.clickData }}
    >
      <span className={textClassName}>{keepRoom(text)}</span>
    </button>
  )
  if (!tooltip) return link
  return (
    <CorelibTooltip id={tooltipId} content={tooltip} parentClassName="tabLinkAnchor">
      {link}
    </CorelibTooltip>
  )
}

/** Takes the height below the tab head, and scrolls. */
export const TabContent = ({ className, children }: PartProps) => (
  <div className={clsx('tabContent', className)}>{children}</div>
)

/** Stays mounted while it is hidden, to keep typed text and scroll positions. */
export const TabPane = ({ className, children, isActive = false }: PartProps & { isActive?: boolean }) => (
  <div role="tabpanel" hidden={!isActive} className={clsx('tabPane', className)}>
    {children}
  </div>
)
