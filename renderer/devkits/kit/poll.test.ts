import { expect, test } from 'vitest'

import { right } from '../../../shared/core/result.ts'
import { manualClock } from '../../../test/clock.ts'
import { makePoll } from './poll.ts'
import type { PollAnswer } from './poll.ts'

/** Starts a poll. The test answers its questions, in order. */
function startPoll(follow?: (tell: () => void) => () => void) {
  const clock = manualClock()
  const open: { answer(answer: PollAnswer<string[]>): void; fail(): void }[] = []
  let asked = 0
  const poll = makePoll<string[]>({
    everyMs: follow ? undefined : 6000,
    follow,
    clock,
    read() {
      asked++
      const { promise, resolve, reject } = Promise.withResolvers<PollAnswer<string[]>>()
      open.push({ answer: resolve, fail: () => reject(new Error('gone')) })
      return promise
    },
  })
  const give = async (...names: string[]) => {
    open.shift()!.answer(right(names))
    await clock.advance(0)
  }
  const fail = async () => {
    open.shift()!.fail()
    await clock.advance(0)
  }
  return { poll, clock, give, fail, asked: () => asked }
}

test('a poll asks only while it has listeners, and once for all of them', async () => {
  const { poll, clock, give, asked } = startPoll()
  await clock.advance(60_000)
  expect(asked()).toBe(0)
  const leave = [poll.watch(() => {}), poll.watch(() => {})]
  await clock.advance(60_000)
  expect(asked()).toBe(1)
  await give('left')
  await clock.advance(5999)
  expect(asked()).toBe(1)
  await clock.advance(1)
  expect(asked()).toBe(2)
  await give('left')
  leave.forEach((stop) => stop())
  await clock.advance(60_000)
  expect(asked()).toBe(2)
  expect(poll.getState()).toEqual({ data: ['left'] })
  poll.watch(() => {})
  expect(asked()).toBe(3)
})

test('a listener that asks only once gets the answers of a poll, but does not keep it running', async () => {
  const { poll, clock, give, asked } = startPoll()
  poll.watch(() => {}, { once: true })
  await give('left')
  await clock.advance(60_000)
  expect(asked()).toBe(1)
  const leave = poll.watch(() => {})
  await give('left')
  await clock.advance(6000)
  await give('left', 'right')
  leave()
  await clock.advance(60_000)
  expect(asked()).toBe(3)
  expect(poll.getState()).toEqual({ data: ['left', 'right'] })
  poll.watch(() => {}, { once: true })
  expect(asked()).toBe(4)
})

test('only one question runs at a time, and all later callers share the next one', async () => {
  const { poll, give, asked } = startPoll()
  const first = poll.refresh()
  const later = [poll.refresh(), poll.refresh(), poll.refresh()]
  expect(asked()).toBe(1)
  await give('before the change')
  expect(await first).toEqual({ data: ['before the change'] })
  expect(asked()).toBe(2)
  await give('after it')
  expect(await Promise.all(later)).toEqual(later.map(() => ({ data: ['after it'] })))
  expect(asked()).toBe(2)
})

test('a failure keeps the last data, and disappears with the next answer', async () => {
  const { poll, clock, give, fail } = startPoll()
  let told = 0
  poll.watch(() => told++)
  await fail()
  expect(poll.getState()).toMatchObject({ failure: { load: { data: 'Error: gone' } } })
  await clock.advance(6000)
  await give('left')
  await clock.advance(6000)
  await fail()
  expect(poll.getState()).toMatchObject({ data: ['left'], failure: { kind: 'error' } })
  await clock.advance(6000)
  await give('left')
  expect(poll.getState()).toEqual({ data: ['left'] })
  expect(told).toBe(4)
  // An equal answer does not notify the listeners.
  await clock.advance(6000)
  await give('left')
  expect(told).toBe(4)
})

test('a reported change is read at once, and nothing is followed without listeners', async () => {
  const told = new Set<() => void>()
  const tell = () => told.forEach((listener) => listener())
  const { poll, clock, give, asked } = startPoll((listener) => {
    told.add(listener)
    return () => told.delete(listener)
  })
  const leave = poll.watch(() => {})
  await give('one')
  await clock.advance(60_000)
  expect(asked()).toBe(1)
  tell()
  expect(asked()).toBe(2)
  leave()
  expect(told.size).toBe(0)
  // The running question may miss what has changed since it was sent.
  poll.watch(() => {})
  await give('one')
  await give('two')
  expect(poll.getState()).toEqual({ data: ['two'] })
})
