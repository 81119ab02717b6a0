/** The parts that the hub's sidebars consist of. */
import clsx from 'clsx'
import type { MouseEvent, ReactNode, Ref } from 'react'
import { Link } from 'react-router'

import { CLICK_DATA_ATTRIBUTE } from '../../foundation/vocabulary/click-data.ts'
import { ArrownDownSolidIcon } from '../../icons/core/core-icons.ts'
import { Text, ThreeDotsLoading } from '../../widgets/screen/screen.ts'
import styles from './sidebar.module.css'

interface SidebarItemProps {
  path: string
  name: string
  icon?: ReactNode
  isSelected?: boolean
  /** Called instead of opening the path. */
  onClick?(): void
  clickData?: string
  /** For entries of the game's menu, which are lower than channels. */
  isLow?: boolean
  /** Shown after the name. */
  mark?: ReactNode
  className?: string | undefined
  ref?: Ref<HTMLAnchorElement>
}

export function SidebarItem(props: SidebarItemProps) {
  const { path, name, icon, isSelected = false, onClick, clickData, isLow, className, ref } = props
  function click(event: MouseEvent) {
    event.stopPropagation()
    if (!onClick) return
    event.preventDefault()
    onClick()
  }
  return (
    <Link
      ref={ref}
      to={path}
      draggable={false}
      aria-current={isSelected ? 'page' : undefined}
      className={clsx(styles.item, isLow && styles.low, isSelected && styles.selected, className)}
      onClick={click}
      {...{ [CLICK_DATA_ATTRIBUTE]: clickData }}
    >
      {icon}
      <Text maxCharacterPerLine={100}>{name}</Text>
      {props.mark}
    </Link>
  )
}

interface SidebarCollapseProps {
  name: ReactNode
  icon?: ReactNode
  rightComponent?: ReactNode
  /** With 0 items, the group can't be opened. */
  totalSidebarItem?: number
  isLoading?: boolean
  isOpen: boolean
  toggleOpen(): void
  className?: string
  children?: ReactNode
}

export function SidebarCollapse(props: SidebarCollapseProps) {
  const { name, icon, rightComponent, totalSidebarItem, isLoading = false, isOpen, toggleOpen } = props
  return (
    <section className={props.className}>
      <div className={styles.collapse}>
        <button
          type="button"
          aria-expanded={isOpen}
          className={styles.collapseToggle}
          onClick={(event) => {
            event.stopPropagation()
            if (totalSidebarItem !== 0) toggleOpen()
          }}
        >
          <ArrownDownSolidIcon size={14} className={isOpen ? undefined : styles.closed} />
          {icon}
          {name}
          {isLoading ? (
            <ThreeDotsLoading loadingSize="sm" />
          ) : (
            <span className={styles.count}>{totalSidebarItem}</span>
          )}
        </button>
        {rightComponent}
      </div>
      {isOpen && !isLoading && props.children}
    </section>
  )
}

interface SidebarContentProps {
  isHighlighted?: boolean
  className?: string | undefined
  ref?: Ref<HTMLDivElement>
  children?: ReactNode
}

/** The part of a sidebar that scrolls. */
export const SidebarContent = ({ isHighlighted, className, ref, children }: SidebarContentProps) => (
  <div ref={ref} className={clsx(styles.content, isHighlighted && styles.highlighted, className)}>
    {children}
  </div>
)

export const SidebarGroupName = ({ name, indicator }: { name: ReactNode; indicator?: ReactNode }) => (
  <h3 className={styles.groupName}>
    {indicator}
    {name}
  </h3>
)

export const SidebarDivider = () => <hr className={styles.divider} />
