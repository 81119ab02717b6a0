/*
 * Chooses how a series ends: never, on a date, or after a number of playtests. The rule belongs to
 * the caller, and the choice itself is local state that is read from the rule once, on mounting.
 * Changing the choice resets the end in the rule, after which the date or count field fills in its
 * own value.
 */
import { useRef, useState } from 'react'
import { flushSync } from 'react-dom'

import { dayjs } from '../../foundation/dates/dates.ts'
import { t } from '../../texts/texts.ts'
import { DatePickerInput, Input, RadioButton, RadioGroup } from '../../widgets/screen/screen.ts'
import styles from './recurrence.module.css'
import type { Recurrence } from './rule.ts'
import { wholeNumber } from './whole-number.ts'

type EndCondition = 'never' | 'on' | 'after'

/**
 * A date wins if a rule has both. A count of 0 reads as no end.
 */
const endOf = ({ until, count }: Recurrence): EndCondition => (until ? 'on' : count ? 'after' : 'never')

export function EndChoice({ rule, onChange }: { rule: Recurrence; onChange(rule: Recurrence): void }) {
  // Kept apart from the rule, since "On" can be chosen before there is a date.
  const [end, setEnd] = useState(() => endOf(rule))
  // Controlled here so that choosing "On" can open the calendar straight away.
  const [isPicking, setIsPicking] = useState(false)
  // Needed to move the focus into the count field when "After" is chosen.
  const countField = useRef<HTMLInputElement>(null)

  function choose(next: EndCondition) {
    // Without this, choosing the current option again would wipe the date or reset the count to 1.
    if (next === end) return
    setEnd(next)
    setIsPicking(next === 'on')
    // Clears the old end so that a rule does not carry both a date and a count. "After" starts at
    // 1, the number the field shows. "On" leaves both undefined until a day is picked.
    onChange({ ...rule, until: undefined, count: next === 'after' ? 1 : undefined })
  }

  return (
    <RadioGroup name="End" className={styles.choices}>
      <RadioButton
        label={t('AppComponent.playtest.scheduledPlaytest.recurrenceForm.never')}
        checked={end === 'never'}
        onChange={() => choose('never')}
      />
      <span />
      <RadioButton
        label={t('AppComponent.playtest.scheduledPlaytest.recurrenceForm.on')}
        checked={end === 'on'}
        onChange={() => choose('on')}
      />
      <DatePickerInput
        className={styles.date}
        disabled={end !== 'on'}
        isOpen={isPicking}
        setIsOpen={setIsPicking}
        minDate="today"
        value={rule.until}
        onChange={([until]) => onChange({ ...rule, until: dayjs(until).startOf('day').toDate() })}
      />
      <RadioButton
        label={t('AppComponent.playtest.scheduledPlaytest.recurrenceForm.after')}
        checked={end === 'after'}
        onChange={() => {
          // A disabled field cannot take the focus, so React has to enable it first.
          flushSync(() => choose('after'))
          // The focus also triggers `onFocus` below, which selects the number.
          countField.current?.focus()
        }}
      />
      <div className={styles.count}>
        <Input
          ref={countField}
          disabled={end !== 'after'}
          inputProps={{
            type: 'number',
            min: 1,
            'aria-label': t('AppComponent.playtest.scheduledPlaytest.recurrenceForm.occurences'),
            value: rule.count ?? 1,
            // With the number selected, typing 5 replaces the 1 instead of making it 15.
            onFocus: ({ target }) => target.select(),
            // The lower bound matters beyond the display: `endOf` would take a count of 0 for a
            // series without an end.
            onChange: ({ target }) => onChange({ ...rule, count: Math.max(1, wholeNumber(target.value)) }),
          }}
        />
        <span className={end === 'after' ? undefined : styles.off}>
          {t('AppComponent.playtest.scheduledPlaytest.recurrenceForm.occurences')}
        </span>
      </div>
    </RadioGroup>
  )
}
