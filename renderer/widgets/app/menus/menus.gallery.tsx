/*
 * Renders a gallery page of the dropdowns, action menus and selects of both kits in their main
 * states: open, at rest, loading, disabled and with an error. Several samples share one sort order
 * held by the page, so a choice in one shows in the others, while the checkbox menu has a list of
 * its own. Menus that take their open state from outside get it from a small wrapper that starts
 * open. The action menu keeps its state to itself, so the page opens it with a real click once it
 * is mounted.
 */
import { useState } from 'react'
import type { ReactNode } from 'react'

import { Row, Section } from '../../../gallery/sheet.tsx'
import {
  DropdownCheckboxItem,
  DropdownLabel,
  Dropdown as CoreDropdown,
  DropdownItem as CoreItem,
} from '../../corelib/menus/dropdown.tsx'
import { SearchableDropdown } from '../../corelib/menus/searchable-dropdown.tsx'
import { generateOption, SelectInput as CoreSelectInput } from '../../corelib/selects/select-input.tsx'
import { ShownAs } from '../../shown-as.tsx'
import { DropdownItem, DropdownMenu } from './dropdown-menu.tsx'
import { Dropdown, DropdownContent, DropdownItem as AppItem } from './dropdown.tsx'
import { InputLabel } from '../fields/input.tsx'
import { SelectInputWithSearch } from '../selects/select-input-with-search.tsx'
import { LoadMoreOption, SelectInput } from '../selects/select-input.tsx'
import {
  Select,
  SelectErrorSection,
  SelectionStyles,
  SelectOptionLabelWithCheckIcon,
} from '../selects/select.tsx'

/**
 * Each name is label, key and value at once, so the names must differ. "Queued" is disabled only
 * in the first sort dropdown. The other two samples can still choose it, and the first then shows
 * it as its value.
 */
const sorts = ['Newest', 'Name', 'Largest file size', 'Queued']
const platforms = ['Windows (x64)', 'PlayStation 5', 'Android']
/**
 * Built once, outside the component, so the options stay the same objects on every render. The
 * default values below are taken from this array, so they are the very objects in the list.
 */
const platformOptions = platforms.map((name) => generateOption(name, name))
/**
 * For callbacks a widget is given although the page has nothing to do with the result.
 */
const nothing = () => {}

/**
 * Gives a sample a fixed width. A height keeps room below it for an open menu, so that the menu
 * does not cover the next row. `alignSelf` keeps samples without a height from being stretched to
 * the tallest in the row.
 */
const Field = ({ children, height }: { children: ReactNode; height?: number }) => (
  <div style={{ width: 240, height, alignSelf: 'start' }}>{children}</div>
)

/**
 * Used twice on the page, and each use has its own open state. It passes no handler for outside
 * clicks, so once open, any click closes it, including one on its own entries.
 */
const ActionMenu = () => (
  <DropdownMenu
    items={
      <>
        <DropdownItem>Rename</DropdownItem>
        <ShownAs state="hover">
          <DropdownItem>Copy link</DropdownItem>
        </ShownAs>
        <DropdownItem disabled>Open folder</DropdownItem>
      </>
    }
  />
)

/** Runs before the dropdowns above listen for clicks elsewhere: this click would close them. */
function openMenu(box: HTMLElement | null) {
  // React calls a ref with null when the element goes away. The mark covers a repeated call with
  // the same element: the click toggles, so a second one would shut the menu again.
  if (!box || box.dataset.opened) return
  // Set on the element and not in a variable, so a newly mounted box starts without it and gets
  // its click.
  box.dataset.opened = 'yes'
  // The first button in the box is the menu's toggle, as its entries are not rendered until it is
  // open.
  box.querySelector('button')?.click()
}

/**
 * The property names are those of the dropdowns' props, so the samples can spread this object into
 * them.
 */
interface OpenState {
  isOpen: boolean
  toggle(): void
}

/**
 * Holds the open state for one dropdown and passes it to its child, which is a function. Each use
 * has its own state, so closing one menu leaves the others open.
 */
function Opened({ children }: { children(state: OpenState): ReactNode }) {
  // Starts open so that the page shows the menu's content without a click.
  const [isOpen, setIsOpen] = useState(true)
  return children({ isOpen, toggle: () => setIsOpen(!isOpen) })
}

/**
 * Holds the values that the samples change. The open state is kept lower down, so a choice changes
 * the values without closing or opening a menu here.
 */
export default function MenusPage() {
  const [sort, setSort] = useState('Newest')
  // Must be names from `platforms`: the checkboxes compare by name, and an unknown one would
  // appear in the toggle's text with no checkbox to remove it.
  const [chosen, setChosen] = useState(['Windows (x64)', 'PlayStation 5'])
  // Removes a name that is chosen and appends one that is not. From Windows and PlayStation 5,
  // flipping Android gives all three, and flipping Windows leaves PlayStation 5. The order is that
  // of the clicks: a platform removed and chosen again moves to the end of the toggle's text.
  const flip = (name: string) =>
    setChosen(chosen.includes(name) ? chosen.filter((other) => other !== name) : [...chosen, name])
  // The loading, disabled and error dropdowns get no open state, since they are shown at rest. The
  // `DropdownMenu` without items shows the case in which its action button is disabled.
  return (
    <>
      <Section title="Dropdowns" note="The owner holds the open state.">
        <Row>
          <Field height={220}>
            <Opened>
              {(state) => (
                <CoreDropdown
                  label="Platform"
                  withBorder
                  {...state}
                  dropdownToggle={chosen.join(', ')}
                  dropdownContent={
                    <DropdownContent>
                      <DropdownLabel label="Platform" />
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
              )}
            </Opened>
          </Field>
          <Field height={220}>
            <Opened>
              {(state) => (
                <CoreDropdown
                  label="Sort"
                  withBorder
                  {...state}
                  dropdownToggle={sort}
                  dropdownContent={
                    <DropdownContent>
                      {sorts.map((name) => (
                        <CoreItem
                          key={name}
                          isSelected={name === sort}
                          isDisabled={name === 'Queued'}
                          onClick={() => setSort(name)}
                        >
                          {name}
                        </CoreItem>
                      ))}
                    </DropdownContent>
                  }
                />
              )}
            </Opened>
          </Field>
          <Field height={220}>
            <Opened>
              {(state) => (
                <Dropdown
                  label="Sort, app kit"
                  required
                  withBorder
                  {...state}
                  dropdownToggle={sort}
                  dropdownContent={
                    <DropdownContent>
                      {sorts.map((name) => (
                        <AppItem key={name} isSelected={name === sort} onClick={() => setSort(name)}>
                          {name}
                        </AppItem>
                      ))}
                    </DropdownContent>
                  }
                />
              )}
            </Opened>
          </Field>
        </Row>
        <Row>
          <Field>
            <CoreDropdown label="Loading" withBorder isLoading dropdownToggle="Windows (x64)" />
          </Field>
          <Field>
            <CoreDropdown label="Disabled" withBorder disabled dropdownToggle="Windows (x64)" />
          </Field>
          <Field>
            <CoreDropdown
              label="Error"
              required
              withBorder
              errorMessage="Choose a platform"
              dropdownToggle="None"
              clearSelectedValue={nothing}
            />
          </Field>
        </Row>
      </Section>
      <Section title="Action menu" note="At rest, without entries, and open.">
        <Row>
          <ActionMenu />
          <DropdownMenu />
          <div ref={openMenu} style={{ width: 200, height: 150 }}>
            <ActionMenu />
          </div>
        </Row>
      </Section>
      <Section title="Selects">
        <Row>
          <Field>
            <CoreSelectInput
              label="Platform"
              required
              options={platformOptions}
              placeholder="Select a platform"
            />
          </Field>
          <Field>
            <CoreSelectInput
              label="Labels"
              creatableSelect
              isMultiSelect
              options={platformOptions}
              defaultValue={platformOptions.slice(0, 2)}
            />
          </Field>
          <Field>
            <SelectInput
              label="Disabled"
              disabled
              options={platformOptions}
              defaultValue={platformOptions[0]}
            />
          </Field>
          <Field height={250}>
            <SelectInput
              label="Build"
              menuIsOpen
              options={[
                ...platformOptions,
                generateOption('A build whose name is longer than its row', 1),
                LoadMoreOption,
              ]}
              defaultValue={platformOptions[0]}
              errorMessage="No executable file inside the folder."
            />
          </Field>
        </Row>
        <Row>
          <Field>
            <Select
              label={<InputLabel label="Sort" />}
              selectionClassName={SelectionStyles.bordered}
              value={sort}
              onChange={setSort}
              options={sorts.map((value) => ({
                value,
                // A function because the label depends on the selection: the check icon has to
                // move when `sort` changes, also when another sample changed it.
                renderLabel: (selected) => (
                  <SelectOptionLabelWithCheckIcon label={value} selected={selected} />
                ),
              }))}
            />
          </Field>
          <Field>
            <Select
              label={<InputLabel label="Loading" />}
              selectionClassName={SelectionStyles.bordered}
              loading
              options={[]}
              placeholder="Select a version"
              errorSection={<SelectErrorSection errorMessage="Choose a version" />}
            />
          </Field>
          <Field>
            <SelectInputWithSearch options={platformOptions} />
          </Field>
          <Field>
            <SearchableDropdown
              options={platformOptions}
              onSearch={nothing}
              onFetchItemList={nothing}
              onSelectValue={nothing}
            />
          </Field>
        </Row>
      </Section>
    </>
  )
}
