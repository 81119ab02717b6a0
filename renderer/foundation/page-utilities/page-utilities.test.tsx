/*
 * Tests the shared page helpers through their common entry module. Local storage is the real one
 * of the test environment and is cleared after each test, because both the remembered queries and
 * the activity stamp live there.
 */
import type { ReactNode } from 'react'
import { afterEach, expect, test, vi } from 'vitest'

import { record, text } from '../../../shared/core/codec.ts'
import { APIAsyncParamContext } from '../bridge/api-async-param.tsx'
import { act, renderHook } from '../testing/render.tsx'
import {
  countOffset,
  getDisplayNameInitial,
  isLoadingItemInView,
  LAST_ACTIVE_TIME_KEY,
  PersistentStateManager,
  useLastActiveTimeReport,
  useResponsiveColumnWidths,
} from './page-utilities.tsx'

afterEach(() => localStorage.clear())

test.each([
  [1, 0],
  [0, 0],
  [-2, 0],
  [3, 40],
])('page %d begins after %d rows', (page, offset) => expect(countOffset(page, 20)).toBe(offset))

// The middle of the row decides: a bottom of 110 less half of 20 is exactly 100, which still
// counts, while 111 gives 101.
test.each([
  [110, true],
  [111, false],
])('a loading row of 20 px that ends at %d px counts as seen in a list of 100 px: %s', (bottom, isSeen) => {
  // Only `getBoundingClientRect` is read from the elements, so a plain object can stand for each.
  const place = (box: object) => ({ current: { getBoundingClientRect: () => box } as Element })
  const container = place({ bottom: 100 })
  expect(isLoadingItemInView(container, place({ bottom, height: 20 }))).toBe(isSeen)
  expect(isLoadingItemInView(container, { current: null })).toBeUndefined()
})

// Splitting at single spaces makes a leading or doubled space yield an empty word. That word
// counts as one of the two, so "Ada  Brandt" gives only "A".
test.each([
  ['Ada', 'A'],
  ['Ada Maria Brandt', 'AM'],
  [' Ada', 'A'],
  ['Ada  Brandt', 'A'],
  ['', ''],
])('the initials of %j are %j', (name, initials) => expect(getDisplayNameInitial(name)).toBe(initials))

// The widths lie on both sides of the limits: priority 2 needs 1461 px, and 1139 px is one short
// of what priority 1 needs.
test.each([
  [1461, ['show', 'show', 'show']],
  [1460, ['show', 'show', 'hide']],
  [1139, ['show', 'hide', 'hide']],
  [900, ['show', 'hide', 'hide']],
])('a window of %d px shows only the columns that fit', (innerWidth, expected) => {
  Object.assign(window, { innerWidth })
  const columns = [
    { width: 3, prioritize: 0 },
    { width: '140px', prioritize: 1 },
    { width: 1, prioritize: 2 },
  ]
  const { result } = renderHook(useResponsiveColumnWidths, columns)
  expect(result.current.map(({ isDisplay }) => (isDisplay ? 'show' : 'hide'))).toEqual(expected)
  // Three twelfths of the window are a quarter of it, and a CSS width passes through unchanged.
  expect(result.current.map(({ width }) => width).slice(0, 2)).toEqual([`${innerWidth / 4}px`, '140px'])
})

// The columns are the stored query, the query in the address, the address passed to `replace`, and
// the query stored afterwards. "other=2" is ignored because the codec requires `page`, so the
// current query is stored in its place.
test.each([
  ['the remembered query replaces a default one', 'page=2&sort=a', '?page=1', '/crash?page=2&sort=a', null],
  ['a chosen query stays and is remembered', 'page=2', '?page=4&currentRedirectUser=u1', null, 'page=4'],
  ['an invalid remembered query is ignored', 'other=2', '?page=1', null, 'page=1'],
  ['an empty query is not remembered', null, '', null, null],
])('%s', (_, stored, search, replacedBy, storedThen) => {
  if (stored) localStorage.setItem('crash-page', stored)
  const replace = vi.fn()
  PersistentStateManager.initiatePage({
    localStorageKey: 'crash-page',
    codec: record({ page: text }),
    isDefaultQuery: (query) => query === 'page=1',
    search,
    pathname: '/crash',
    replace,
  })
  expect(replace.mock.calls).toEqual(replacedBy ? [[replacedBy]] : [])
  // Restoring a query leaves the stored one untouched.
  expect(localStorage.getItem('crash-page')).toBe(replacedBy ? stored : storedThen)
})

const DAY_MS = 86_400_000
const nowMs = Date.UTC(2027, 0, 4)

// A null status means that no request is expected. Exactly one day since the last report is
// enough, one millisecond less is not, and an unreadable stamp counts as 0.
test.each([
  ['never', null, 'studio', 204, String(nowMs)],
  ['a day ago', String(nowMs - DAY_MS), 'studio', 204, String(nowMs)],
  ['less than a day ago', String(nowMs - DAY_MS + 1), 'studio', null, String(nowMs - DAY_MS + 1)],
  ['at an unreadable time', 'yesterday', 'studio', 204, String(nowMs)],
  ['never, and the backend refuses', null, 'studio', 403, null],
  ['never, and there is no namespace', null, '', null, null],
])(
  'whether the daily activity is reported (last report: %s)',
  async (_, stamp, namespace, status, stampThen) => {
    // The frozen clock allows the new stamp to be compared exactly.
    vi.useFakeTimers({ now: nowMs })
    vi.spyOn(console, 'error').mockImplementation(() => {})
    if (stamp) localStorage.setItem(LAST_ACTIVE_TIME_KEY, stamp)
    const fetch = vi.fn(() => Promise.resolve(new Response(null, { status: status ?? 500 })))
    const param = {
      urls: { baseUrl: 'https://backend.test' },
      getSessionFn: () => Promise.resolve({ access_token: 't' }),
      getForUnauthorized: () => ({}),
      fetch,
    } as never
    const wrap = (node: ReactNode) => <APIAsyncParamContext value={param}>{node}</APIAsyncParamContext>
    const { rerender } = renderHook(useLastActiveTimeReport, namespace, wrap)
    // A second render must not send a second report, as the effect runs only on mount.
    rerender(namespace)
    // Lets the pending promises and any timers finish before the stamp is checked.
    await act(() => vi.runAllTimersAsync())
    expect(localStorage.getItem(LAST_ACTIVE_TIME_KEY)).toBe(stampThen)
    expect(fetch).toHaveBeenCalledTimes(status ? 1 : 0)
    vi.useRealTimers()
    vi.restoreAllMocks()
  },
)
