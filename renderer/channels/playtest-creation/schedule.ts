/** The plan of a playtest as the member fills it in, and the schedule that the backend gets. */
import { Frequency } from 'rrule'

import type { NewSchedule } from '../../../shared/api/channel-playtests/operations.ts'
import type { ChannelDetail } from '../../../shared/api/channels/records.ts'
import { dayjs } from '../../foundation/dates/dates.ts'
import { t } from '../../texts/texts.ts'
import { hasAnyTime, onTheClock, writeSchedule } from '../recurrence/recurrence.ts'
import type { Recurrence } from '../recurrence/recurrence.ts'
import { describeMissing } from './missing-field.ts'

export interface PlaytestPlan {
  channelName: string
  /** Undefined if the member has typed nothing. */
  description?: string
  startDate?: Date
  endDate?: Date
  /** Only the time of day is used. */
  startTime?: Date
  endTime?: Date
  isRepeated: boolean
  rule?: Recurrence | undefined
  /** The text of the field. */
  snapshotHours: string
}

export const emptyPlan: PlaytestPlan = { channelName: '', isRepeated: false, snapshotHours: '1' }

const REQUIRED = ['channelName', 'startDate', 'endDate', 'startTime', 'endTime'] as const

export type PlanErrors = Partial<Record<(typeof REQUIRED)[number] | 'rule' | 'snapshotHours', string>>

function joinDayAndTime(day: Date | undefined, time: Date | undefined): Date | null {
  if (!day || !time) return null
  return dayjs(day).startOf('day').hour(time.getHours()).minute(time.getMinutes()).toDate()
}

export const startOf = (plan: PlaytestPlan): Date | null => joinDayAndTime(plan.startDate, plan.startTime)
const endOf = (plan: PlaytestPlan): Date | null => joinDayAndTime(plan.endDate, plan.endTime)

/** Missing fields count as errors only after the member has tried to create the playtest. */
export function findErrors(plan: PlaytestPlan, { isTried = false } = {}): PlanErrors {
  const given = { ...plan, channelName: plan.channelName.trim() }
  const missing = isTried ? REQUIRED.filter((field) => !given[field]) : []
  const errors: PlanErrors = Object.fromEntries(missing.map((field) => [field, describeMissing(field)]))
  const [start, end] = [startOf(plan), endOf(plan)]
  if (start && end && end <= start)
    errors.endTime = t('AppComponent.playtest.scheduledPlaytest.endTime.error ')
  const series = plan.isRepeated ? plan.rule : undefined
  if (series && plan.startDate && !hasAnyTime(plan.startDate, followStart(series, plan.startDate))) {
    errors.rule = 'The series ends before the first playtest starts.'
  }
  if (!(Number(plan.snapshotHours) >= 1)) {
    errors.snapshotHours = t('AppComponent.playtest.scheduledPlaytest.channelCreatedTime.error')
  }
  return errors
}

/** Returns 0 for Monday, as rules do. */
const weekdayOf = (date: Date): number => (date.getDay() + 6) % 7

/** A weekly rule with a single weekday follows the weekday of the first playtest, also when that date changes. */
export function followStart(rule: Recurrence, startDate = new Date()): Recurrence {
  const isOnOneDay = rule.freq === Frequency.WEEKLY && rule.byweekday?.length === 1
  return isOnOneDay ? { ...rule, byweekday: [weekdayOf(startDate)] } : rule
}

const HOUR_SECONDS = 3600

/** The plan must have no errors. */
export function toSchedule(plan: PlaytestPlan, source: ChannelDetail): NewSchedule {
  const [start, end] = [startOf(plan)!, endOf(plan)!]
  const rule = plan.isRepeated && plan.rule ? followStart(plan.rule, start) : undefined
  // If the first night of a series is the one in which summer time begins, it is an hour shorter than the others. So
  // the length of a series is computed from the clock times.
  const [begins, ends] = rule ? [onTheClock(start), onTheClock(end)] : [start, end]
  return {
    ...(plan.description !== undefined && { description: plan.description }),
    name: plan.channelName,
    public: source.public,
    ...writeSchedule(start, rule),
    build_snapshot_delta_seconds: Math.round(Number(plan.snapshotHours) * HOUR_SECONDS),
    playtest_duration_seconds: dayjs(ends).diff(begins, 'second'),
    channel_id: source.id,
  }
}
