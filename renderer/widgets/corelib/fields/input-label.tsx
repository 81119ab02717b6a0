/*
 * Renders the row above an input, with its label, an information icon and a character counter, and
 * separately the line with a warning icon that reports an error. The label is tied to its input
 * through the id that useFieldId supplies, so the caller passes no id. Each part of the row
 * appears only when its own props are given.
 */
import clsx from 'clsx'
import { useId } from 'react'
import type { ReactNode } from 'react'

import { InfoCircleIcon, WarningCircleIcon } from '../../../icons/core/core-icons.ts'
import { labelIdOf, useFieldId } from './field-id.ts'
import styles from './input.module.css'
import { CorelibTooltip } from '../texts/tooltip.tsx'

interface InputLabelProps {
  label?: ReactNode
  required?: boolean
  /** "inputLabelName" makes the label bolder. */
  className?: string
  /**
   * Shown as "5 / 20" once maxLength is set too. A count of 0 still shows, because the test is for
   * undefined.
   */
  count?: number
  maxLength?: number
  tooltip?: ReactNode
  color?: string
  fontSize?: number | string
}

export function InputLabel(props: InputLabelProps) {
  const { label, required, className, count, maxLength, tooltip, color, fontSize } = props
  const fieldId = useFieldId()
  const tooltipId = useId()
  // This one name is swapped for the module's own class, while any other className is passed
  // through unchanged.
  const isNameLook = className === 'inputLabelName'
  return (
    <div className={clsx(styles.labelWrapper, isNameLook ? styles.inputLabelName : className)}>
      {label && (
        <label
          id={fieldId && labelIdOf(fieldId)}
          htmlFor={fieldId}
          className={styles.label}
          style={{ color, fontSize }}
        >
          {label}
          {required && <span className={styles.required}>*</span>}
        </label>
      )}
      {tooltip && (
        <CorelibTooltip id={tooltipId} content={tooltip} place="right" parentClassName={styles.infoAnchor}>
          <span tabIndex={0} role="img" aria-label="Information">
            <InfoCircleIcon size={14} />
          </span>
        </CorelibTooltip>
      )}
      {count !== undefined && maxLength !== undefined && (
        <span className={styles.count}>{`${count} / ${maxLength}`}</span>
      )}
    </div>
  )
}

export function ErrorMessage({ message, className }: { message?: ReactNode; className?: string }) {
  return (
    <div className={clsx(styles.errorMessage, className)}>
      <WarningCircleIcon size={16} svgClassName={styles.warningIcon} />
      <span className={styles.errorMessageText}>{message}</span>
    </div>
  )
}
