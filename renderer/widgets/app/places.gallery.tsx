/*
 * Puts dropdowns, selects and date pickers where little room is left around them, to see how their
 * popups are placed and cut off. The page shows a table of versions with menus in its rows;
 * choosing "Rename" in a row stores that version in the page's state, which mounts the dialog. The
 * dialog stacks one field of each kind in a body of limited height. Closing it clears the state
 * and unmounts it, so the fields start afresh next time.
 */
import { useState } from 'react'
import type { ReactNode } from 'react'

import { Button } from '../corelib/button.tsx'
import { DateFilter } from '../corelib/dates/date-filter.tsx'
import { DatePickerInput } from '../corelib/dates/date-picker-input.tsx'
import { DropdownCheckboxItem, DropdownContent } from '../corelib/menus/dropdown.tsx'
import { ScrollTable } from '../corelib/tables/scroll-table.tsx'
import { SearchableDropdown } from '../corelib/menus/searchable-dropdown.tsx'
import { generateOption, SelectInput as CoreSelectInput } from '../corelib/selects/select-input.tsx'
import { Text, TruncatedTextTooltip } from '../corelib/texts/text.tsx'
import { Dialog, DialogBody, DialogFooter, DialogHeader } from './dialogs/dialog.tsx'
import { DropdownItem, DropdownMenu } from './menus/dropdown-menu.tsx'
import { Dropdown } from './menus/dropdown.tsx'
import { InputLabel } from './fields/input.tsx'
import { SelectInputWithSearch } from './selects/select-input-with-search.tsx'
import { Select, SelectionStyles } from './selects/select.tsx'
import { TimePickerInput } from './dates/time-picker-input.tsx'

/**
 * The first two are chosen at the start in every row, so each filter begins as "Platform: 2".
 */
const platforms = ['Windows (x64)', 'Windows (Server)', 'PlayStation 5', 'PlayStation 4', 'Xbox', 'Android']
/**
 * Counts down: index 0 gives 0.14.40 and index 39 gives 0.14.1. The names are unique, as the row
 * keys need, and 40 rows give the table something to scroll.
 */
const versions = Array.from({ length: 40 }, (_, index) => `0.14.${40 - index}`)
/**
 * Long enough to test how a narrow list or field copes with an option that does not fit.
 */
const longName = '0.13.5-cert-submission-2-harbour-lighting-rollback-for-the-winter-fair'
/**
 * The long name comes first, followed by the 40 versions, 41 options in all. Name and value are
 * the same text, so a version string can be used directly as the value of the select.
 */
const options = [longName, ...versions].map((name) => generateOption(name, name))
/**
 * For callbacks whose results this page does not use; those fields show only their own behaviour.
 */
const nothing = () => {}

/** Menus in difficult places: in table cells at the edge of the window, and in the scrolling body of a dialog. */
export default function PlacesPage() {
  // Both the switch and the data of the dialog: null means closed, and a version name opens the
  // dialog for that version.
  const [renamed, setRenamed] = useState<string | null>(null)
  return (
    <div style={{ position: 'fixed', inset: 0, paddingInline: 24, background: 'var(--surface-page)' }}>
      <VersionTable onRename={setRenamed} />
      {renamed && <VersionDialog version={renamed} onClose={() => setRenamed(null)} />}
      <TruncatedTextTooltip />
    </div>
  )
}

/**
 * Head and body are passed as functions that ScrollTable calls to draw its rows. The action menu
 * sits in the last column, 48 pixels wide, so its popup has to open right beside the window's
 * edge.
 */
const VersionTable = ({ onRename }: { onRename(version: string): void }) => (
  <div style={{ height: '100%', display: 'grid' }}>
    <ScrollTable
      tableHead={() => (
        <tr>
          <th style={{ width: '40%' }}>Name</th>
          <th>Platform</th>
          <th>Notes</th>
          <th style={{ width: 48 }} aria-label="Actions" />
        </tr>
      )}
      tableContent={() =>
        versions.map((version) => (
          <tr key={version}>
            <td>{version}</td>
            <td>
              <PlatformFilter />
            </td>
            <td>
              <Text withShowMore>
                Tide solver sleeps later; docks no longer drop their hulls, and the lighthouse keeper waves
                back.
              </Text>
            </td>
            <td>
              <DropdownMenu
                items={
                  <>
                    <DropdownItem onClick={() => onRename(version)}>Rename</DropdownItem>
                    <DropdownItem>Copy link</DropdownItem>
                    <DropdownItem disabled>Open folder</DropdownItem>
                    <DropdownItem isDestructive>Delete</DropdownItem>
                  </>
                }
              />
            </td>
          </tr>
        ))
      }
    />
  </div>
)

/**
 * Each row has its own copy of this state, so opening or changing one filter leaves the other rows
 * alone. Ticking a box changes only the choice; the menu is opened and closed through toggle.
 */
function PlatformFilter() {
  const [isOpen, setIsOpen] = useState(false)
  const [chosen, setChosen] = useState(platforms.slice(0, 2))
  // Builds a new array instead of changing the old one, so React sees the update. From the two
  // starting platforms, ticking "Xbox" gives three with "Xbox" last, and unticking "Windows (x64)"
  // leaves just "Windows (Server)".
  const flip = (name: string) =>
    setChosen(chosen.includes(name) ? chosen.filter((other) => other !== name) : [...chosen, name])
  return (
    <Dropdown
      isOpen={isOpen}
      toggle={() => setIsOpen(!isOpen)}
      dropdownToggle={`Platform: ${chosen.length}`}
      dropdownContent={
        <DropdownContent>
          {platforms.map((name) => (
            <DropdownCheckboxItem
              key={name}
              label={name}
              checked={chosen.includes(name)}
              onChange={() => flip(name)}
            />
          ))}
        </DropdownContent>
      }
    />
  )
}

/**
 * Separates the fields; with eight of them, the margins alone add 128 pixels to the scrolling
 * body.
 */
const Field = ({ children }: { children: ReactNode }) => <div style={{ marginBottom: 16 }}>{children}</div>

/**
 * The height of 460 pixels is fixed, so the fields share a small scrolling area and the lower ones
 * open their popups close to the footer. Save and the header's close button do the same thing
 * here: both call onClose and drop the chosen values.
 */
function VersionDialog({ version, onClose }: { version: string; onClose(): void }) {
  // Starts as the version of the clicked row, which is also among the options, so the select has a
  // matching entry from the start. The prop is read only on mount, which is enough because the
  // dialog is unmounted between two versions.
  const [head, setHead] = useState(version)
  return (
    <Dialog
      style={{ height: 460 }}
      dialogHeader={<DialogHeader title={`Version ${version}`} onClose={onClose} />}
      dialogBody={
        <DialogBody>
          <Field>
            <Select
              label={<InputLabel label="Head" />}
              selectionClassName={SelectionStyles.bordered}
              value={head}
              onChange={setHead}
              options={options}
            />
          </Field>
          <Field>
            <CoreSelectInput label="Platform" options={options} placeholder="Select a version" />
          </Field>
          <Field>
            <CoreSelectInput label="Labels" isMultiSelect creatableSelect options={options} />
          </Field>
          <Field>
            <SelectInputWithSearch options={options} />
          </Field>
          <Field>
            <SearchableDropdown
              options={options}
              onSearch={nothing}
              onFetchItemList={nothing}
              onSelectValue={nothing}
            />
          </Field>
          <Field>
            <DateFilter isGlobal={false} />
          </Field>
          <Field>
            <DatePickerInput
              label="Due date"
              dateFormat="DD MMM YYYY"
              placeholder="Select a day"
              onSelectDate={nothing}
            />
          </Field>
          <Field>
            <TimePickerInput label="Start time" onChange={nothing} />
          </Field>
        </DialogBody>
      }
      dialogFooter={
        <DialogFooter>
          <Button onClick={onClose}>Save</Button>
        </DialogFooter>
      }
    />
  )
}
