/*
 * Draws a checkbox as a button with four possible values: on, off, partly on and loading. The
 * value comes from the owner, and a click only notifies the owner, who then passes a new value.
 * The two symbols stand beside the booleans, so one prop carries the whole state and no two states
 * can be combined.
 */
import clsx from 'clsx'
import type { CSSProperties } from 'react'

import { CheckIcon } from '../../../icons/app/app-icons.ts'
import { ThreeDotsLoading } from '../../corelib/waiting/three-dots-loading.tsx'
import styles from './checkbox.module.css'

/** Some of the things that the checkbox stands for are checked. */
export const CheckboxIndeterminate: unique symbol = Symbol('CheckboxIndeterminate')
/** The change is still being saved. */
export const CheckboxLoadingValue: unique symbol = Symbol('CheckboxLoadingValue')

/**
 * Compare with === true and not by truthiness: both symbols are truthy and would pass for checked.
 */
export type CheckboxValue = boolean | typeof CheckboxIndeterminate | typeof CheckboxLoadingValue

interface CheckboxProps {
  value?: CheckboxValue
  disabled?: boolean
  /** The owner decides on the next value. */
  onClick?(): void
  style?: CSSProperties
  className?: string
  'aria-label'?: string
  'aria-labelledby'?: string
}

/**
 * The remaining props, such as style and the aria labels, are spread first, so they cannot replace
 * the role, the type or the click handler.
 */
export function Checkbox({ value = false, disabled, onClick, className, ...attributes }: CheckboxProps) {
  const isLoading = value === CheckboxLoadingValue
  const isPartly = value === CheckboxIndeterminate
  const classes = clsx(
    styles.checkboxWrapper,
    value === true && styles.checked,
    isPartly && styles.partly,
    isLoading && styles.loading,
    disabled && styles.disabled,
    className,
  )
  // While loading, the button stays enabled but has no click handler, and it reports aria-checked
  // false together with aria-busy.
  return (
    <button
      {...attributes}
      type="button"
      role="checkbox"
      aria-checked={isPartly ? 'mixed' : value === true}
      aria-busy={isLoading}
      disabled={disabled}
      className={classes}
      onClick={isLoading ? undefined : () => onClick?.()}
    >
      {value === true && <CheckIcon size={12} />}
      {isPartly && <span className={styles.bar} />}
      {isLoading && <ThreeDotsLoading className={styles.dots} />}
    </button>
  )
}
