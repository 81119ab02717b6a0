import { afterEach, beforeEach, expect, test, vi } from 'vitest'

import { left, right } from '../../../shared/core/result.ts'
import { FetchErrorNetwork, FetchErrorWithResponse } from '../../../shared/request/failures.ts'
import { scriptBackend } from '../../page-shell/data/scripted-backend.ts'
import { makeOnce } from './make-once.ts'

beforeEach(() => void vi.useFakeTimers())
afterEach(() => void vi.useRealTimers())

const lost = left(FetchErrorNetwork.make({}))
const refused = left(FetchErrorWithResponse.make({ code: 409, url: '' }))

test.each<[string, (attempt: number) => typeof lost | typeof refused, appearsAfterMs: number]>([
  // The last attempt begins after 28 seconds.
  ['after the last lost answer', () => lost, 29_000],
  ['while the second request is refused because of it', (attempt) => (attempt === 1 ? lost : refused), 3000],
])('a record that appears %s is still found', async (_, answer, appearsAfterMs) => {
  const rows: { id: string }[] = []
  let attempts = 0
  const making = makeOnce({
    apiAsyncParam: scriptBackend({}).apiAsyncParam,
    findAlike: async () => right([...rows]),
    make: async () => answer(++attempts),
  })
  setTimeout(() => rows.push({ id: 'slow' }), appearsAfterMs)
  await vi.runAllTimersAsync()
  expect(await making).toEqual(right({ id: 'slow' }))
})

test.each<[string, known: string[], arrives: boolean, answers: object[], made: string[], expected: object]>([
  ['whose answer gets lost', ['old'], true, [lost], ['old', 'new 1'], right({ id: 'new 1' })],
  ['whose first request gets lost', ['old'], false, [lost, lost], ['old', 'new 3'], right({ id: 'new 3' })],
  ['that the backend refuses', ['old'], false, [refused], ['old'], refused],
])('a record %s is made once', async (_, known, arrives, answers, made, expected) => {
  const rows = known.map((id) => ({ id }))
  let attempts = 0
  const making = makeOnce({
    apiAsyncParam: scriptBackend({}).apiAsyncParam,
    findAlike: async () => right([...rows]),
    make: async () => {
      const answer = answers[attempts++]
      const row = { id: `new ${attempts}` }
      if (!answer || arrives) rows.push(row)
      return (answer ?? right(row)) as typeof refused
    },
  })
  await vi.runAllTimersAsync()
  expect(await making).toEqual(expected)
  expect(rows.map(({ id }) => id)).toEqual(made)
})
