import { renderToStaticMarkup } from 'react-dom/server'
import { afterEach, beforeEach, expect, test, vi } from 'vitest'

import { renderHook } from '../../../foundation/testing/render.tsx'
import { PasswordMeter } from '../../app/fields/password-meter.tsx'
import { SearchBar } from '../../app/fields/search-bar.tsx'
import { SearchInput as AppSearchInput } from '../../app/fields/search-input.tsx'
import { act, click, find, findAll, press, render, type } from '../../testing.tsx'
import { highlightText } from './highlight-text.tsx'
import { PasswordTooltip } from '../fields/password-tooltip.tsx'
import { SearchInputNavigator } from './search-input-navigator.tsx'
import { SearchInput } from './search-input.tsx'
import { useSearchInputNavigator } from './use-search-input-navigator.ts'

beforeEach(() => void vi.useFakeTimers())
afterEach(() => void vi.useRealTimers())

const advance = (ms: number) => act(() => void vi.advanceTimersByTime(ms))
const field = () => find('input') as HTMLInputElement

test('the core search changes with its value, searches on Enter, and ends the search when it is cleared', () => {
  const [search, onClearSearch] = [vi.fn(), vi.fn()]
  const page = (value: string) => <SearchInput value={value} search={search} onClearSearch={onClearSearch} />
  const { rerender } = render(page('hull'))
  press(field(), 'Enter')
  type(field(), '')
  press(field(), 'Enter')
  expect(search.mock.calls).toEqual([['hull'], ['']])
  rerender(page('dock'))
  expect(field().value).toBe('dock')
  click(find('[title=Clear]'))
  expect(field().value).toBe('')
  expect(search).toHaveBeenLastCalledWith('')
  expect(onClearSearch).toHaveBeenCalledOnce()
})

test.each([
  { typed: '16b12627 ', searched: '16b12627' },
  { typed: '   ', searched: '' },
])('the core search removes the spaces around "$typed"', ({ typed, searched }) => {
  const search = vi.fn()
  render(<SearchInput search={search} />)
  type(field(), typed)
  press(field(), 'Enter')
  expect(search.mock.calls).toEqual([[searched]])
})

test('the search bar submits the latest text when the member stops typing, and ignores changes of its value', () => {
  const [onSubmit, onChange] = [vi.fn(), vi.fn()]
  const page = (value: string, disabled = false) => (
    <SearchBar value={value} disabled={disabled} onChange={onChange} onSubmit={onSubmit} />
  )
  const { rerender } = render(page('start'))
  advance(5000)
  for (const text of ['n', 'ni', 'nig', 'nigh']) {
    type(field(), text)
    advance(600)
  }
  expect(onSubmit).not.toHaveBeenCalled()
  advance(100)
  expect(onSubmit.mock.calls).toEqual([['nigh']])
  expect(onChange).toHaveBeenCalledTimes(4)
  rerender(page('other', true))
  expect(field().value).toBe('nigh')
  type(field(), 'night')
  advance(5000)
  expect(onSubmit).toHaveBeenCalledOnce()
})

test('the app search submits its form without leaving the page', () => {
  const onSubmit = vi.fn()
  render(<AppSearchInput value="" onSubmit={onSubmit} />)
  const event = new Event('submit', { bubbles: true, cancelable: true })
  act(() => void find('form').dispatchEvent(event))
  expect([event.defaultPrevented, onSubmit.mock.calls]).toEqual([true, [[]]])
})

test('the navigator moves on with Enter, and shows the number of the current match', () => {
  const [onClickDown, onClickUp] = [vi.fn(), vi.fn()]
  const handlers = { onClickDown, onClickUp }
  const { rerender } = render(<SearchInputNavigator value="hull" {...handlers} />)
  expect(findAll('button', 'Next match')).toHaveLength(0)
  rerender(
    <SearchInputNavigator value="hull" hasMatches currentMatchIndex={3} totalMatch={12} {...handlers} />,
  )
  expect(document.body.textContent).toContain('3/12')
  press(field(), 'Enter')
  click(find('button', 'Next match'))
  click(find('button', 'Previous match'))
  expect([onClickDown.mock.calls.length, onClickUp.mock.calls.length]).toEqual([2, 1])
})

test('the matches start over at the end, and the list scrolls to each one', () => {
  const scrollToRow = vi.fn()
  const options = { listRef: { current: { scrollToRow } }, matches: [{ rowIndex: 4 }, {}, { rowIndex: 9 }] }
  const { result, rerender } = renderHook(useSearchInputNavigator, options)
  const moveTo = (move: () => void) => {
    act(move)
    return result.current.currentMatchIndex
  }
  expect(moveTo(() => result.current.handlePrev())).toBe(2)
  expect(moveTo(() => result.current.handleNext())).toBe(0)
  expect(moveTo(() => result.current.handleNext())).toBe(1)
  expect(scrollToRow.mock.calls).toEqual([[9], [4]])
  rerender({ ...options, matches: [] })
  expect(moveTo(() => result.current.handleNext())).toBe(1)
})

test.each([
  { text: 'Hull and hull', query: 'HULL', expected: '<1>Hull</1> and <3>hull</3>' },
  { text: 'axb a.b', query: 'a.b', expected: 'axb <1>a.b</1>' },
  { text: 'Hull', query: '', expected: 'Hull' },
])('"$query" is highlighted in "$text"', ({ text, query, expected }) => {
  const markup = renderToStaticMarkup(<>{highlightText(text, query, String)}</>)
  expect(markup.replace(/<mark class="matchMark (\d)">(.*?)<\/mark>/g, '<$1>$2</$1>')).toBe(expected)
})

test.each([
  [0, 'Weak Password'],
  [1, 'Weak Password'],
  [2, 'Average Password'],
  [3, 'Good Password'],
  [4, 'Strong Password'],
])('a score of %s is shown as "%s"', (score, text) => {
  render(<PasswordMeter score={score} />)
  expect(document.body.textContent).toBe(text)
})

test.each([
  { password: '', kept: [] },
  { password: 'abcabcabcd', kept: ['Between', 'Lowercase', 'No more'] },
  { password: 'aaaB1!', kept: ['All of', 'Uppercase', 'Lowercase', 'Numbers', 'Special'] },
])('the rules that "$password" follows are checked off', ({ password, kept }) => {
  render(<PasswordTooltip newPassword={{ value: password }} />)
  const ticked = findAll('.isValid').map((rule) => rule.textContent ?? '')
  expect(ticked.map((text, index) => text.startsWith(kept[index] ?? '-'))).toEqual(kept.map(() => true))
})
