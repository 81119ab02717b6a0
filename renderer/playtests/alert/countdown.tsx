import { Fragment } from 'react'

import type { useCountdown } from '../../foundation/dates/dates.ts'
import { t } from '../../texts/texts.ts'
import styles from './alert.module.css'

type Remaining = NonNullable<ReturnType<typeof useCountdown>['countdown']>

const units = {
  day: t('AppComponent.playtest.scheduledPlaytest.timeUnit.days'),
  hour: t('AppComponent.playtest.scheduledPlaytest.timeUnit.hours'),
  minute: t('AppComponent.playtest.scheduledPlaytest.timeUnit.minutes'),
  second: t('AppComponent.playtest.scheduledPlaytest.timeUnit.seconds'),
}

/** Shows "02 : 03 : 04" with the units below. Seconds only show on the last day. */
export function Countdown(left: Remaining) {
  const shown = left.day > 0 ? (['day', 'hour', 'minute'] as const) : (['hour', 'minute', 'second'] as const)
  return (
    <div className={styles.countdown} role="timer">
      {shown.map((unit, index) => (
        <Fragment key={unit}>
          {index > 0 && <i>:</i>}
          <span>
            <b>{String(left[unit]).padStart(2, '0')}</b>
            {units[unit]}
          </span>
        </Fragment>
      ))}
    </div>
  )
}
