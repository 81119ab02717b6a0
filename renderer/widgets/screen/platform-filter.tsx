/*
 * Shows a dropdown with one checkbox for each platform and one more for all of them. The parent
 * owns the selection: a click builds a new set, passes it to `onChange`, and the menu changes once
 * that set comes back as `selectedItems`. Only the open state is kept here. The labels map
 * supplies the ids, the entries and the text on the toggle, so the menu has no content while the
 * map is empty.
 */
import { useState } from 'react'

import type { Platform } from '../../../shared/api/builds/records.ts'
import { labelPlatforms } from '../../foundation/platforms/platforms.ts'
import { t } from '../../texts/texts.ts'
import { Dropdown, DropdownCheckboxItem, DropdownContent } from '../corelib/menus/dropdown.tsx'

/** In the order in which the platforms were chosen. */
export type PlatformIds = ReadonlySet<string | number>

/**
 * A function, so that the text is looked up at each render instead of once when the module loads.
 */
const all = () => t('VersionsPage.header.platform.all')

type Labels = ReadonlyMap<string | number, string>

/** Reads "all" before the list has loaded. A chosen platform that the studio no longer has is kept, but has no name. */
function describeChoice(labels: Labels, chosen: PlatformIds): string {
  // With no labels yet, an empty choice falls through: 0 equals 0 below, which gives the "all"
  // text.
  if (chosen.size === 0 && labels.size > 0) return t('VersionsPage.header.platform.select')
  // `first` is undefined for an empty set, but it is read only when the size is 1.
  const [first] = chosen
  const some = chosen.size === 1 ? (labels.get(first!) ?? '') : chosen.size
  // With three labels, one chosen id shows its name, two show "2", and three show the "all" text.
  return t('VersionsPage.header.platform') + (chosen.size === labels.size ? all() : some)
}

interface PlatformFilterProps {
  platformList: readonly Platform[]
  selectedItems: PlatformIds
  onChange(chosen: PlatformIds): void
  clickData?: string
}

/** A menu that stays open, so that members can choose several platforms. */
export function PlatformFilter({ platformList, selectedItems, onChange, clickData }: PlatformFilterProps) {
  const [isOpen, setIsOpen] = useState(false)
  const labels: Labels = labelPlatforms(platformList)
  const isAllChosen = selectedItems.size === labels.size

  function toggle(id: string | number) {
    // Copies the set, because the parent's set is read-only and React needs a new reference to see
    // a change.
    const chosen = new Set(selectedItems)
    // `delete` returns false if the id was absent, and only then is it added. New ids go to the
    // end, which keeps the order of choosing.
    if (!chosen.delete(id)) chosen.add(id)
    onChange(chosen)
  }
  return (
    <Dropdown
      withBorder
      isOpen={isOpen}
      toggle={() => setIsOpen(!isOpen)}
      clickData={clickData}
      dropdownToggle={describeChoice(labels, selectedItems)}
      dropdownContent={
        labels.size > 0 && (
          <DropdownContent>
            <DropdownCheckboxItem
              label={all()}
              checked={isAllChosen}
              onChange={() => onChange(new Set(isAllChosen ? [] : labels.keys()))}
            />
            {[...labels].map(([id, label]) => (
              <DropdownCheckboxItem
                key={id}
                label={label}
                checked={selectedItems.has(id)}
                onChange={() => toggle(id)}
              />
            ))}
          </DropdownContent>
        )
      }
    />
  )
}
