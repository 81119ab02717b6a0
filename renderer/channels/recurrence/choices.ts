/** The options of the recurrence form. The sentences about a rule use the same words. */
import { Frequency } from 'rrule'

import { t } from '../../texts/texts.ts'

/**
 * The values are those of rrule, so a chosen one can go straight into `freq`.
 */
export const frequencyOption = [
  { label: t('AppComponent.playtest.scheduledPlaytest.recurrenceForm.day'), value: Frequency.DAILY },
  { label: t('AppComponent.playtest.scheduledPlaytest.recurrenceForm.week'), value: Frequency.WEEKLY },
  { label: t('AppComponent.playtest.scheduledPlaytest.recurrenceForm.month'), value: Frequency.MONTHLY },
]

/** Labels of the weekday buttons. */
export const day = ['Mon', 'Tue', 'Wed', 'Thu', 'Fri', 'Sat', 'Sun']

/** Each value lists one or more weekdays. Monday is 0. */
export const dayOptions = [
  { label: t('AppComponent.recurrenceText.monday'), value: '0' },
  { label: t('AppComponent.recurrenceText.tuesday'), value: '1' },
  { label: t('AppComponent.recurrenceText.wednesday'), value: '2' },
  { label: t('AppComponent.recurrenceText.thursday'), value: '3' },
  { label: t('AppComponent.recurrenceText.friday'), value: '4' },
  { label: t('AppComponent.recurrenceText.saturday'), value: '5' },
  { label: t('AppComponent.recurrenceText.sunday'), value: '6' },
  { label: t('AppComponent.recurrenceText.weekday'), value: '0,1,2,3,4' },
  { label: t('AppComponent.recurrenceText.weekend'), value: '5,6' },
]

/**
 * The values go into `bysetpos`, where negative numbers count from the end: -1 is the last match
 * in the month, whether that is the fourth or the fifth.
 */
export const weekOptions = [
  { label: t('AppComponent.recurrenceText.first'), value: 1 },
  { label: t('AppComponent.recurrenceText.second'), value: 2 },
  { label: t('AppComponent.recurrenceText.third'), value: 3 },
  { label: t('AppComponent.recurrenceText.fourth'), value: 4 },
  { label: t('AppComponent.recurrenceText.last'), value: -1 },
]

/**
 * Taken from the longest month, so the choice does not depend on when a series starts.
 */
const totalDaysInMonth = 31
/**
 * Indexes start at 0, hence the `+ 1`: the list runs from 1 to 31.
 */
export const daysInMonth = Array.from({ length: totalDaysInMonth }, (_, at) => at + 1)

/**
 * Finds single weekdays only: 0 matches "0" and gives Monday, while no number matches a group such
 * as "5,6". An unknown number gives an empty label.
 */
export const getDayLabel = (weekday: number): string =>
  dayOptions.find(({ value }) => value === String(weekday))?.label ?? ''

/**
 * -1 gives the label for the last place; a place outside the list, such as 5, gives an empty
 * label.
 */
export const getWeekLabel = (position: number): string =>
  weekOptions.find(({ value }) => value === position)?.label ?? ''
