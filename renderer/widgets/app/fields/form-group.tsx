import clsx from 'clsx'
import type { ComponentProps } from 'react'

import styles from './form-group.module.css'

/** Stacks fields vertically. */
export const FormGroup = ({ className, ...attributes }: ComponentProps<'div'>) => (
  <div {...attributes} className={clsx(styles.formGroup, className)} />
)
