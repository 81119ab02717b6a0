import clsx from 'clsx'
import { Fragment } from 'react'

import { CheckIcon } from '../../../icons/app/app-icons.ts'
import { useSidewaysRow } from '../../corelib/navigation/use-sideways-row.ts'
import styles from './stepper.module.css'

interface StepperProps {
  /** The labels of the steps. */
  items: readonly string[]
  /** Counted from 0. Equal to the number of items when all steps are done. */
  activeItem: number
  /** Ids of the tooltips that explain the steps. The screen renders those tooltips itself. */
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
