/*
 * Draws the app kit's rotating icon with the size, position and caption of the core kit.
 */
import clsx from 'clsx'
import type { ReactNode } from 'react'

import { Enum, type NameOf } from '../../../../shared/core/enum.ts'
import { Spinner as SpinnerIcon } from '../../app/waiting/spinner.tsx'
import styles from './spinner.module.css'

/**
 * Each name is also a class in the style sheet, because `Spinner` looks up `styles[size]`. A new
 * size needs a class of the same name there.
 */
export const SpinnerSize = Enum('sm', 'md', 'lg', 'xl')
export type SpinnerSize = NameOf<typeof SpinnerSize>

export const SpinnerPosition = Enum('center')
export type SpinnerPosition = NameOf<typeof SpinnerPosition>

interface SpinnerProps {
  size?: SpinnerSize
  position?: SpinnerPosition
  /** A class from the spinner's own style sheet, such as "muted". */
  className?: keyof typeof styles
  /** A caption beside the rotating icon. */
  children?: ReactNode
}

/**
 * `className` is a key, not a finished class: "muted" is looked up in `styles` first. Without
 * children, the caption's span is left out.
 */
export function Spinner({ size = 'md', position = 'center', className, children }: SpinnerProps) {
  return (
    <div className={clsx(styles.spinner, styles[position], styles[size], className && styles[className])}>
      <SpinnerIcon className={clsx(styles.spinnerIcon, styles.spin)} />
      {children && <span className={styles.text}>{children}</span>}
    </div>
  )
}
