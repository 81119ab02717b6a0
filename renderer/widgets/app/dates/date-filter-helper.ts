import { dayjs } from '../../../foundation/dates/dates.ts'
import type { DateInput } from '../../../foundation/dates/dates.ts'
import { getDateFilterInterval } from '../../corelib/dates/date-filter-helper.ts'
import { getDateFilter, setDateFilter, spanOf } from '../../corelib/dates/date-filter-selection.ts'

export const dateFilterHelper = {
  setDateFilter,
  getDateFilter: () => getDateFilter(),
  /** In this kit, every range ends 24 hours from now, so that a build that is just being uploaded is included. */
  getDateRange: () => spanOf(getDateFilter(), dayjs().add(24, 'hour')),
  getDateFilterInterval,
  isBeforeDay: (one: DateInput, other: DateInput): boolean => dayjs(one).isBefore(other, 'day'),
}
