import { Frequency } from 'rrule'

import { COMMON_FORMAT_DATE, formatDate } from '../../foundation/dates/dates.ts'
import { t } from '../../texts/texts.ts'
import { getDayLabel, getWeekLabel } from './choices.ts'
import type { ReadRecurrence, Recurrence } from './rule.ts'

type AnyRecurrence = Recurrence | ReadRecurrence

/** Describes a rule in two sentences. */
export const getRecurrenceText = (rule: AnyRecurrence): { repetation: string; ends: string } => ({
  repetation: humanizeRRule(rule),
  ends: describeEnd(rule),
})

function humanizeRRule({ freq, interval, ...days }: AnyRecurrence): string {
  const weekdays = nameAll(days.byweekday, getDayLabel)
  const positions = nameAll(days.bysetpos, getWeekLabel)
  switch (freq) {
    case Frequency.DAILY:
      return t('AppComponent.recurrenceText.daily', { interval })
    case Frequency.WEEKLY:
      return t('AppComponent.recurrenceText.weekly', { interval, repetition: weekdays })
    case Frequency.MONTHLY: {
      if (!positions) {
        const repetition = nameAll(days.bymonthday, getOrdinalSuffix)
        return repetition && t('AppComponent.recurrenceText.monthly.byMonthDay', { interval, repetition })
      }
      const week = t('AppComponent.recurrenceText.monthly.byWeek', { interval, repetition: positions })
      return `${week} ${weekdays && t('AppComponent.recurrenceText.monthly.byDay', { repetition: weekdays })}`
    }
    default:
      return ''
  }
}

function describeEnd({ count, until }: AnyRecurrence): string {
  if (count && until) return ''
  if (count) return t('AppComponent.playtest.scheduledPlaytest.endsAfter', { occurence: count })
  if (!until) return t('AppComponent.playtest.scheduledPlaytest.neverEnds')
  return t('AppComponent.playtest.scheduledPlaytest.endsOn', { date: formatDate(until, COMMON_FORMAT_DATE) })
}

const nameAll = (values: number | number[] | null | undefined, nameOf: (value: number) => string): string =>
  [values ?? []]
    .flat()
    .map((value) => nameOf(value).toLowerCase())
    .join(', ')

/** For example "1st", "12th" or "23rd". */
export function getOrdinalSuffix(day: number): string {
  const isTeen = Math.floor((day % 100) / 10) === 1
  const ending = isTeen ? undefined : ['th', 'st', 'nd', 'rd'][day % 10]
  return `${day}${ending ?? 'th'}`
}
