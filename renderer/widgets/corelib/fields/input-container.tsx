import clsx from 'clsx'
import { useId } from 'react'
import type { HTMLAttributes, ReactNode } from 'react'

import { FieldIdContext } from './field-id.ts'
import styles from './input.module.css'

export interface HelperTextProps {
  /** The error message of the field. */
  helperText?: ReactNode
  helperTextProps?: HTMLAttributes<HTMLDivElement>
}

interface InputContainerProps extends HelperTextProps {
  /** Usually an `InputLabel`, which is then connected with the field. */
  inputLabel?: ReactNode
  children?: ReactNode
}

/** A label, any field, and an error message below it. The message's space is kept even when there is none. */
export function InputContainer({ inputLabel, helperText, helperTextProps, children }: InputContainerProps) {
  return (
    <div className={styles.field}>
      <FieldIdContext value={useId()}>
        {inputLabel}
        {children}
      </FieldIdContext>
      <HelperText {...helperTextProps}>{helperText}</HelperText>
    </div>
  )
}

export const HelperText = ({ className, ...attributes }: HTMLAttributes<HTMLDivElement>) => (
  <div {...attributes} className={clsx(styles.helperTextContainer, className)} />
)
