/*
 * Edits the days of a monthly rule in one of two forms: a day number, or a place combined with
 * weekdays. It keeps no state, as the rule itself tells which form is in use. Switching clears the
 * fields of the other form, because rrule would otherwise apply both conditions together.
 */
import { t } from '../../texts/texts.ts'
import { RadioButton, RadioGroup, Select, SelectionStyles } from '../../widgets/screen/screen.ts'
import { dayOptions, daysInMonth, weekOptions } from './choices.ts'
import styles from './recurrence.module.css'
import type { Recurrence } from './rule.ts'

/**
 * The label is text, while the value stays a number that fits `bymonthday`.
 */
const monthDays = daysInMonth.map((value) => ({ label: String(value), value }))

/** Chooses a day of the month, or a weekday such as the last Friday. */
export function MonthDayChoice({ rule, onChange }: { rule: Recurrence; onChange(rule: Recurrence): void }) {
  // The defaults fill the selects of the form not in use. For `{ bymonthday: 15 }` the disabled
  // ones show the first Monday.
  const { byweekday = [0], bysetpos = 1, bymonthday = 1 } = rule
  // The place alone decides. A place of -1 with the option "4" gives `bysetpos: -1, byweekday:
  // [4]`, the last Friday. With "5,6" the place counts Saturdays and Sundays together.
  const isByPlace = rule.bysetpos !== undefined
  return (
    <RadioGroup name="Day of the month" className={styles.choices}>
      <RadioButton
        label={t('AppComponent.playtest.scheduledPlaytest.recurrenceForm.onDay')}
        checked={!isByPlace}
        onChange={() => onChange({ ...rule, byweekday: undefined, bysetpos: undefined, bymonthday })}
      />
      <Select
        name="Day of the month"
        className={styles.short}
        selectionClassName={SelectionStyles.bordered}
        disabled={isByPlace}
        options={monthDays}
        value={bymonthday}
        onChange={(monthDay) => onChange({ ...rule, bymonthday: monthDay })}
      />
      <RadioButton
        label={t('AppComponent.playtest.scheduledPlaytest.recurrenceForm.onWeekDay')}
        checked={isByPlace}
        onChange={() =>
          !isByPlace && onChange({ ...rule, bymonthday: undefined, bysetpos: 1, byweekday: [0] })
        }
      />
      <div className={styles.pair}>
        <Select
          name="Place in the month"
          selectionClassName={SelectionStyles.bordered}
          disabled={!isByPlace}
          options={weekOptions}
          value={bysetpos}
          onChange={(place) => onChange({ ...rule, bysetpos: place })}
        />
        <Select
          name="Weekday"
          selectionClassName={SelectionStyles.bordered}
          disabled={!isByPlace}
          options={dayOptions}
          value={byweekday.join(',')}
          onChange={(weekdays) => onChange({ ...rule, byweekday: weekdays.split(',').map(Number) })}
        />
      </div>
    </RadioGroup>
  )
}
