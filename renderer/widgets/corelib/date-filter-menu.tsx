import './date-filter.css'
import clsx from 'clsx'
import type { ComponentType, ReactNode } from 'react'

import { DATE_FILTER } from './date-filter-selection.ts'
import type { DateFilterPreset } from './date-filter-selection.ts'
import { DropdownContent, DropdownToggle } from './dropdown.tsx'
import type { DateFilterState } from './use-date-filter.ts'

const presets = Object.keys(DATE_FILTER) as DateFilterPreset[]

export const DateFilterToggle = ({ filter, label }: { filter: DateFilterState; label: string }) => (
  <DropdownToggle className={clsx('dateFilterToggle', !filter.isSelected('today') && 'isFiltered')}>
    {label}
  </DropdownToggle>
)

interface DateFilterMenuProps {
  filter: DateFilterState
  labels: Record<DateFilterPreset, () => string>
  /** The entry of the kit. */
  Item: ComponentType<{ isSelected?: boolean; onClick?(): void; children?: ReactNode }>
  /** The kit's calendar, which opens beside the list. */
  children: ReactNode
}

export const DateFilterMenu = ({ filter, labels, Item, children }: DateFilterMenuProps) => (
  <div className="dateFilterMenu">
    <DropdownContent>
      {presets.map((preset) => (
        <Item key={preset} isSelected={filter.isSelected(preset)} onClick={() => filter.choosePreset(preset)}>
          {labels[preset]()}
        </Item>
      ))}
    </DropdownContent>
    {filter.isCalendarOpen && children}
  </div>
)
