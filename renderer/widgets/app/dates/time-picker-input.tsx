/*
 * Lets the user pick a time from three columns in the popup of a read-only field. A click passes
 * an entry's number to `Clock`, which builds a complete time from it, and that time is moved
 * within the limits before the owner receives it. Limits are compared as minutes since midnight.
 * The chosen time is not kept here, so the owner must pass it back as `value` for the field and
 * the columns to show it.
 */
import { useLayoutEffect, useRef } from 'react'

import { dayjs } from '../../../foundation/dates/dates.ts'
import type { DateInput, Dayjs } from '../../../foundation/dates/dates.ts'
import { ArrowDownIcon } from '../../../icons/core/core-icons.ts'
import { moveFocusInMenu } from '../../corelib/menus/menu-keys.ts'
import { PickerField } from './picker-field.tsx'
import type { PickerFieldProps } from './picker-field.tsx'
import styles from './time-picker-input.module.css'

interface TimePickerInputProps extends PickerFieldProps {
  /**
   * Its date is kept when a time is picked. Without a value, the current day is used.
   */
  value?: DateInput
  /** Receives a list with one date, whose time is the chosen one. */
  onChange(times: Date[]): void
  /** A text such as "14:05", or a date, of which only the time counts. */
  minTime?: Date | string
  maxTime?: Date | string
}

/**
 * The last minute of a day is one less, 1439, which is 23:59.
 */
const DAY_MINUTES = 24 * 60

/**
 * The popup stays open after a pick, because the `close` function offered by `PickerField` is not
 * used; hour, minute and half can be set one after another. Without a value the columns start at
 * noon, or at the earliest time if that is later: with "13:30" the larger of 810 and 720 minutes
 * wins.
 */
export function TimePickerInput({ value, onChange, minTime, maxTime, ...field }: TimePickerInputProps) {
  const earliest = readMinutes(minTime) ?? 0
  const latest = readMinutes(maxTime) ?? DAY_MINUTES - 1
  return (
    <PickerField
      {...field}
      mark={<ArrowDownIcon size={16} isUseDefaultColor={false} />}
      placeholder="hh:mm"
      text={value ? dayjs(value).format('h:mm A') : ''}
    >
      {() => (
        <Clock
          isChosen={Boolean(value)}
          time={
            value
              ? dayjs(value)
              : dayjs()
                  .startOf('day')
                  .add(Math.max(earliest, 12 * 60), 'minute')
          }
          onPick={(time) => onChange([keepBetween(earliest, time, latest).toDate()])}
        />
      )}
    </PickerField>
  )
}

const minutesOf = (time: Dayjs): number => 60 * time.hour() + time.minute()

/**
 * "14:05" gives 845, and "14" gives 840 because missing minutes count as 0. An absent limit stays
 * undefined, so that the caller can put in the start or end of the day.
 */
function readMinutes(time: Date | string | undefined): number | undefined {
  if (time === undefined) return undefined
  if (time instanceof Date) return minutesOf(dayjs(time))
  const [hours = 0, minutes = 0] = time.split(':').map(Number)
  return 60 * hours + minutes
}

/**
 * A time outside the limits is moved to the nearer one, not refused: 12:05 is 725 minutes, and
 * with an earliest time of 810 it becomes 13:30. Seconds are cleared and the date stays.
 */
function keepBetween(earliest: number, time: Dayjs, latest: number): Dayjs {
  const minutes = Math.min(latest, Math.max(earliest, minutesOf(time)))
  return time
    .hour(Math.floor(minutes / 60))
    .minute(minutes % 60)
    .second(0)
    .millisecond(0)
}

/**
 * Index 0 is falsy and becomes 12, so the order is 12, 1, 2 up to 11, as the hours follow each
 * other in each half of the day.
 */
const HOURS = Array.from({ length: 12 }, (_, index) => index || 12)
const MINUTES = Array.from({ length: 60 }, (_, minute) => minute)

interface ClockProps {
  /** The columns are scrolled to this time. In an empty field, nothing is selected yet. */
  time: Dayjs
  /**
   * When false, no entry is marked as pressed, although the columns still scroll to `time`.
   */
  isChosen: boolean
  onPick(time: Dayjs): void
}

function Clock({ time, isChosen, onPick }: ClockProps) {
  const isAfternoon = time.hour() >= 12
  // The remainder turns 12 into 0, so 12 AM is hour 0 and 12 PM is hour 12. It also accepts hours
  // of the 24-hour day, which the last column passes: 14 with AM becomes 2.
  const toHour = (hour: number, isLate: boolean) => onPick(time.hour((hour % 12) + (isLate ? 12 : 0)))
  return (
    <div className={styles.clock}>
      <Column
        name="Hour"
        autoFocus
        entries={HOURS.map((hour) => ({ id: hour, text: String(hour), label: `Hour ${hour}` }))}
        current={time.hour() % 12 || 12}
        isChosen={isChosen}
        onPick={(hour) => toHour(hour, isAfternoon)}
      />
      <Column
        name="Minute"
        entries={MINUTES.map((minute) => ({
          id: minute,
          text: String(minute).padStart(2, '0'),
          label: `Minute ${minute}`,
        }))}
        current={time.minute()}
        isChosen={isChosen}
        onPick={(minute) => onPick(time.minute(minute))}
      />
      <Column
        name="Half of the day"
        entries={[
          { id: 0, text: 'AM' },
          { id: 1, text: 'PM' },
        ]}
        current={isAfternoon ? 1 : 0}
        isChosen={isChosen}
        onPick={(half) => toHour(time.hour(), half === 1)}
      />
    </div>
  )
}

interface ColumnProps {
  name: string
  /**
   * Set for the hours alone, so that just one entry asks for the focus when the popup opens.
   */
  autoFocus?: boolean
  /** The label is for screen readers, because an hour and a minute may have the same text. */
  entries: { id: number; text: string; label?: string }[]
  /** The entry that the column is scrolled to at first. */
  current: number
  isChosen: boolean
  onPick(id: number): void
}

/**
 * The reference is attached to the current entry only. The arrow keys are handled on the group,
 * which can reach all of its buttons.
 */
function Column({ name, autoFocus, entries, current, isChosen, onPick }: ColumnProps) {
  const column = useRef<HTMLDivElement>(null)
  const entry = useRef<HTMLButtonElement>(null)
  // Runs before the first paint, so the column does not visibly jump. The empty list keeps later
  // picks from scrolling the entries away under the pointer.
  useLayoutEffect(() => {
    entry.current?.scrollIntoView({ block: 'center' })
  }, [])
  return (
    <div
      ref={column}
      role="group"
      aria-label={name}
      className={styles.column}
      onKeyDown={(event) => moveFocusInMenu(column.current, event)}
    >
      {entries.map(({ id, text, label }) => (
        <button
          key={id}
          ref={id === current ? entry : undefined}
          type="button"
          aria-label={label}
          autoFocus={autoFocus && id === current}
          aria-pressed={isChosen && id === current}
          onClick={() => onPick(id)}
        >
          {text}
        </button>
      ))}
    </div>
  )
}
