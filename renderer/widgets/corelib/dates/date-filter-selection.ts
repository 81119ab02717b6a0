import { decodeJson, record, text } from '../../../../shared/core/codec.ts'
import type { TypeOf } from '../../../../shared/core/codec.ts'
import { Enum, isKeyOfEnum, type NameOf } from '../../../../shared/core/enum.ts'
import { dayjs } from '../../../foundation/dates/dates.ts'
import type { Dayjs } from '../../../foundation/dates/dates.ts'
import { keptTextHere } from '../../../foundation/hooks/hooks.ts'

/** Both kits store the choice of their date filters under this key, so they share it. */
export const DATE_FILTER_LOCAL_STORAGE_KEY = 'dateFilter'

export const DATE_FILTER = Enum('today', 'range7days', 'range14days', 'range30days', 'range90days', 'custom')
export type DateFilterPreset = NameOf<typeof DATE_FILTER>

/** ISO texts in UTC: the start of the first day, and the last millisecond of the last one. */
export const CustomDateFilterCodec = record({ from: text, to: text }, 'CustomDateFilter')
export type CustomDateFilter = TypeOf<typeof CustomDateFilterCodec>

export type DateFilterSelection = DateFilterPreset | CustomDateFilter

const DEFAULT_PRESET = DATE_FILTER.range14days

const kept = keptTextHere(DATE_FILTER_LOCAL_STORAGE_KEY)
export const setDateFilter = kept.set

/** Returns null for an invalid text. */
export const readDateFilter = (text: string): DateFilterSelection | null =>
  isKeyOfEnum(text, DATE_FILTER) ? text : decodeJson(CustomDateFilterCodec, text)

/**
 * Reads a choice from the text, by default from the stored one. An invalid text is replaced by the last 14 days, which
 * are then stored as well.
 */
export function getDateFilter(selection: string = kept.get()): DateFilterSelection {
  const choice = readDateFilter(selection)
  if (choice) return choice
  setDateFilter(DEFAULT_PRESET)
  return DEFAULT_PRESET
}

const daysBack: Partial<Record<DateFilterPreset, number>> = {
  range7days: 7,
  range14days: 14,
  range30days: 30,
  range90days: 90,
}

/**
 * Returns a valid custom range unchanged. For any other choice, the range goes from the start of its first day to
 * `end`. Without a valid choice, that day is today.
 */
export function spanOf(selection: DateFilterSelection, end: Dayjs): CustomDateFilter {
  if (
    typeof selection !== 'string' &&
    [selection.from, selection.to].every((date) => dayjs(date).isValid())
  ) {
    return selection
  }
  const days = typeof selection === 'string' ? (daysBack[selection] ?? 0) : 0
  return { from: dayjs().subtract(days, 'day').startOf('day').toISOString(), to: end.toISOString() }
}

export const toCustomSelection = ({ start, end }: { start: Dayjs; end: Dayjs }): CustomDateFilter => ({
  from: start.toISOString(),
  to: end.endOf('day').toISOString(),
})

export const toStoredText = (selection: DateFilterSelection): string =>
  typeof selection === 'string' ? selection : JSON.stringify(selection)
