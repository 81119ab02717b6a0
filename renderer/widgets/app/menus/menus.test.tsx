/*
 * Tests the dropdowns of both kits, the action menu and the searchable dropdown through clicks,
 * keys and wheel events, as a member would use them. The dropdowns leave their open state to the
 * owner, so their tests supply either a small stateful owner or a mock that only counts the
 * requests to toggle. The action menu holds its own state, so its tests look at what is rendered.
 * Searches wait for a pause in typing, so time is faked and moves only when a test advances it.
 */
import { useState } from 'react'
import { afterEach, beforeEach, expect, test, vi } from 'vitest'

import {
  Dropdown as CoreDropdown,
  DropdownContent,
  DropdownItem as CoreItem,
} from '../../corelib/menus/dropdown.tsx'
import { SearchableDropdown } from '../../corelib/menus/searchable-dropdown.tsx'
import { act, click, find, findAll, nameOf, press, render, type } from '../../testing.tsx'
import { DropdownItem, DropdownMenu, DropdownMenuWithItemsToggle } from './dropdown-menu.tsx'
import { Dropdown, DropdownItem as AppItem } from './dropdown.tsx'

// `void` drops the return value, as the runner treats a function returned from this hook as a
// cleanup.
beforeEach(() => void vi.useFakeTimers())
afterEach(() => void vi.useRealTimers())

/**
 * The name fills the `%s` in the titles. `as const` keeps each row a tuple, so the components keep
 * their types as parameters.
 */
const kits = [
  ['core', CoreDropdown, CoreItem],
  ['app', Dropdown, AppItem],
] as const

test.each(kits)('a dropdown of the %s kit opens, reports the choice and closes', (_, Kind, Item) => {
  // Holds the state a screen would hold. The dropdown only asks: without this owner flipping
  // `isOpen`, no click would open it.
  const Owner = () => {
    const [isOpen, setIsOpen] = useState(false)
    const [chosen, setChosen] = useState('None')
    const items = ['Nightly', 'Demo'].map((name) => (
      <Item
        key={name}
        isSelected={name === chosen}
        isDisabled={name === 'Demo'}
        onClick={() => setChosen(name)}
      >
        {name}
      </Item>
    ))
    return (
      <Kind
        isOpen={isOpen}
        toggle={() => setIsOpen(!isOpen)}
        dropdownToggle={chosen}
        dropdownContent={<DropdownContent>{items}</DropdownContent>}
      />
    )
  }
  render(<Owner />)
  const toggle = find('[aria-expanded]')
  // Looks for "Demo" because that entry is never chosen. "Nightly" also becomes the toggle's text,
  // so it would say nothing about the menu.
  const isOpen = () => findAll('button', 'Demo').length > 0

  click(toggle)
  click(find('button', 'Nightly'))
  click(find('button', 'Demo'))
  // The click on the disabled "Demo" changed nothing, and neither click on an entry closed the
  // menu.
  expect([toggle.textContent, isOpen()]).toEqual(['Nightly', true])
  click(toggle)
  expect(isOpen()).toBe(false)

  // Focus starts on the toggle so that the test can tell whether Escape brings it back there.
  toggle.focus()
  press(toggle, 'Enter')
  press(toggle, 'ArrowDown')
  press(document.activeElement!, 'ArrowDown')
  // A disabled entry can still be reached with the arrow keys, although clicking it has no effect.
  expect(document.activeElement).toBe(find('button', 'Demo'))
  press(document.activeElement!, 'Escape')
  expect([isOpen(), document.activeElement]).toEqual([false, toggle])

  click(toggle)
  click(document.body)
  expect(isOpen()).toBe(false)
})

test.each(kits)('a disabled dropdown of the %s kit never shows its menu', (_, Kind) => {
  const toggle = vi.fn()
  const { rerender } = render(<Kind isOpen disabled toggle={toggle} dropdownContent={<p>menu</p>} />)
  expect(findAll('p')).toHaveLength(0)
  // The mark points down as for a closed menu, although the owner says `isOpen`.
  expect(find('.dropdownMark i').className).toContain('down')
  // Without `disabled`, so it is the loading state alone that ignores the click and hides the
  // mark.
  rerender(<Kind isLoading toggle={toggle} />)
  click(find('[aria-expanded]'))
  expect(toggle).not.toHaveBeenCalled()
  expect(findAll('.dropdownMark')).toHaveLength(0)
})

test('the mouse wheel closes a menu in a portal when it turns elsewhere, but never an inline menu', () => {
  // A mock that never changes `isOpen`, so the menu stays rendered and each request to close it
  // can be counted.
  const toggle = vi.fn()
  const { rerender } = render(<CoreDropdown isOpen toggle={toggle} dropdownContent={<p>menu</p>} />)
  // The event has to bubble to be heard above its target, and `composed` lets it leave a shadow
  // root.
  const turnWheel = (element: Element) =>
    act(() => void element.dispatchEvent(new WheelEvent('wheel', { bubbles: true, composed: true })))
  turnWheel(document.body)
  rerender(<CoreDropdown isPortal isOpen toggle={toggle} dropdownContent={<p>menu</p>} />)
  turnWheel(find('p'))
  // Covers both turns so far: elsewhere with an inline menu, and inside the menu in the portal.
  expect(toggle).not.toHaveBeenCalled()
  turnWheel(document.body)
  expect(toggle).toHaveBeenCalledOnce()
})

test("an action menu opens only with items, and any click closes it after the entry's handler", () => {
  const onClick = vi.fn()
  const items = (
    <>
      <DropdownItem onClick={onClick}>Edit</DropdownItem>
      <DropdownItem onClick={onClick} disabled>
        Delete
      </DropdownItem>
    </>
  )
  const { rerender } = render(<DropdownMenu items={items} />)
  // The entry exists only while the menu is open, so finding it is enough.
  const isOpen = () => findAll('button', 'Edit').length > 0
  // A function, so that each use looks at the button as it is now.
  const toggle = () => find('button', 'Actions') as HTMLButtonElement
  click(toggle())
  // Only part of the class name is compared, since CSS modules may add to it. Its position counts,
  // because screens read the first class.
  expect([isOpen(), toggle().classList[0]?.includes('active')]).toEqual([true, true])
  expect(findAll('[role=menu] [role=menuitem]').map(nameOf)).toEqual(['Edit', 'Delete'])
  click(find('button', 'Edit'))
  // The handler ran although the same click closed the menu.
  expect([isOpen(), onClick.mock.calls.length]).toEqual([false, 1])
  click(toggle())
  click(find('button', 'Delete'))
  // Still the one call from "Edit": a disabled entry gets no click handler.
  expect(onClick).toHaveBeenCalledOnce()

  click(toggle())
  // Takes the items away while the menu is open, which also disables its button.
  rerender(<DropdownMenu />)
  expect([isOpen(), toggle().disabled]).toEqual([false, true])
  rerender(<DropdownMenu items={items} />)
  // The menu forgot that it was open when its items went, so their return does not reopen it.
  expect(isOpen()).toBe(false)
})

test('an action menu with its own handler for outside clicks stays open until that closes it', () => {
  render(
    <DropdownMenuWithItemsToggle
      onClickOutside={({ toggle }) => toggle(false)}
      customToggle={({ toggle }) => (
        <button type="button" onClick={() => toggle()}>
          Open
        </button>
      )}
      items={() => <p>menu</p>}
    />,
  )
  click(find('button'))
  // A click inside does not reach `onClickOutside`, and with that handler given, nothing else
  // closes the menu.
  click(find('p'))
  expect(findAll('p')).toHaveLength(1)
  click(document.body)
  expect(findAll('p')).toHaveLength(0)
})

/**
 * `props` comes last, so a test can replace the options or a callback. The returned `options` are
 * the default ones, whatever was passed.
 */
function renderSearchable(props = {}) {
  const told = { onSearch: vi.fn(), onSelectValue: vi.fn(), onFetchItemList: vi.fn() }
  const options = [{ label: 'harbour-4821' }, { label: 'harbour-4795' }]
  render(<SearchableDropdown options={options} {...told} {...props} />)
  return { ...told, options, field: find('input') as HTMLInputElement }
}

/**
 * Lets the pause after typing pass. Inside `act`, so that the state changes it causes are rendered
 * before the next check.
 */
const rest = () => act(() => void vi.advanceTimersByTime(700))

test('a searchable dropdown searches for three characters or more, once the member stops typing', () => {
  const { field, onSearch, onSelectValue, options } = renderSearchable()
  type(field, 'ha')
  rest()
  expect(onSearch).not.toHaveBeenCalled()
  type(field, 'har')
  type(field, 'harb')
  rest()
  // "har" is long enough, but "harb" followed without a pause, so there is one search, with the
  // last text.
  expect(onSearch.mock.calls).toEqual([['harb']])
  click(find('button', 'harbour-4795'))
  expect(onSelectValue).toHaveBeenLastCalledWith(options[1])
  expect([field.value, findAll('.searchableList')]).toEqual(['harbour-4795', []])
  type(field, '')
  // Emptying the field by hand withdraws the choice, which is reported as null.
  expect(onSelectValue).toHaveBeenLastCalledWith(null)
})

test('clearing a searchable dropdown cancels the search', () => {
  const { field, onSearch, onSelectValue } = renderSearchable()
  type(field, 'harb')
  // Clicked before the pause is over, while the search for "harb" is still waiting.
  click(find('[title=Clear]'))
  rest()
  // No search at all, and a single report, with null.
  expect([onSearch.mock.calls, onSelectValue.mock.calls]).toEqual([[], [[null]]])
  expect(findAll('.searchableList')).toEqual([])
  press(field, 'ArrowDown')
  // The list can be opened again and has both options, whose labels follow each other without a
  // separator.
  expect(find('.searchableList').textContent).toBe('harbour-4821harbour-4795')
})

test('a searchable dropdown reports when nothing was found', () => {
  const { field } = renderSearchable({ options: [] })
  // Time is not advanced here: the message comes from the empty options, not from a finished
  // search.
  type(field, 'xyz')
  press(field, 'Enter')
  expect(find('.searchableList').textContent).toBe('Data Not Found')
})
