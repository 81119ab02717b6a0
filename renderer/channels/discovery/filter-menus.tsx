/*
 * Draws the three menus that narrow and order the list of channels. The menus keep no copy of the
 * filters: they show what the props say and report a choice through `onChange`. What they pass is
 * a function from the latest filters to the next ones, so a second quick choice builds on the
 * first instead of on an outdated render. Type and status go through `chooseType` and
 * `toggleDiscoveryStatus`, because either choice can change the other filter, while sorting
 * replaces its own field alone.
 */
import { useState } from 'react'
import type { ReactNode } from 'react'

import { CLICK_DATA_EVENTS } from '../../foundation/vocabulary/click-data.ts'
import type { DiscoveryFilters } from '../../page-shell/data/discovery.ts'
import { t } from '../../texts/texts.ts'
import {
  Badge,
  ChoiceMenu,
  Dropdown,
  DropdownCheckboxItem,
  DropdownContent,
} from '../../widgets/screen/screen.ts'
import type { Choice } from '../../widgets/screen/screen.ts'
import {
  channelFilterTypes,
  chooseType,
  isStatusOffered,
  sortFilterTypes,
  splitStatus,
  statusFilterTypes,
  toggleDiscoveryStatus,
} from './filters.ts'
import type { ChangeFilters } from './use-discovery-filters.ts'

interface FilterProps {
  filters: DiscoveryFilters
  onChange: ChangeFilters
}

/**
 * Gives an empty string if no option has the wanted value. The channel menu relies on that: an
 * empty label is falsy, so its name becomes the "select" text instead of a prefix with nothing
 * after it.
 */
const labelOf = (options: readonly Choice<string>[], wanted: string | undefined): string =>
  options.find(({ value }) => value === wanted)?.label ?? ''

export function DiscoveryChannelFilter({ filters, onChange }: FilterProps) {
  const label = labelOf(channelFilterTypes, filters.type)
  return (
    <ChoiceMenu
      name={
        label
          ? `${t('AppComponent.discovery.filter.channel')} ${label}`
          : t('AppComponent.discovery.filter.channel.select')
      }
      clickData={CLICK_DATA_EVENTS.CHANNELS_DISCOVER_CHANNEL_FILTER}
      options={channelFilterTypes}
      value={filters.type}
      onChoose={(type) => onChange((latest) => chooseType(latest, type))}
    />
  )
}

export const DiscoverySortFilter = ({ filters, onChange }: FilterProps) => (
  <ChoiceMenu
    name={`${t('AppComponent.discovery.filter.sort')}: ${labelOf(sortFilterTypes, filters.sort)}`}
    clickData={CLICK_DATA_EVENTS.CHANNELS_DISCOVER_SORT_BY}
    options={sortFilterTypes}
    value={filters.sort}
    onChoose={(sort) => onChange((latest) => ({ ...latest, sort }))}
  />
)

/** The menu stays open, since several statuses can be chosen. */
export function DiscoveryStatusFilter({ filters, onChange }: FilterProps) {
  // Only the open state is local; the ticks come from `filters.status`, so they follow the address
  // when it changes.
  const [isOpen, setIsOpen] = useState(false)
  // The status is one comma-separated string: "open,upcoming" becomes two ticked values, and an
  // empty status becomes an empty list, not a list with one empty name.
  const chosen = splitStatus(filters.status)
  return (
    <Dropdown
      withBorder
      isOpen={isOpen}
      toggle={() => setIsOpen(!isOpen)}
      dropdownToggle={<ChosenStatus chosen={chosen} />}
      dropdownContent={
        <DropdownContent>
          {statusFilterTypes.map(({ value, label }) => (
            <DropdownCheckboxItem
              key={value}
              label={label}
              checked={chosen.includes(value)}
              disabled={!isStatusOffered(value, filters.type)}
              onChange={() => onChange((latest) => toggleDiscoveryStatus(latest, value))}
            />
          ))}
        </DropdownContent>
      }
    />
  )
}

/**
 * Sums up the choice on the closed menu: the plain name for none, the label for one, and a badge
 * with the number from two on, so "open,upcoming" shows 2.
 */
function ChosenStatus({ chosen }: { chosen: readonly string[] }): ReactNode {
  const name = t('AppComponent.discovery.filter.status.select')
  if (chosen.length === 0) return name
  if (chosen.length === 1) {
    return `${t('AppComponent.discovery.filter.status')} ${labelOf(statusFilterTypes, chosen[0])}`
  }
  return (
    <>
      {name} <Badge size="xs">{chosen.length}</Badge>
    </>
  )
}
