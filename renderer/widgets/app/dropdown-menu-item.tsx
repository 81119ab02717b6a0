import clsx from 'clsx'
import type { MouseEvent, ReactNode } from 'react'

import { CLICK_DATA_ATTRIBUTE } from '../../foundation/vocabulary/click-data.ts'
import styles from './dropdown-menu.module.css'
import { LineDivider } from './line-divider.tsx'

interface DropdownItemProps {
  children?: ReactNode
  onClick?(event: MouseEvent<HTMLButtonElement>): void
  onMouseDown?(event: MouseEvent<HTMLButtonElement>): void
  disabled?: boolean
  /** The heading of a section. */
  header?: boolean
  /** Stands last, after a line. */
  isDestructive?: boolean
  clickData?: string | undefined
  className?: string
}

export function DropdownItem(props: DropdownItemProps) {
  const { children, onClick, disabled, header, isDestructive, clickData, className } = props
  if (header) return <div className={clsx('menuHeading', className)}>{children}</div>
  const look = clsx(isDestructive && styles.destructive, disabled && 'isDisabled', className)
  return (
    <>
      {isDestructive && <LineDivider />}
      <button
        type="button"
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
