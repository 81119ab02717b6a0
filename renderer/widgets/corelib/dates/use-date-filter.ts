import { useState } from 'react'

import { dayjs } from '../../../foundation/dates/dates.ts'
import type { DateRange } from './calendar.tsx'
import { DATE_FILTER, toCustomSelection } from './date-filter-selection.ts'
import type { CustomDateFilter, DateFilterPreset, DateFilterSelection } from './date-filter-selection.ts'

interface DateFilterStart {
  selection: DateFilterSelection
  span: CustomDateFilter
}

const toRange = ({ from, to }: CustomDateFilter): DateRange => ({ start: dayjs(from), end: dayjs(to) })

/**
 * The state of a date filter in both kits: the choice, the calendar's range, and whether list and calendar are open.
 */
export function useDateFilter(
  start: () => DateFilterStart,
  onChoose: (selection: DateFilterSelection) => void,
) {
  const [{ selection, range }, setChoice] = useState(() => {
    const { selection: first, span } = start()
    return { selection: first, range: toRange(span) }
  })
  const [open, setOpen] = useState({ list: false, calendar: false })

  function choose(next: DateFilterSelection) {
    setChoice((current) => ({ ...current, selection: next }))
    setOpen({ list: false, calendar: false })
    onChoose(next)
  }

  return {
    selection,
    range,
    isOpen: open.list,
    isCalendarOpen: open.calendar,
    toggle: () => setOpen({ list: !open.list, calendar: false }),
    setRange: (next: DateRange) => setChoice({ selection, range: next }),
    applyRange: () => choose(toCustomSelection(range)),
    /** "Custom" only opens or closes the calendar. */
    choosePreset(preset: DateFilterPreset) {
      if (preset === DATE_FILTER.custom) setOpen({ ...open, calendar: !open.calendar })
      else choose(preset)
    },
    adopt: (next: DateFilterStart) => setChoice({ selection: next.selection, range: toRange(next.span) }),
    isSelected: (preset: DateFilterPreset): boolean =>
      preset === (typeof selection === 'string' ? selection : DATE_FILTER.custom),
  }
}

export type DateFilterState = ReturnType<typeof useDateFilter>
