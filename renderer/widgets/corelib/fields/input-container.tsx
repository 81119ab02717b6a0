import clsx from 'clsx'
import { useId } from 'react'
import type { HTMLAttributes, ReactNode } from 'react'

import { FieldIdContext } from './field-id.ts'
import styles from './input.module.css'

export interface HelperTextProps {
  /** What is wrong with the field. */
  helperText?: ReactNode
  helperTextProps?: HTMLAttributes<HTMLDivElement>
}

interface InputContainerProps extends HelperTextProps {
  /** Usually an `InputLabel`, which names the field. */
  inputLabel?: ReactNode
  children?: ReactNode
}

/** A label, any field and its helper text, which keeps its place while it is empty. */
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
