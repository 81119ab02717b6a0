/*
 * Renders a multi-line field with an optional label and character count above it and an error
 * below. The label and the textarea share one id, which reaches the label through FieldIdContext.
 */
import clsx from 'clsx'
import { useId } from 'react'
import type { ComponentProps, ReactNode } from 'react'

import { FieldIdContext } from '../../corelib/fields/field-id.ts'
import { InputLabel, InputStyles } from './input.tsx'
import styles from '../../corelib/fields/input.module.css'

export { ErrorMessage } from './input.tsx'

interface TextAreaProps extends Omit<ComponentProps<'textarea'>, 'value'> {
  textAreaLabel?: ReactNode
  value?: string
  /** Rendered below the text area. */
  errorMessage?: ReactNode
}

export function TextArea(props: TextAreaProps) {
  const { textAreaLabel, required = false, maxLength, value, errorMessage, className, ...others } = props
  const id = useId()
  // A caller's own id wins over the generated one. The id attribute is set after the spread, so an
  // undefined id among the other attributes cannot erase it.
  const fieldId = others.id ?? id
  // The row above the field appears for a label or a limit. With maxLength 100, "hello" shows
  // 5/100 and an absent value shows 0/100.
  return (
    <div>
      {(textAreaLabel || maxLength !== undefined) && (
        <div className={styles.labelRow}>
          <FieldIdContext value={fieldId}>
            <InputLabel label={textAreaLabel} required={required} />
          </FieldIdContext>
          {maxLength !== undefined && (
            <span className={styles.count}>{`${value?.length ?? 0}/${maxLength}`}</span>
          )}
        </div>
      )}
      <textarea
        spellCheck={false}
        {...others}
        id={fieldId}
        value={value}
        maxLength={maxLength}
        className={clsx(InputStyles.input, className)}
      />
      {errorMessage}
    </div>
  )
}
