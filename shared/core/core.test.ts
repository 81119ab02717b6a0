/*
 * Checks the shared core helpers by their visible results: codec reports, retry times, locks,
 * caches, events and parsing. Tests that measure time pass in a manual clock and move it with
 * `advance`, so long delays need no real waiting. Where a lock or a job must stay busy, the test
 * holds a promise open with `Promise.withResolvers` and settles it at a chosen moment. The tests
 * share only `reportOf` and the `Build` codec, which keep no state between them.
 */
import { expect, test, vi } from 'vitest'

import { manualClock } from '../../test/clock.ts'
import { makeMapCache } from './cache.ts'
import { createCrashableProviderProxy } from './clean-up.ts'
import {
  decode,
  describeMismatches,
  describeMismatchPaths,
  dictionary,
  list,
  nullable,
  number,
  oneOf,
  optional,
  optionalOrNull,
  record,
  text,
  union,
} from './codec.ts'
import type { Codec } from './codec.ts'
import { splitStringWhitespaceWithIgnoreInsideDoubleQuote as splitCommandLine } from './command-line.ts'
import { BaseAppEvent } from './events.ts'
import { forkJob, MapResourceLock, withSingleExecutionLock } from './locks.ts'
import { isLeft, left, right } from './result.ts'
import { Retry, withRetry } from './retry.ts'
import { makeInterruptibleBlock } from './tasks.ts'
import { DotSeparatedVersion } from './version.ts'

/**
 * Turns both outcomes of `decode` into one string, so that a table row can expect either
 * "accepted" or the exact report.
 */
const reportOf = (codec: Codec<unknown>, value: unknown) => {
  const decoded = decode(codec, value)
  return isLeft(decoded) ? describeMismatches(decoded.left) : 'accepted'
}

test('a codec returns the same object, including unknown fields', () => {
  const value = { extra: 1, name: 'Comet' }
  expect(decode(record({ name: text }), value)).toEqual(right(value))
  // `toEqual` would also pass for a copy. `toBe` proves that it is the same object.
  expect((decode(record({ name: text }), value) as { right: unknown }).right).toBe(value)
})

/**
 * The explicit name keeps the expected paths short. Without it, the root step would spell out the
 * fields and their types.
 */
const Build = record({ id: text, size: optional(number), tags: list(text) }, 'Build')

// The root has an empty key, so a path starts with ": Build". Further steps add the field name or
// the list index: the 2 in `tags: ['x', 2]` is reported at "tags: Array<string>/1: string". For a
// union, the step's key is the position of the member that was tried.
test.each<[string, Codec<unknown>, unknown, string]>([
  ['a missing optional field', Build, { id: 'a', tags: [] }, 'accepted'],
  [
    'null in an optional field',
    Build,
    { id: 'a', tags: [], size: null },
    'Invalid value null supplied to : Build/size: (number | undefined)',
  ],
  [
    'a missing nullable field',
    record({ a: nullable(text) }, 'R'),
    {},
    'Invalid value undefined supplied to : R/a: (string | null)',
  ],
  [
    'optionalOrNull with null and with a missing field',
    record({ a: optionalOrNull(text), b: optionalOrNull(text) }),
    { a: null },
    'accepted',
  ],
  ['a number is not converted to a string', text, 5, 'Invalid value 5 supplied to : string'],
  ['a value that JSON cannot represent', text, Number.NaN, 'Invalid value NaN supplied to : string'],
  [
    'several mismatches are all reported',
    Build,
    { id: 1, tags: ['x', 2] },
    'Invalid value 1 supplied to : Build/id: string\nInvalid value 2 supplied to : Build/tags: Array<string>/1: string',
  ],
  [
    'a list instead of a record',
    dictionary(text),
    ['a'],
    'Invalid value ["a"] supplied to : { [key]: string }',
  ],
  [
    'a union reports the mismatch with each member',
    union(text, number),
    null,
    'Invalid value null supplied to : (string | number)/0: string\nInvalid value null supplied to : (string | number)/1: number',
  ],
  [
    'a name that is not in the list',
    oneOf('full', 'mini'),
    'tiny',
    'Invalid value "tiny" supplied to : "full" | "mini"',
  ],
])('codec: %s', (_name, codec, value, report) => expect(reportOf(codec, value)).toBe(report))

// The token is a string where a number is expected, which forces a mismatch whose value is the
// secret. If `decode` accepted it, the left side of `&&` would be false and the comparison would
// fail.
test('a report without values names the place but not the secret', () => {
  const decoded = decode(record({ token: number }, 'Session'), { token: 'secret' })
  expect(isLeft(decoded) && describeMismatchPaths(decoded.left)).toBe(
    'Invalid value supplied to : Session/token: number',
  )
})

test('withRetry waits 0 ms, then at least 8 s, then doubles from attempt 7 on', async () => {
  const clock = manualClock()
  // Times are recorded relative to the start, so the test doesn't depend on where the manual clock
  // begins.
  const start = clock.now()
  const calls: [number, number][] = []
  const done = withRetry(
    (attempt) => {
      calls.push([attempt, clock.now() - start])
      if (attempt < 7) throw Retry
      return 'value'
    },
    { clock },
  )
  // Attempts 0 and 1 need no time, attempts 2 to 6 take 8 s each, and attempt 7 waits 16 s. That
  // makes 40 s + 16 s = 56 s, just enough for the last attempt.
  await clock.advance(8000 * 5 + 16_000)
  expect(await done).toBe('value')
  expect(calls.map(([, at]) => at)).toEqual([0, 0, 8000, 16_000, 24_000, 32_000, 40_000, 56_000])
})

test('after a reset, withRetry continues with attempt 1 and keeps the storage', async () => {
  const attempts: unknown[] = []
  // No clock is passed in. The reset keeps the next attempt at 1, which follows without a delay;
  // attempt 2 would come only after 8 s.
  await withRetry<null, string>((attempt, context) => {
    attempts.push([attempt, context.storage])
    if (attempts.length === 3) return null
    context.storage = `after ${attempt}`
    context.resetRetryAttempt()
    throw Retry
  })
  expect(attempts).toEqual([
    [0, undefined],
    [1, 'after 0'],
    [1, 'after 1'],
  ])
})

test('a locked key rejects more work and is unlocked before the caller gets the result, even an error', async () => {
  const lock = new MapResourceLock<string>()
  const unlocked = vi.fn()
  lock.events.subscribe('unlocked', unlocked)
  const work = Promise.withResolvers<string>()
  const run = lock.run('a', 'first', () => work.promise)
  // A refused call returns null at once, not a promise, which is also why `run` needs the `!`
  // below.
  expect(lock.run('a', 'second', async () => 'never')).toBeNull()
  work.reject(new Error('broken'))
  // The check sits inside the `catch` callback, because the key must already be free at the moment
  // the caller learns of the error.
  await run!.catch(() => expect(lock.isLocked('a')).toBe(false))
  expect(unlocked).toHaveBeenCalledExactlyOnceWith({ id: 'a', resource: 'first' })
})

test('locking a locked key again keeps its position', () => {
  const lock = new MapResourceLock<number>()
  lock.lockManually('a', 1)
  lock.lockManually('b', 2)
  lock.lockManually('a', 3)
  // The resource of "a" is replaced, but "a" still comes before "b", just as when `Map.set`
  // overwrites an existing key.
  expect([...lock.mapLock]).toEqual([
    ['a', 3],
    ['b', 2],
  ])
})

test('a burst of calls runs only the first and the last one', async () => {
  const seen: number[] = []
  const run = withSingleExecutionLock(async (value: number) => void seen.push(value))
  // The five calls start in the same tick. Call 1 runs at once, and 5 replaces the waiting 2, 3
  // and 4. `Promise.all` also requires that the skipped calls don't leave a promise pending.
  await Promise.all([1, 2, 3, 4, 5].map((value) => run(value)))
  expect(seen).toEqual([1, 5])
})

test('a full job pool returns null and does not queue', async () => {
  const jobs: PromiseWithResolvers<null>[] = []
  const pool = forkJob(() => {
    const job = Promise.withResolvers<null>()
    jobs.push(job)
    return job.promise
  }).setMaxJob(2)
  const first = pool.run()
  void pool.run()
  expect(pool.run()).toBeNull()
  // Ending one of the two jobs frees its place. Awaiting `first` shows that the place is free by
  // the time the caller has the result.
  jobs[0]!.resolve(null)
  await first
  expect(pool.run()).not.toBeNull()
})

test('the map cache loads a key only once at a time and does not store null', async () => {
  const clock = manualClock()
  const cache = makeMapCache<string | null>({ expiry: 1000, clock })
  const loader = vi.fn(async () => null as string | null)
  // The second `get` comes while the first load is still running, so both share one loader call.
  // Its null result isn't stored, which is why the next `get` loads again and finds "found".
  await Promise.all([cache.get('a', loader), cache.get('a', loader)])
  expect(loader).toHaveBeenCalledTimes(1)
  await cache.get('a', async () => 'found')
  await clock.advance(5000)
  // The entry expired after 1000 ms and 5000 have passed, yet it is still returned. Had the loader
  // run, the result would be null. Only `clean` removes the entry.
  expect(await cache.get('a', loader)).toBe('found')
  cache.clean()
  expect(cache.getImmediate('a')).toBeNull()
})

test('a listener that is removed during an emit is still called by that emit', () => {
  const events = new BaseAppEvent<{ change: number }>()
  const second = vi.fn()
  // The first listener removes the second while the value 1 is being emitted. The second still
  // receives 1, but not 2. The repeated removal during the second emit must not throw.
  events.subscribe('change', () => events.unsubscribe('change', second))
  events.subscribe('change', second)
  events.emit('change', 1)
  events.emit('change', 2)
  expect(second).toHaveBeenCalledExactlyOnceWith(1)
})

test('a missing service can be passed around, and throws an error with its name on first use', () => {
  const vars = createCrashableProviderProxy<{ platform: string }>('AppVars')
  // `includes` compares by identity and reads no property of the proxy, so nothing throws until
  // `platform` is read.
  expect([vars].includes(vars)).toBe(true)
  expect(() => vars.platform).toThrow(
    'CrashableProviderProxyError: Default AppVars is unusable, please provide a AppVars',
  )
})

test('`attemptExit` ends a running wait, but has no effect on a later one', async () => {
  const clock = manualClock()
  const block = makeInterruptibleBlock(clock)
  const ended = vi.fn()
  // No wait is running yet, so this call must not be remembered. Otherwise the wait below would
  // end before 9999 ms.
  block.attemptExit()
  void block.waitBlock(10_000).then(ended)
  await clock.advance(9999)
  expect(ended).not.toHaveBeenCalled()
  block.attemptExit()
  // Doesn't move the time on to 10,000 ms, but lets the pending promise callbacks run before the
  // check.
  await clock.advance(0)
  expect(ended).toHaveBeenCalled()
})

// Parts are compared as numbers: 10 is higher than 9, although "1.10.0" sorts before "1.9.9" as
// text. Versions with a different number of parts give an error instead of being padded with
// zeros. Parts that aren't numbers, such as "x" and "y", count as equal.
test.each([
  ['1.10.0', '1.9.9', right({ higher: true, lower: false, equal: false })],
  ['1.2', '1.2.0', left({ error: true })],
  ['1.x', '1.y', right({ higher: false, lower: false, equal: true })],
])('comparing version %s with %s', (a, b, order) => expect(DotSeparatedVersion.compare(a, b)).toEqual(order))

// A quote without a partner fits neither branch of the token pattern, so it is dropped and ends
// the token: `a"b c` becomes a, b and c. Blank text gives an empty list as the error, and empty
// text gives null.
test.each([
  ['-a "b c" d', right(['-a', '"b c"', 'd'])],
  ['x"y z"', right(['x"y z"'])],
  ['a"b c', right(['a', 'b', 'c'])],
  ['   ', left([])],
  ['', left(null)],
])('splitting the command line %j', (line, tokens) => expect(splitCommandLine(line)).toEqual(tokens))
