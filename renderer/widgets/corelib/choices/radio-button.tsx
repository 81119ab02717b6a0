import './radio-button.css'
import clsx from 'clsx'
import { useId } from 'react'
import type { MouseEvent, ReactNode } from 'react'

import styles from '../../app/choices/radio.module.css'

interface RadioButtonProps {
  label?: ReactNode
  name?: string
  className?: string
  checked?: boolean
  onChange?(event: MouseEvent<HTMLElement>): void
  isDisabled?: boolean
}

export function RadioButton(props: RadioButtonProps) {
  const { label, name, className, checked = false, onChange, isDisabled = false } = props
  const labelId = useId()
  const choose = isDisabled ? undefined : onChange
  return (
    <div className={clsx('radioButtonWrapper', styles.radio, isDisabled && styles.disabled, className)}>
      <span id={labelId} onClick={choose}>
        {label}
      </span>
      <button
        type="button"
        role="radio"
        name={name}
        aria-checked={checked}
        aria-labelledby={labelId}
        disabled={isDisabled}
        className={clsx(styles.radioButton, checked && styles.checked)}
        onClick={choose}
      />
    </div>
  )
}
