import './date-filter.css'
import clsx from 'clsx'
import { useRef } from 'react'
import type { ReactNode } from 'react'

import { Floating } from '../../../foundation/overlay/overlay.ts'
import { CalendarIcon } from '../../../icons/core/core-icons.ts'
import { DATE_FILTER } from './date-filter-selection.ts'
import type { DateFilterPreset } from './date-filter-selection.ts'
import { DropdownContent, DropdownItem, DropdownToggle } from '../menus/dropdown.tsx'
import type { DateFilterState } from './use-date-filter.ts'

const presets = Object.keys(DATE_FILTER) as DateFilterPreset[]

export const DateFilterToggle = ({ filter, label }: { filter: DateFilterState; label: string }) => (
  <DropdownToggle className={clsx('dateFilterToggle', !filter.isSelected('today') && 'isFiltered')}>
    <CalendarIcon size={16} />
    {label}
  </DropdownToggle>
)

interface DateFilterMenuProps {
  filter: DateFilterState
  labels: Record<DateFilterPreset, () => string>
  /** The kit's own calendar, which opens beside the list. */
  calendar: ReactNode
  calendarSide?: 'left' | 'right'
}

export function DateFilterMenu({ filter, labels, calendar, calendarSide }: DateFilterMenuProps) {
  const list = useRef<HTMLDivElement>(null)
  return (
    <>
      <DropdownContent ref={list}>
        {presets.map((preset) => (
          <DropdownItem
            key={preset}
            isSelected={filter.isSelected(preset)}
            onClick={() => filter.choosePreset(preset)}
          >
            {labels[preset]()}
          </DropdownItem>
        ))}
      </DropdownContent>
      {filter.isCalendarOpen && (
        <Floating anchor={list} className={clsx('popupBox dateFilterCalendar', calendarSide)}>
          {calendar}
        </Floating>
      )}
    </>
  )
}
