import clsx from 'clsx'
import type { MouseEvent, ReactNode } from 'react'

import { CLICK_DATA_ATTRIBUTE } from '../../foundation/vocabulary/click-data.ts'
import styles from './dropdown-menu.module.css'

interface DropdownItemProps {
  children?: ReactNode
  onClick?(event: MouseEvent<HTMLButtonElement>): void
  onMouseDown?(event: MouseEvent<HTMLButtonElement>): void
  disabled?: boolean
  /** The heading of a section. */
  header?: boolean
  clickData?: string
  className?: string
}

export function DropdownItem(props: DropdownItemProps) {
  const { children, onClick, disabled, header, clickData, className } = props
  if (header) return <div className={clsx('menuHeading', className)}>{children}</div>
  return (
    <button
      type="button"
      aria-disabled={disabled}
      className={clsx('menuRow', styles.dropdownItem, disabled && 'isDisabled', className)}
      onClick={disabled ? undefined : onClick}
      onMouseDown={disabled ? undefined : props.onMouseDown}
      {...{ [CLICK_DATA_ATTRIBUTE]: clickData }}
    >
      {children}
    </button>
  )
}
