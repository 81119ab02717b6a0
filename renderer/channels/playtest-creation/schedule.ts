/** What a member plans, and what becomes of it. */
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
  /** Left out while the member has typed none. */
  description?: string
  startDate?: Date
  endDate?: Date
  /** Of these only the time of day counts. */
  startTime?: Date
  endTime?: Date
  isRepeated: boolean
  rule?: Recurrence | undefined
  /** As it was typed. */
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

/** What is missing is an error only once the member has tried to send the plan. */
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

/** Rules count from Monday. */
const weekdayOf = (date: Date): number => (date.getDay() + 6) % 7

/** What is played on one day of the week is played on the day of the first time, also when that one moves. */
export function followStart(rule: Recurrence, startDate = new Date()): Recurrence {
  const isOnOneDay = rule.freq === Frequency.WEEKLY && rule.byweekday?.length === 1
  return isOnOneDay ? { ...rule, byweekday: [weekdayOf(startDate)] } : rule
}

const HOUR_SECONDS = 3600

/** For a plan without errors. */
export function toSchedule(plan: PlaytestPlan, source: ChannelDetail): NewSchedule {
  const [start, end] = [startOf(plan)!, endOf(plan)!]
  const rule = plan.isRepeated && plan.rule ? followStart(plan.rule, start) : undefined
  // The first night of a series may be the one that changes to summer time: all others are as long as the clocks say.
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
