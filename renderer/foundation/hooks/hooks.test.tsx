/*
 * Checks the shared hooks by rendering them alone and reading their latest result after each
 * change. Fake timers control the delays, and local storage is cleared before each test because
 * the storage hooks read and write it. State changes are wrapped in `act`, so that React has
 * rendered before the result is read. The tests of atoms render in a store of their own, which
 * keeps one test's atom values out of the next.
 */
import { atomWithReset } from 'jotai/utils'
import { StrictMode, useEffect } from 'react'
import type { ReactNode } from 'react'
import { afterEach, beforeEach, expect, onTestFinished, test, vi } from 'vitest'

import { installPageShell } from '../testing/page-shell.ts'
import { inOwnStore } from '../testing/own-store.tsx'
import { act, render, renderHook } from '../testing/render.tsx'
import {
  CacheEmpty,
  EventfulPrimitive,
  useAtomLocalStorage,
  useDebounceState,
  useDidUpdate,
  useLocalStorage,
  useRecordState,
  useResizeAndScrollObserverOnElement,
  useTask,
  useTransformableCache,
  useWindowSize,
} from './hooks.ts'

beforeEach(() => {
  vi.useFakeTimers()
  localStorage.clear()
})
afterEach(() => {
  vi.useRealTimers()
  vi.restoreAllMocks()
})

const advance = (ms: number) => act(() => void vi.advanceTimersByTime(ms))

// The second input comes after 400 ms and restarts the delay, so the value changes 500 ms after
// "abc". The third item of the result is the input itself, which does not wait.
test('a debounced value updates once the input has stayed unchanged', () => {
  const { result } = renderHook(() => useDebounceState('a'), null)
  act(() => result.current[1]('ab'))
  advance(400)
  act(() => result.current[1]('abc'))
  advance(499)
  expect([result.current[0], result.current[2]]).toEqual(['a', 'abc'])
  advance(1)
  expect(result.current[0]).toBe('abc')
})

// Strict mode runs the effects of a new component twice in development. The second of these runs
// must not be mistaken for an update.
test('an update effect skips the first run, also when React mounts everything twice', () => {
  const effect = vi.fn()
  const inStrictMode = (node: ReactNode) => <StrictMode>{node}</StrictMode>
  const { rerender } = renderHook((id: number) => useDidUpdate(() => effect(id), [id]), 1, inStrictMode)
  expect(effect).not.toHaveBeenCalled()
  rerender(2)
  rerender(2)
  expect(effect.mock.calls).toEqual([[2]])
})

test('a record state accepts partial changes', () => {
  const { result } = renderHook(() => useRecordState({ page: 1, search: '' }), null)
  // Both changes are made before React renders. The function must still receive the current
  // record, and the new search text must survive the change of page.
  act(() => {
    result.current[1]({ search: 'comet' })
    result.current[1](({ page }) => ({ page: page + 1 }))
  })
  expect(result.current[0]).toEqual({ page: 2, search: 'comet' })
})

test('a transform that returns its previous output causes no further render', () => {
  // `CacheEmpty` stands for the missing output on the first call. Checking it first also lets
  // TypeScript treat `previous` as a string afterwards.
  const keepLongest = (previous: string | typeof CacheEmpty, input: string) =>
    previous !== CacheEmpty && previous.length >= input.length ? previous : input
  const { result, rerender } = renderHook((input: string) => useTransformableCache(input, keepLongest), 'abc')
  rerender('x')
  expect([result.current, result.count]).toEqual(['abc', 2])
  rerender('abcd')
  // The new input costs two renders, one for the changed argument and one for the changed output.
  // "x" cost only the first, as its output stayed "abc".
  expect([result.current, result.count]).toEqual(['abcd', 4])
})

test('an observable value renders every change, even one in place, and keeps its identity', () => {
  const { result } = renderHook(() => EventfulPrimitive.use<string[]>([]), null)
  // These functions are taken from the first render's copy and still work later, because they act
  // on the underlying primitive and not on the copy.
  const { id, set, signalAsChanged, getValue } = result.current
  act(() => set(['a']))
  expect(result.current.value).toEqual(['a'])
  const before = result.current
  act(() => {
    // The array stays the same object, so React learns of the new row only through
    // `signalAsChanged`, which makes a new copy around it.
    getValue().push('b')
    signalAsChanged()
  })
  expect(result.current).not.toBe(before)
  expect([result.current.id, result.current.value]).toEqual([id, ['a', 'b']])
})

// React runs a child's effects before its parent's, so the signal is sent before the owner's
// `useSyncExternalStore` subscribes. The row still appears because `observe` has listened since
// the first render, and React compares the snapshot again when it subscribes.
test('an observable value renders what a child changed in place before its owner had subscribed', () => {
  function Child({ rows: { value, getValue, signalAsChanged } }: { rows: EventfulPrimitive<string[]> }) {
    useEffect(() => {
      getValue().push('a')
      signalAsChanged()
    }, [getValue, signalAsChanged])
    return value.join()
  }
  function Owner() {
    return <Child rows={EventfulPrimitive.use<string[]>([])} />
  }
  expect(render(<Owner />).container.textContent).toBe('a')
})

test('a click is ignored while the task of the previous one is running', async () => {
  const { result } = renderHook(() => useTask<'save'>(), null)
  // The promise stays open until the test resolves it, which keeps the first task running while
  // the second click arrives.
  const { promise, resolve } = Promise.withResolvers<void>()
  const task = vi.fn(() => promise)
  act(() => result.current.run(task, 'save'))
  expect([result.current.isBusy, result.current.running]).toEqual([true, 'save'])
  act(() => result.current.run(task))
  expect(task).toHaveBeenCalledTimes(1)
  // The asynchronous `act` lets the promise's continuations run, so the hook is free again before
  // the next click.
  await act(async () => resolve())
  await act(async () => result.current.run(task))
  expect(task).toHaveBeenCalledTimes(2)
})

test('scrolling the panel around an element reports that the element may have moved', () => {
  const panel = document.body.appendChild(document.createElement('div'))
  onTestFinished(() => panel.remove())
  const element = panel.appendChild(document.createElement('p'))
  const { result } = renderHook(() => useResizeAndScrollObserverOnElement(element), null)
  const before = result.current?.flag
  // The event is sent to the parent and does not bubble, so a listener on the element alone would
  // miss it.
  act(() => void panel.dispatchEvent(new Event('scroll')))
  expect(result.current?.flag).not.toBe(before)
})

test('the window size updates when the window is resized', () => {
  const { result } = renderHook(useWindowSize, null)
  act(() => {
    // The sizes are set before the event, so that they are already new when a listener reads them.
    Object.assign(window, { innerWidth: 1200, innerHeight: 700 })
    window.dispatchEvent(new Event('resize'))
  })
  expect(result.current).toEqual({ width: 1200, height: 700 })
})

test("a component's state is kept in local storage", async () => {
  localStorage.setItem('filter', '{"page":3}')
  const onSetItem = vi.fn()
  const options = { key: 'filter', defaultState: { page: 1 }, onSetItem }
  const { result } = renderHook(() => useLocalStorage(options), null)
  expect(result.current[0]).toEqual({ page: 3 })

  const next = ({ page }: { page: number }) => ({ page: page + 1 })
  const isRested = vi.fn()
  // Two updates follow each other without a render between them. The second must build on the
  // first, 3 to 4 to 5, and not on the rendered 3.
  act(() => {
    void result.current[1](next)
    void result.current[1](next).then(isRested)
  })
  expect([result.current[0], localStorage.getItem('filter')]).toEqual([{ page: 5 }, '{"page":5}'])
  expect(onSetItem).toHaveBeenLastCalledWith('{"page":5}')
  // The returned promise resolves 100 ms after the update, not as soon as the entry is written.
  await vi.advanceTimersByTimeAsync(99)
  expect(isRested).not.toHaveBeenCalled()
  await vi.advanceTimersByTimeAsync(1)
  expect(isRested).toHaveBeenCalled()

  // A reset removes the entry and does not store the default in its place.
  act(() => result.current[2]())
  expect([result.current[0], localStorage.getItem('filter')]).toEqual([{ page: 1 }, null])
})

test('a choice still takes effect when local storage is full, but is not remembered', () => {
  const { sent } = installPageShell()
  const setItem = () => {
    throw new DOMException('The quota has been exceeded.', 'QuotaExceededError')
  }
  // Reading finds nothing and writing throws, as when the quota is used up. Both hooks must keep
  // the new value in memory and each sends one report.
  vi.stubGlobal('localStorage', { getItem: () => null, setItem })
  onTestFinished(() => void vi.unstubAllGlobals())
  const baseAtom = atomWithReset('light')
  const { result } = renderHook(
    () => [
      useLocalStorage({ key: 'page', defaultState: '1' }),
      useAtomLocalStorage({ key: 'theme', baseAtom }),
    ],
    null,
    inOwnStore(),
  )
  act(() => {
    for (const [, set] of result.current) void set('dark')
  })
  expect(result.current.map(([value]) => value)).toEqual(['dark', 'dark'])
  expect(sent).toHaveLength(2)
})

// An empty entry counts as no entry and gives the default without a report. Broken JSON gives the
// default too, but is reported once.
test.each([
  ['"dark"', 'dark', 0],
  ['', 'light', 0],
  ['{broken', 'light', 1],
])('an atom reads its stored entry %j as %j', (entry, value, reports) => {
  const { sent } = installPageShell()
  localStorage.setItem('theme', entry)
  const baseAtom = atomWithReset('light')
  const { result } = renderHook(() => useAtomLocalStorage({ key: 'theme', baseAtom }), null, inOwnStore())
  expect(result.current[0]).toBe(value)
  expect(sent).toHaveLength(reports)

  // The update function receives the value that was read from storage, so "dark" becomes "darker".
  // The entry is written as JSON, hence the quotes.
  act(() => void result.current[1]((current) => `${current}er`))
  expect([result.current[0], localStorage.getItem('theme')]).toEqual([`${value}er`, `"${value}er"`])
  act(() => result.current[2]())
  expect([result.current[0], localStorage.getItem('theme')]).toEqual(['light', null])
})
