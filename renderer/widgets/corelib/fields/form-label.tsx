/*
 * Draws the label row of a form field, with an optional information icon and counter. The caller
 * supplies the field's id, from which both the htmlFor and the label's own id are made, so
 * controls can refer to the label in either direction.
 */
import clsx from 'clsx'
import { useId } from 'react'
import type { ReactNode } from 'react'

import { InfoCircleIcon } from '../../../icons/core/core-icons.ts'
import { labelIdOf } from './field-id.ts'
import styles from './input.module.css'
import { CorelibTooltip } from '../texts/tooltip.tsx'

interface FormLabelProps {
  fieldId?: string
  label?: ReactNode
  required?: boolean
  info?: ReactNode
  counter?: string
}

/** The row above a form field. In this row, the "*" is before the label. */
export function FormLabel({ fieldId, label, required, info, counter }: FormLabelProps) {
  const tooltipId = useId()
  // Stands after useId, since hooks must run on every render. A required field without a label
  // still gets its "*", but an info text alone draws no row.
  if (!label && !required && counter === undefined) return null
  return (
    <div className={styles.labelWrapper}>
      <label id={fieldId && labelIdOf(fieldId)} htmlFor={fieldId} className={styles.label}>
        {required && <span className={clsx(styles.required, styles.before)}>*</span>}
        {label}
      </label>
      {label && info && (
        <CorelibTooltip id={tooltipId} content={info} delayShow={0} parentClassName={styles.infoAnchor}>
          <span tabIndex={0} role="img" aria-label="Information">
            <InfoCircleIcon size={14} />
          </span>
        </CorelibTooltip>
      )}
      {counter && <span className={styles.count}>{counter}</span>}
    </div>
  )
}
