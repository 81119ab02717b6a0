import clsx from 'clsx'
import { createContext, use } from 'react'
import type { MouseEvent, ReactNode } from 'react'

import { CLICK_DATA_ATTRIBUTE } from '../../../foundation/vocabulary/click-data.ts'
import styles from './dropdown-menu.module.css'
import { LineDivider } from '../records/line-divider.tsx'

/** False outside a menu, such as in the member's profile card: there, an entry is an ordinary button. */
export const InMenu = createContext(false)

interface DropdownItemProps {
  children?: ReactNode
  onClick?(event: MouseEvent<HTMLButtonElement>): void
  onMouseDown?(event: MouseEvent<HTMLButtonElement>): void
  disabled?: boolean
  /** Renders a section heading instead of an entry. */
  header?: boolean
  /** Place it last. It has a line above it. */
  isDestructive?: boolean
  /** For an entry that opens a submenu: whether the submenu is open. */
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
