import { expect, test } from 'vitest'

import { inTurn } from './in-turn.ts'

test('tasks run one after the other, and a failed task does not stop the next ones', async () => {
  const run = inTurn()
  const first = Promise.withResolvers<string>()
  const begun: string[] = []
  const results = [
    run(() => first.promise),
    run(() => {
      begun.push('second')
      throw new Error('devkit gone')
    }),
    run(() => 'third'),
  ]
  await Promise.resolve()
  expect(begun).toEqual([])
  first.resolve('first')
  const settled = await Promise.allSettled(results)
  expect(settled.map(({ status }) => status)).toEqual(['fulfilled', 'rejected', 'fulfilled'])
  expect(await run(() => 'later')).toBe('later')
})
