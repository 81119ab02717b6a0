import { createRoot } from 'react-dom/client'
import { expect, onTestFinished, test, vi } from 'vitest'

import { generateOption, SelectInput as CoreSelectInput } from '../../corelib/selects/select-input.tsx'
import { act, click, find, findAll, press, render, replaceText, type } from '../../testing.tsx'
import { Dialog } from '../dialogs/dialog.tsx'
import { SelectInputWithSearch } from './select-input-with-search.tsx'
import { LoadMoreOption, SelectInput } from './select-input.tsx'
import { Select } from './select.tsx'

const options = ['Alpha', 'beta'].map((label) => ({ label, value: label }))
const field = () => find('input') as HTMLInputElement
const rows = () => findAll('[role=option]').map(({ textContent }) => textContent)
const pressPointer = (element: Element) =>
  act(
    () =>
      void element.dispatchEvent(new MouseEvent('mousedown', { bubbles: true, cancelable: true, button: 0 })),
  )

test.each([
  ['core', CoreSelectInput],
  ['app', SelectInput],
])('a select of the %s kit reports the choice, but never "load more"', (_, Kind) => {
  const onChange = vi.fn()
  render(<Kind label="Platform" options={[...options, LoadMoreOption]} onChange={onChange} />)
  expect(field().labels?.[0]?.textContent).toBe('Platform')
  pressPointer(find('.select__control'))
  expect(rows()).toEqual(['Alpha', 'beta'])
  click(find('.selectLoadMore'))
  expect(onChange).not.toHaveBeenCalled()
  click(find('[role=option]', 'beta'))
  expect(onChange.mock.calls.map(([option]) => option)).toEqual([options[1]])
})

test('a creatable select accepts values that are not in the list', () => {
  const onChange = vi.fn()
  render(<CoreSelectInput creatableSelect isMultiSelect options={options} onChange={onChange} />)
  type(field(), 'gamma')
  press(field(), 'Enter')
  expect(onChange.mock.calls[0]?.[0]).toMatchObject([{ value: 'gamma' }])
})

test('an uncontrolled select keeps the chosen options, hides them in the list, and can remove them again', () => {
  const onChange = vi.fn()
  render(<CoreSelectInput isMultiSelect options={options} onChange={onChange} />)
  for (const name of ['beta', 'Alpha']) {
    pressPointer(find('.select__control'))
    click(find('[role=option]', name))
  }
  pressPointer(find('.select__control'))
  expect(rows()).toEqual([])
  press(field(), 'Backspace')
  click(find('[title=Remove]'))
  expect(onChange.mock.calls.map(([chosen]) => chosen)).toEqual([
    [options[1]],
    [options[1], options[0]],
    [options[1]],
    [],
  ])
})

test('chosen values are not offered again, even when the owner passes new objects for them', () => {
  const onChange = vi.fn()
  const page = (chosen: string[]) => (
    <CoreSelectInput
      isMultiSelect
      creatableSelect
      options={['Alpha', 'beta'].map((label) => ({ label, value: label }))}
      value={chosen.map((label) => ({ label, value: label }))}
      onChange={onChange}
    />
  )
  render(page(['beta']))
  pressPointer(find('.select__control'))
  expect(rows()).toEqual(['Alpha'])
  type(field(), 'BETA')
  expect(rows()).toEqual([])
  type(field(), 'bet')
  expect(rows()).toEqual(['Create “bet”'])
  click(find('[title=Clear]'))
  expect(onChange.mock.calls).toEqual([[[], { action: 'clear' }]])
})

test('a paged list loads more at its end, even during a search', () => {
  const [loadMore, onChange] = [vi.fn(), vi.fn()]
  render(
    <CoreSelectInput
      options={[...options, LoadMoreOption]}
      isOptionDisabled={({ label }) => label === 'beta'}
      loadMore={loadMore}
      onChange={onChange}
    />,
  )
  type(field(), 'bet')
  expect([rows(), findAll('.selectLoadMore').length]).toEqual([['beta'], 1])
  act(() => void find('[role=listbox]').dispatchEvent(new Event('scroll')))
  expect(loadMore).toHaveBeenCalledOnce()
  press(field(), 'Enter')
  click(find('[role=option]', 'beta'))
  expect(onChange).not.toHaveBeenCalled()
})

test('clearing a select also removes the typed text', () => {
  render(<CoreSelectInput isClearable options={options} />)
  type(field(), 'al')
  expect(rows()).toEqual(['Alpha'])
  click(find('[title=Clear]'))
  expect(field().value).toBe('')
})

test('typing filters a select, even within groups, and Enter takes the first row', () => {
  const [onChange, onInputChange] = [vi.fn(), vi.fn()]
  const groups = [{ label: 'Greek', options }, generateOption('Latin', 'l')]
  render(<CoreSelectInput options={groups} onChange={onChange} onInputChange={onInputChange} />)
  type(field(), 'l')
  expect([rows(), find('.menuHeading').textContent]).toEqual([['Alpha', 'Latin'], 'Greek'])
  press(field(), 'ArrowDown')
  press(field(), 'Enter')
  expect(onChange.mock.calls).toEqual([[groups[1], { action: 'select-option' }]])
  expect([field().value, find('.select__single-value').textContent]).toEqual(['', 'Latin'])
  expect(onInputChange.mock.calls).toEqual([
    ['l', { action: 'input-change' }],
    ['', { action: 'set-value' }],
  ])
  type(field(), 'xyz')
  expect(find('[role=listbox]').textContent).toBe('No results found')
  press(field(), 'Escape')
  expect(findAll('[role=listbox]')).toEqual([])
})

test('a select with search filters its options, and chooses one when the pointer is pressed', () => {
  const [onSelect, onChange] = [vi.fn(), vi.fn()]
  render(<SelectInputWithSearch options={options} onSelect={onSelect} onChange={onChange} />)
  act(() => field().focus())
  type(field(), 'A')
  expect(rows()).toEqual(['Alpha', 'beta'])
  type(field(), 'ph')
  expect(rows()).toEqual(['Alpha'])
  pressPointer(find('[role=option]', 'Alpha'))
  expect(onSelect.mock.calls).toEqual([[{ value: 'Alpha', label: 'Alpha' }]])
  expect([field().value, rows()]).toEqual(['', []])
  type(field(), 'xyz')
  expect(find('[role=listbox]').textContent).toBe('No results found')
  act(() => field().blur())
  expect(findAll('[role=listbox]')).toHaveLength(0)
  expect(onChange.mock.calls).toEqual([['A'], ['ph'], ['xyz']])
})

test('a select with search keeps what is typed immediately after it appears', async () => {
  vi.stubGlobal('IS_REACT_ACT_ENVIRONMENT', false)
  const place = document.body.appendChild(document.createElement('div'))
  const root = createRoot(place)
  onTestFinished(() => {
    root.unmount()
    place.remove()
    vi.unstubAllGlobals()
  })
  const { promise: appeared, resolve } = Promise.withResolvers<void>()
  new MutationObserver(() => resolve()).observe(place, { childList: true })
  root.render(<SelectInputWithSearch options={options} />)
  await appeared
  replaceText(field(), 'Alpha')
  await vi.waitFor(() => expect(rows()).toEqual(['Alpha']))
  expect(field().value).toBe('Alpha')
})

test('Enter chooses the typed row, and does not submit the form before that', () => {
  const [onSelect, onSend] = [vi.fn(), vi.fn()]
  const page = (names: string[]) => (
    <Dialog
      onSubmit={onSend}
      dialogBody={
        <SelectInputWithSearch
          dynamicOptions
          options={names.map((label) => ({ label, value: `id of ${label}` }))}
          onSelect={onSelect}
        />
      }
    />
  )
  const { rerender } = render(page(['Petra']))
  type(field(), 'Luis')
  press(field(), 'Enter')
  expect([onSelect, onSend].map(({ mock }) => mock.calls.length)).toEqual([0, 0])
  rerender(page(['Luis']))
  press(field(), 'Enter')
  expect(onSelect.mock.calls).toEqual([[{ value: 'id of Luis', label: 'Luis' }]])
  press(field(), 'Enter')
  expect(onSend).toHaveBeenCalledOnce()
})

test('Enter ignores the rows of an older search, and chooses the typed row once it has loaded', () => {
  const [onChange, onSend] = [vi.fn(), vi.fn()]
  const page = (names: string[]) => (
    <Dialog
      onSubmit={onSend}
      dialogBody={
        <SelectInput
          filterOption={null}
          options={names.map((label) => ({ label, value: label }))}
          onChange={onChange}
        />
      }
    />
  )
  const { rerender } = render(page(['2.0.0', '1.9.0']))
  type(field(), '1.4')
  press(field(), 'Enter')
  expect([onChange, onSend].map(({ mock }) => mock.calls.length)).toEqual([0, 0])
  type(field(), '1.4 demo')
  rerender(page(['1.4.2', 'Demo of 1.4']))
  press(field(), 'Enter')
  expect(onChange.mock.calls.map(([option]) => option.value)).toEqual(['Demo of 1.4'])
  press(field(), 'Enter')
  expect(onSend).toHaveBeenCalledOnce()
})

test.each([
  ['select', SelectInput],
  ['select with search', SelectInputWithSearch],
])('Enter prefers the row with exactly the typed name: %s', (_, Kind) => {
  const onPick = vi.fn()
  const builds = ['harbor-4821-art', 'Harbor-4821'].map((label) => ({ label, value: label }))
  render(<Kind options={builds} {...{ [Kind === SelectInput ? 'onChange' : 'onSelect']: onPick }} />)
  type(field(), 'harbor-4821')
  press(field(), 'Enter')
  expect(onPick.mock.calls.map(([option]) => option.value)).toEqual(['Harbor-4821'])
})

test('options are not filtered when the owner filters them itself', () => {
  const onClearInput = vi.fn()
  const props = { dynamicOptions: true, showSelectedValue: true, options, onClearInput }
  const { rerender } = render(<SelectInputWithSearch {...props} value="x" />)
  type(field(), 'xyz')
  expect(rows()).toEqual(['Alpha', 'beta'])
  press(field(), 'ArrowDown')
  press(field(), 'ArrowDown')
  press(field(), 'Enter')
  expect(field().value).toBe('beta')
  expect(onClearInput).not.toHaveBeenCalled()
  rerender(<SelectInputWithSearch {...props} value="" />)
  expect([field().value, onClearInput.mock.calls.length]).toEqual(['', 1])
})

test('a simple select shows its choice or placeholder, and reports the value', () => {
  const onChange = vi.fn()
  const { rerender } = render(
    <Select name="Letter" options={options} value="gone" placeholder="Choose" onChange={onChange} />,
  )
  const toggle = () => find('[aria-haspopup]') as HTMLButtonElement
  expect(toggle().textContent).toBe('Choose')
  const labels = toggle().getAttribute('aria-labelledby')!.split(' ')
  expect(labels.map((id) => document.getElementById(id)?.textContent)).toEqual(['Letter', 'Choose'])
  click(toggle())
  click(find('button', 'beta'))
  expect(onChange.mock.calls).toEqual([['beta']])
  expect(findAll('button', 'beta')).toHaveLength(0)

  rerender(<Select options={[]} loading />)
  click(toggle())
  expect(document.body.textContent).toContain('No options available')
  click(toggle())
  rerender(<Select options={[]} disabled />)
  click(toggle())
  expect(document.body.textContent).not.toContain('No options available')
})
