/*
 * Checks both ways of slowing a download: the throttle group, which makes streams wait before they
 * take bytes, and the regulator, which reports afterwards how far they were ahead. Time comes from
 * a manual clock, so waits and lags are exact numbers.
 */
import { expect, test } from 'vitest'

import { manualClock } from '../../../test/clock.ts'
import { makeSpeedLimitState, makeThrottleGroup, speedLimitConfigInit } from './speed-limit.ts'
import { getSpeedFromRecord, StreamSpeedRegulator } from './speed-regulator.ts'

test('streams that were faster than the limit are told to pause for the time they have gained', async () => {
  const clock = manualClock()
  const regulator = new StreamSpeedRegulator(clock)
  const lags: number[] = []
  regulator.subscribe('lag', (lagMs) => lags.push(lagMs))
  const cycle = async (limit: number, bytes: number, options?: { isLimited: boolean }) => {
    regulator.setSpeedLimit(limit)
    regulator.registerBytesStream(bytes, options)
    await clock.advance(250)
    const running = regulator.scheduleLagCalculation()
    await clock.advance(250)
    await running
  }
  // At this limit 1024 bytes are allowed per millisecond, so 512,000 bytes should take 500 ms.
  // They took 250 ms, which leaves a lag of 250.
  await cycle(1000, 500 * 1024)
  expect(lags).toEqual([250])
  // The new record was opened before the 250 ms pause of the last cycle. Moving its start makes
  // the next one last 250 ms again.
  regulator.currentRecord.start = clock.now()
  await cycle(1000, 100)
  await cycle(0, 1e9)
  await cycle(1000, 1e9, { isLimited: false })
  expect(lags).toEqual([250])
})

test('the speed is an average in which newer samples count more', () => {
  const regulator = new StreamSpeedRegulator(manualClock())
  expect(regulator.getSpeed()).toBe(0)
  // Needs a new regulator, because the first one keeps its calculated 0 until a cycle has ended.
  const next = new StreamSpeedRegulator(manualClock())
  next.pastSpeed = [1000, 0]
  expect(next.getSpeed()).toBeCloseTo((1000 / (1 + 0.5 ** 0.1)) * 1000)
  expect(getSpeedFromRecord({ bytes: 7, start: 5, end: 5 })).toBe(7)
})

test('all streams of a group share its rate', async () => {
  const clock = manualClock()
  const group = makeThrottleGroup(1000, clock)
  const passed: string[] = []
  // Each take moves the shared time by 500 ms, so the three waits end at 500, 1000 and 1500 ms.
  for (const name of ['a', 'b', 'c']) void group.take(500)?.then(() => passed.push(name))
  await clock.advance(999)
  expect(passed).toEqual(['a'])
  await clock.advance(501)
  expect(passed).toEqual(['a', 'b', 'c'])
  expect(group.take(1)).toBeUndefined()
})

test('a limited download continues when the clock of the machine is set back', async () => {
  const clock = manualClock()
  let isSetBack = false
  const machine = { ...clock, now: () => clock.now() - (isSetBack ? 3_600_000 : 0) }
  const group = makeThrottleGroup(1000, machine)
  const regulator = new StreamSpeedRegulator(machine)
  regulator.setSpeedLimit(1)
  const lags: number[] = []
  regulator.subscribe('lag', (lagMs) => lags.push(lagMs))
  void group.take(500)
  regulator.registerBytesStream(1024)
  // The stopwatch counts the jump as 0 ms, so the second take waits 1000 ms and not an hour more.
  // The regulator assumes a cycle of 250 ms: 1024 bytes should take 1000 ms, hence the lag of 750.
  isSetBack = true
  let hasPassed = false
  void group.take(500)?.then(() => (hasPassed = true))
  void regulator.scheduleLagCalculation()
  await clock.advance(1000)
  expect([hasPassed, lags]).toEqual([true, [750]])
  expect(regulator.getSpeed()).toBeCloseTo(4096)
})

test('the limit is restored, never negative, and saved with every change', async () => {
  const state = makeSpeedLimitState(manualClock())
  const saved: number[] = []
  const save = ({ speedLimit }: { speedLimit: number }) => Promise.resolve(saved.push(speedLimit))
  await speedLimitConfigInit(state, { load: () => Promise.resolve({ value: { speedLimit: 40 } }), save })
  expect([state.state.speedLimit, state.state.throttleGroup?.bytesPerSecond]).toEqual([40, 40_000])
  state.setSpeedLimit(-5)
  expect(state.state).toEqual({ speedLimit: 0, throttleGroup: null })
  // The restored 40 is missing here, because saving starts after the limit has been loaded and
  // set.
  expect(saved).toEqual([0])
})
