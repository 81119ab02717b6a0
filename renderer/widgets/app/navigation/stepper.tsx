import clsx from 'clsx'
import { Fragment } from 'react'

import { CheckIcon } from '../../../icons/app/app-icons.ts'
import { useSidewaysRow } from '../../corelib/navigation/use-sideways-row.ts'
import styles from './stepper.module.css'

interface StepperProps {
  /** The steps' labels. */
  items: readonly string[]
  /** Counted from 0. At the number of items, every step is done. */
  activeItem: number
  /** Of the tooltips that explain the steps. The screen has them beside the stepper. */
  tooltipIds?: readonly string[]
}

export const Stepper = ({ items, activeItem, tooltipIds = [] }: StepperProps) => (
  <ol {...useSidewaysRow<HTMLOListElement>('[aria-current]')} className={styles.stepper}>
    {items.map((label, index) => (
      <Fragment key={label}>
        {index > 0 && <li aria-hidden className={clsx(styles.line, index <= activeItem && styles.done)} />}
        <li
          aria-current={index === activeItem ? 'step' : undefined}
          data-for={tooltipIds[index]}
          {...(tooltipIds[index] && { tabIndex: 0, 'aria-label': label })}
          className={clsx(
            styles.step,
            index < activeItem && styles.done,
            index === activeItem && styles.active,
            index > activeItem && styles.later,
          )}
        >
          <span className={styles.marker}>{index < activeItem ? <CheckIcon size={26} /> : index + 1}</span>
          {label}
        </li>
      </Fragment>
    ))}
  </ol>
)
