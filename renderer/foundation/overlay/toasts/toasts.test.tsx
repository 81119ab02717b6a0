import { afterEach, beforeEach, expect, test, vi } from 'vitest'

import { act, render } from '../../testing/render.tsx'
import { getDefaultTimeoutByTextLength, ToastNotificationEvents, UNTIL_CLOSED_MS } from './toast-manager.ts'
import type { ToastManager, ToastRequest } from './toast-manager.ts'
import { ToastNotificationSuite } from './toast-suite.tsx'

beforeEach(() => void vi.useFakeTimers())
afterEach(() => void vi.useRealTimers())

const advance = (ms: number) => act(() => void vi.advanceTimersByTime(ms))

const toast = (content: string, more: Partial<ToastRequest> = {}): ToastRequest => ({
  content,
  type: ToastNotificationSuite.Type.positive,
  enableCloseIcon: true,
  timeOut: 4000,
  ...more,
})

function renderSuite() {
  const seen: (ToastManager | undefined)[] = []
  const Screen = () => {
    seen.push(ToastNotificationSuite.use())
    return null
  }
  render(
    <ToastNotificationSuite.Provide>
      <Screen />
    </ToastNotificationSuite.Provide>,
  )
  const manager = seen.at(-1)
  if (!manager) throw new Error('There is no manager.')
  return { seen, manager, add: (request: ToastRequest) => act(() => void manager.add(request)) }
}

const shown = () =>
  [...document.querySelectorAll('.NIMBREL-TOAST-NOTIFICATION-ROOT-ELEMENT [class*=Message]')].map(
    ({ textContent }) => textContent,
  )

test('there is no manager during the first render, and the same one from then on', () => {
  const { seen, manager } = renderSuite()
  expect(seen[0]).toBeUndefined()
  expect(new Set(seen.slice(1))).toEqual(new Set([manager]))
})

test('a fourth toast removes the oldest before it is announced', () => {
  const { manager, add } = renderSuite()
  for (const text of ['one', 'two', 'three']) add(toast(text))
  const announced: unknown[] = []
  const stop = ToastNotificationEvents.subscribe('change', ({ content }) => void announced.push(content))
  add(toast('four'))
  stop()
  expect(announced).toEqual(['one', 'four'])
  expect([...manager.listNotifications].map(({ content }) => content)).toEqual(['two', 'three', 'four'])
  // The removed one is still fading out in its place.
  expect(shown()).toEqual(['one', 'two', 'three', 'four'])
  advance(400)
  expect(shown()).toEqual(['two', 'three', 'four'])
})

test('toasts that stay until closed can all be read, although newer ones need room', () => {
  const { manager, add } = renderSuite()
  const live = () => [...manager.listNotifications].map(({ content }) => content)
  const fail = (name: string) => add(toast(`${name} failed`, { timeOut: UNTIL_CLOSED_MS }))
  fail('one')
  for (const text of ['two', 'three', 'four']) add(toast(text))
  expect(live()).toEqual(['one failed', 'three', 'four'])
  for (const name of ['five', 'six', 'seven']) fail(name)
  add(toast('eight'))
  expect(live()).toEqual(['six failed', 'seven failed', 'eight'])
  advance(4000)
  const read: unknown[] = []
  for (const next of manager.listNotifications) {
    read.push(next.content)
    act(() => manager.remove(next))
  }
  expect(read).toEqual(['six failed', 'seven failed', 'one failed', 'five failed'])
})

test('a double click on a close icon does not close the toast that takes its place', () => {
  const { manager, add } = renderSuite()
  for (const text of ['one', 'two', 'three', 'four']) add(toast(text, { timeOut: UNTIL_CLOSED_MS }))
  advance(400)
  for (const detail of [1, 2]) {
    const lowest = [...document.querySelectorAll('button[title=Close]')].at(-1)
    act(() => void lowest?.dispatchEvent(new MouseEvent('click', { bubbles: true, detail })))
  }
  expect([...manager.listNotifications].map(({ content }) => content)).toEqual(['two', 'three', 'one'])
})

test('a failure that repeats through the night leaves only one toast', () => {
  const { manager, add } = renderSuite()
  const fail = (game: string) =>
    add(
      toast('Cannot deploy', {
        timeOut: UNTIL_CLOSED_MS,
        contentDetails: { game, errorCode: '0x8002', errorText: 'No answer' },
      }),
    )
  for (const game of ['Comet', 'Ferrow', 'Ferrow', 'Comet', 'Ferrow']) fail(game)
  expect([...manager.listNotifications].map(({ contentDetails }) => contentDetails?.game)).toEqual([
    'Comet',
    'Ferrow',
  ])
})

test('a toast disappears after its time, or immediately when its close icon is clicked', () => {
  const { manager, add } = renderSuite()
  add(toast('short', { timeOut: 1000, enableCloseIcon: false }))
  add(toast('long'))
  const buttons = document.querySelectorAll<HTMLElement>('button[title=Close]')
  expect(buttons).toHaveLength(1)
  advance(999)
  expect(manager.listNotifications.size).toBe(2)
  advance(1)
  expect(manager.listNotifications.size).toBe(1)
  act(() => buttons[0]?.click())
  expect(manager.listNotifications.size).toBe(0)
  advance(10_000)
  expect(shown()).toEqual([])
})

test('details are shown only for toasts that have some', () => {
  const { add } = renderSuite()
  add(
    toast('Cannot deploy', {
      contentDetails: { game: 'Ferrow', errorCode: '0x8002', errorText: 'No answer' },
    }),
  )
  expect(document.body.textContent).toContain('Game:FerrowError Code:0x8002No answer')
  add(toast('Copied'))
  expect(document.body.textContent?.match(/Game:/g)).toHaveLength(1)
})

test.each([
  [20, 4000],
  [21, 8000],
  [80, 8000],
  [81, 16_000],
  [120, 16_000],
  [121, 32_000],
  [Number.NaN, 5000],
])('a text of %s characters stays %s ms', (length, timeOut) => {
  expect(getDefaultTimeoutByTextLength(length)).toBe(timeOut)
})
