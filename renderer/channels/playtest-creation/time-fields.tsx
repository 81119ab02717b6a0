/*
 * Lets the member pick the days and times of the first playtest, in an order where each answer
 * limits the next. The start day opens the end day, both days open the start time, and the start
 * time opens the end time. Values and errors come from the caller, and each picker reports back
 * just its own field.
 */
import { dayjs } from '../../foundation/dates/dates.ts'
import { DatePickerInput, TimePickerInput } from '../../widgets/screen/screen.ts'
import { formLabel } from './missing-field.ts'
import styles from './playtest-creation.module.css'
import type { PlanErrors, PlaytestPlan } from './schedule.ts'

export interface PlanFieldsProps {
  plan: PlaytestPlan
  errors: PlanErrors
  /**
   * Takes the changed fields alone, so the receiver has to merge them into the plan.
   */
  onChange(part: Partial<PlaytestPlan>): void
}

interface TimeFieldsProps extends PlanFieldsProps {
  /**
   * Held by the caller, so the picker of the start time can also be opened from outside these
   * fields.
   */
  isPickingStart: boolean
  setIsPickingStart(isPicking: boolean): void
}

/** The times can only be chosen after the days. */
export function TimeFields(props: TimeFieldsProps) {
  const { plan, errors, onChange, isPickingStart, setIsPickingStart } = props
  const { startDate, endDate, startTime, endTime } = plan
  // Clearing either day disables both times again, but does not erase them.
  const hasDays = startDate !== undefined && endDate !== undefined
  // The end time is bounded by the start time on a single day only. From 22:00 on the 27th to
  // 04:00 on the 28th is a valid plan. `findErrors` still checks the order, since a start can be
  // moved later.
  const isOneDay = hasDays && dayjs(startDate).isSame(endDate, 'day')
  return (
    <div className={styles.pair}>
      <DatePickerInput
        required
        label={formLabel.startDate}
        minDate="today"
        value={startDate}
        onChange={([day]) => onChange({ startDate: day })}
        errorMessage={errors.startDate}
      />
      <DatePickerInput
        required
        label={formLabel.endDate}
        disabled={!startDate}
        minDate={startDate ?? 'today'}
        value={endDate}
        onChange={([day]) => onChange({ endDate: day })}
        errorMessage={errors.endDate}
      />
      <TimePickerInput
        required
        label={formLabel.startTime}
        disabled={!hasDays}
        isOpen={isPickingStart}
        setIsOpen={setIsPickingStart}
        value={startTime}
        onChange={([time]) => onChange({ startTime: time })}
        errorMessage={errors.startTime}
      />
      <TimePickerInput
        required
        label={formLabel.endTime}
        disabled={!hasDays || !startTime}
        minTime={isOneDay ? startTime : undefined}
        value={endTime}
        onChange={([time]) => onChange({ endTime: time })}
        errorMessage={errors.endTime}
      />
    </div>
  )
}
