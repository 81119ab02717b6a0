import clsx from 'clsx'
import type { ComponentProps } from 'react'

import styles from './form-group.module.css'

/** A stack of fields. */
export const FormGroup = ({ className, ...attributes }: ComponentProps<'div'>) => (
  <div {...attributes} className={clsx(styles.formGroup, className)} />
)
