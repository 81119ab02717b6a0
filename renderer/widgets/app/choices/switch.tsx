/*
 * Renders a switch as a native checkbox input with a slider beside it, inside a label that
 * forwards clicks to the input. The checked state is handled by the input and the props passed to
 * it.
 */
import clsx from 'clsx'
import { useId } from 'react'
import type { ComponentProps, ReactNode } from 'react'

import { CLICK_DATA_ATTRIBUTE } from '../../../foundation/vocabulary/click-data.ts'
import styles from './switch.module.css'

interface SwitchProps extends ComponentProps<'input'> {
  label?: ReactNode
  sliderClassName?: string
  clickData?: string
}

/** All other props are passed to the checkbox inside. */
export function Switch({ label, className, sliderClassName, clickData, ...inputProps }: SwitchProps) {
  const labelId = useId()
  // The role and aria-labelledby stand before the spread, so a caller can override them, while
  // type stands after it and stays fixed. The className goes to the wrapper, not to the input.
  return (
    <div className={clsx(styles.switchWrapper, className)} {...{ [CLICK_DATA_ATTRIBUTE]: clickData }}>
      {label && <span id={labelId}>{label}</span>}
      <label className={styles.switch}>
        <input role="switch" aria-labelledby={label ? labelId : undefined} {...inputProps} type="checkbox" />
        <span className={clsx(styles.slider, sliderClassName)} />
      </label>
    </div>
  )
}
