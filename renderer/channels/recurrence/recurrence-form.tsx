/*
 * Edits a repetition rule: the interval, the unit, the days that suit the unit, and the end. The
 * form owns the rule, and its parts receive it and return a complete new one. An effect then
 * reports the rule to the caller, so the parts never call the caller themselves.
 */
import { Frequency } from 'rrule'
import { useEffect, useEffectEvent, useState } from 'react'

import { t } from '../../texts/texts.ts'
import {
  ChoiceTile,
  ChoiceTiles,
  Input,
  InputLabel,
  Select,
  SelectionStyles,
} from '../../widgets/screen/screen.ts'
import { day, frequencyOption } from './choices.ts'
import { EndChoice } from './end-choice.tsx'
import { MonthDayChoice } from './month-day-choice.tsx'
import styles from './recurrence.module.css'
import type { Recurrence } from './rule.ts'
import { wholeNumber } from './whole-number.ts'

interface RecurrenceFormProps {
  /**
   * Read on mounting only. A caller may therefore pass back the rule it was just given without
   * resetting the form.
   */
  defaultValues?: Recurrence | undefined
  /** Called when the form opens and after every change. */
  onChange(rule: Recurrence): void
}

export function RecurrenceForm({ defaultValues, onChange }: RecurrenceFormProps) {
  const [rule, setRule] = useState(defaultValues ?? { freq: Frequency.WEEKLY, interval: 1 })
  // Calls the latest `onChange` without making it a dependency, so a caller that passes a new
  // function on each render does not set off the effect.
  const report = useEffectEvent(onChange)
  // Also runs on mounting, so the caller learns the starting rule before the member touches
  // anything.
  useEffect(() => report(rule), [rule])

  return (
    <>
      <div>
        <InputLabel label={t('AppComponent.playtest.scheduledPlaytest.recurrenceForm.repeatEvery')} />
        <div className={styles.unit}>
          <Input
            inputProps={{
              type: 'number',
              min: 1,
              'aria-label': t('AppComponent.playtest.scheduledPlaytest.recurrenceForm.repeatEvery'),
              // An empty field stays empty until it loses the focus.
              value: rule.interval || '',
              // The interval may be below 1 while the member types; `isWhole` in the dialog
              // refuses such a rule.
              onChange: ({ target }) => setRule({ ...rule, interval: wholeNumber(target.value) }),
              // Leaving the field brings an interval below 1 back to 1.
              onBlur: () => rule.interval < 1 && setRule({ ...rule, interval: 1 }),
            }}
          />
          <Select
            name="Unit"
            selectionClassName={SelectionStyles.bordered}
            options={frequencyOption}
            value={rule.freq}
            onChange={(freq) => freq !== rule.freq && setRule(repeatBy(freq, rule))}
          />
        </div>
      </div>
      {rule.freq !== Frequency.DAILY && (
        <div>
          <InputLabel label={t('AppComponent.playtest.scheduledPlaytest.recurrenceForm.repeatOn')} />
          {rule.freq === Frequency.WEEKLY ? (
            <WeekdayChoice rule={rule} onChange={setRule} />
          ) : (
            <MonthDayChoice rule={rule} onChange={setRule} />
          )}
        </div>
      )}
      <div>
        <InputLabel label={t('AppComponent.playtest.scheduledPlaytest.recurrenceForm.ends')} />
        <EndChoice rule={rule} onChange={setRule} />
      </div>
    </>
  )
}

/** Changes the unit. Of the chosen days only weekdays are kept, and only for a weekly rule. */
function repeatBy(freq: Frequency, { interval, count, until, byweekday }: Recurrence): Recurrence {
  // The end is carried over, which keeps it in step with the choice that `EndChoice` remembers
  // across a change of unit.
  const rule = { freq, interval, count, until }
  // Day 1 without `bysetpos` makes `MonthDayChoice` open on its day number.
  if (freq === Frequency.MONTHLY) return { ...rule, bymonthday: 1 }
  // Going from the last weekend day of a month to weeks keeps `[5, 6]` but drops the place. Coming
  // from a daily rule there are no weekdays yet.
  return freq === Frequency.WEEKLY ? { ...rule, byweekday } : rule
}

/**
 * Switching off the last tile is possible and gives an empty list, with which the dialog cannot be
 * confirmed.
 */
function WeekdayChoice({ rule, onChange }: { rule: Recurrence; onChange(rule: Recurrence): void }) {
  const chosen = rule.byweekday ?? []
  function toggle(weekday: number) {
    const others = chosen.filter((other) => other !== weekday)
    // A shorter list means the weekday was chosen and is now removed: with `[0, 4]`, clicking
    // Friday gives `[0]`. Clicking Wednesday appends it, giving `[0, 4, 2]`, so the list is in the
    // order of the clicks.
    onChange({ ...rule, byweekday: others.length < chosen.length ? others : [...chosen, weekday] })
  }
  // The index of a label is its weekday number, so `day` has to start with Monday.
  return (
    <ChoiceTiles label={t('AppComponent.playtest.scheduledPlaytest.recurrenceForm.repeatOn')} columns={7}>
      {day.map((name, weekday) => (
        <ChoiceTile key={name} isChosen={chosen.includes(weekday)} onClick={() => toggle(weekday)}>
          {name}
        </ChoiceTile>
      ))}
    </ChoiceTiles>
  )
}
