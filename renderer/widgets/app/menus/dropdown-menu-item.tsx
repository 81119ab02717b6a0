import clsx from 'clsx'
import { createContext, use } from 'react'
import type { MouseEvent, ReactNode } from 'react'

import { CLICK_DATA_ATTRIBUTE } from '../../../foundation/vocabulary/click-data.ts'
import styles from './dropdown-menu.module.css'
import { LineDivider } from '../records/line-divider.tsx'

/** Elsewhere, such as in a card with the member's name, an entry is a button like any other. */
export const InMenu = createContext(false)

interface DropdownItemProps {
  children?: ReactNode
  onClick?(event: MouseEvent<HTMLButtonElement>): void
  onMouseDown?(event: MouseEvent<HTMLButtonElement>): void
  disabled?: boolean
  /** The heading of a section. */
  header?: boolean
  /** Stands last, after a line. */
  isDestructive?: boolean
  /** For an entry that leads to a menu of its own: whether that is there. */
  isOpen?: boolean | undefined
  clickData?: string | undefined
  className?: string
}

export function DropdownItem(props: DropdownItemProps) {
  const { children, onClick, disabled, header, isDestructive, isOpen, clickData, className } = props
  const isInMenu = use(InMenu)
  if (header) return <div className={clsx('menuHeading', className)}>{children}</div>
  const look = clsx(isDestructive && styles.destructive, disabled && 'isDisabled', className)
  return (
    <>
      {isDestructive && <LineDivider />}
      <button
        type="button"
        role={isInMenu ? 'menuitem' : undefined}
        aria-haspopup={isOpen === undefined ? undefined : 'menu'}
        aria-expanded={isOpen}
        aria-disabled={disabled}
        className={clsx('menuRow', styles.dropdownItem, look)}
        onClick={disabled ? undefined : onClick}
        onMouseDown={disabled ? undefined : props.onMouseDown}
        {...{ [CLICK_DATA_ATTRIBUTE]: clickData }}
      >
        {children}
      </button>
    </>
  )
}
