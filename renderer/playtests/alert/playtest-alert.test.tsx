import { afterEach, beforeEach, expect, test, vi } from 'vitest'

import type { ChannelPlaytestState } from '../../../shared/api/channels/records.ts'
import { act, render } from '../../widgets/testing.tsx'
import { PlaytestAlert } from './playtest-alert.tsx'

beforeEach(() => void vi.useFakeTimers({ now: new Date('2027-01-11T12:00:00Z') }))
afterEach(() => void vi.useRealTimers())

const nothing = () => {}
const HOUR_MS = 3_600_000
const inHours = (hours: number | null) =>
  hours === null ? null : new Date(Date.now() + hours * HOUR_MS).toISOString()

type Hours = number | null

interface Given {
  state: ChannelPlaytestState
  /** When the playtest becomes upcoming, starts and ends, in hours from now. */
  times?: [upcoming: Hours, start: Hours, end: Hours]
  hasSchedule?: boolean
  isArchived?: boolean
  isUserAllowed?: boolean
  isAdminOrCreator?: boolean
}

async function show(
  { state, times = [null, null, null], ...given }: Given,
  onCountdownFinish: () => unknown = nothing,
) {
  const [upcoming_time, start_time, end_time] = times.map(inHours) as [string, string, string]
  const { container } = render(
    <PlaytestAlert
      playtest={{ id: 'friday', state, upcoming_time, start_time, end_time }}
      hasSchedule
      isArchived={false}
      isUserAllowed
      isAdminOrCreator
      onClick={nothing}
      onCountdownFinish={onCountdownFinish}
      {...given}
    />,
  )
  const pass = (ms: number) => act(() => vi.advanceTimersByTimeAsync(ms))
  await pass(1000)
  return { text: () => container.textContent, pass }
}

const STEPS = /Open.*Upcoming.*In progress.*Completed/

test.each<[string, Given, RegExp]>([
  ['quick, upcoming', { state: 'upcoming' }, /^UpcomingStart Playtest$/],
  ['quick, running', { state: 'in_progress', times: [null, -1, null] }, /^In progressStop Playtest$/],
  [
    'quick, completed',
    { state: 'completed', times: [null, -2, -1], hasSchedule: false },
    /^CompletedArchive$/,
  ],
  ['quick, and belongs to a colleague', { state: 'upcoming', isAdminOrCreator: false }, /^Upcoming$/],
  ['quick, and belongs to a tester', { state: 'upcoming', isUserAllowed: false }, /^Upcoming$/],
  [
    'completed, and belongs to a colleague',
    { state: 'completed', isAdminOrCreator: false },
    /^CompletedArchive$/,
  ],
  ['archived', { state: 'completed', isArchived: true }, /^Completed$/],
  ['late', { state: 'upcoming', times: [-2, -1, 1] }, /^UpcomingStart Playtest$/],
  ['open', { state: 'open', times: [26.01, 27, 28] }, /Countdown to Upcoming01Days:02Hours:00Minutes/],
  ['about to start', { state: 'upcoming', times: [-1, 5, 8] }, /will start in04Hours:59Minutes:59Seconds/],
  ['in progress on schedule', { state: 'in_progress', times: [-2, -1, 1] }, /will end in00Hours:59/],
  ['completed on schedule', { state: 'completed', times: [-3, -2, -1] }, /Playtest has completedArchive/],
])('what members see of a playtest that is %s', async (_, given, expected) => {
  const { text } = await show(given)
  expect(text()).toMatch(expected)
  expect(STEPS.test(text())).toBe(!expected.source.startsWith('^'))
})

test.each<[string, Given]>([
  ['a scheduled playtest', { state: 'open', times: [0.001, 1, 2] }],
  ['a playtest that starts late', { state: 'upcoming', times: [-1, 0.001, 2] }],
])('the page is asked for the next state of %s until it comes', async (_, given) => {
  const onFinish = vi.fn()
  const { pass } = await show(given, onFinish)
  expect(onFinish).not.toHaveBeenCalled()
  await pass(3000)
  expect(onFinish).toHaveBeenCalledTimes(1)
  await pass(2000)
  expect(onFinish).toHaveBeenCalledTimes(3)

  // While an earlier call is still running, there is no other.
  const slow = Promise.withResolvers<void>()
  onFinish.mockReturnValueOnce(slow.promise)
  await pass(5000)
  expect(onFinish).toHaveBeenCalledTimes(4)
  slow.resolve()
  await pass(1000)
  expect(onFinish).toHaveBeenCalledTimes(5)

  // An hour later the calls are a minute apart.
  await pass(HOUR_MS)
  onFinish.mockClear()
  await pass(10 * 60_000)
  expect(onFinish).toHaveBeenCalledTimes(10)
})
