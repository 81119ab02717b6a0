import { expect, onTestFinished, test } from 'vitest'

import { left, right } from '../../../shared/core/result.ts'
import { manualClock } from '../../../test/clock.ts'
import { makeJobQueue } from './job-queue.ts'

function openQueue() {
  const clock = manualClock()
  const life = new AbortController()
  onTestFinished(() => life.abort())
  const errors: unknown[] = []
  const begun: string[] = []
  const enqueue = makeJobQueue({ clock, signal: life.signal, report: (error) => void errors.push(error) })
  const add = (name: string, end: Promise<unknown> = Promise.resolve()) =>
    enqueue(async () => {
      begun.push(name)
      await end
      return right(name)
    })
  return { clock, life, errors, begun, add }
}

test('the first job starts at once, and the next one a second after its end', async () => {
  const { clock, begun, add } = openQueue()
  const first = Promise.withResolvers<void>()
  const ends = [add('first', first.promise), add('second')]
  expect(begun).toEqual(['first'])
  await clock.advance(60_000)
  expect(begun).toEqual(['first'])
  first.resolve()
  await clock.advance(999)
  expect(begun).toEqual(['first'])
  await clock.advance(1)
  expect(await Promise.all(ends)).toEqual([right('first'), right('second')])
  await clock.advance(1000)
  void add('third')
  expect(begun).toEqual(['first', 'second', 'third'])
})

test('the caller gets a failure if the job throws or never gets its turn', async () => {
  const { clock, life, errors, begun, add } = openQueue()
  const failing = add('failing', Promise.reject(new Error('the bridge has gone')))
  const waiting = add('waiting')
  expect(await failing).toEqual(left(null))
  expect(errors).toHaveLength(1)
  life.abort()
  await clock.advance(1000)
  expect(await waiting).toEqual(left(null))
  expect(await add('too late')).toEqual(left(null))
  expect(begun).toEqual(['failing'])
})
