import { expect, test } from 'vitest'

import {
  collectOutput,
  hideSecrets,
  makeRecordReader,
  makeRemainingJobsReader,
  makeSecretHider,
} from './output.ts'

test.each<{ what: string; pieces: string[]; records: unknown[] }>([
  { what: 'a piece without a line end', pieces: ['{"a":1}', '{"a":2}'], records: [{ a: 1 }, { a: 2 }] },
  { what: 'two records in one piece', pieces: ['{"a":1}\r\n{"a":2}\r\n'], records: [{ a: 1 }, { a: 2 }] },
  { what: 'a record in three pieces', pieces: ['{"a"', ':"x', 'y"}\n'], records: [{ a: 'xy' }] },
  { what: 'a record spread over lines', pieces: ['{\n  "a": 1\n}\n'], records: [{ a: 1 }] },
  {
    what: 'the end of one record and the start of the next',
    pieces: ['{"a":1}\n{"a"', ':2}\n{"a":3}'],
    records: [{ a: 1 }, { a: 2 }, { a: 3 }],
  },
  { what: 'other text', pieces: ['Loading', '…\n[1]\n{oops}\n', '{"a":1}\n'], records: [{ a: 1 }] },
  { what: 'the line after an incomplete one', pieces: ['{"a":', '{"a":1}\n'], records: [{ a: 1 }] },
])('records are found in $what', ({ pieces, records }) => {
  const found: unknown[] = []
  const reader = makeRecordReader((record) => found.push(record))
  pieces.forEach(reader.read)
  expect(found).toEqual(records)
})

test('in a flood of progress only the first and the last record are read, unless it contains something important', () => {
  const flood = (status: string) =>
    Array.from({ length: 1000 }, (_, at) => JSON.stringify({ at, ...(at === 500 && { status }) })).join('\n')
  const countIn = (text: string) => {
    const found: unknown[] = []
    makeRecordReader((record) => found.push(record), { skimsExceptFor: /finish/ }).read(`${text}\n`)
    return found
  }
  expect(countIn(flood('staging'))).toEqual([{ at: 0 }, { at: 999 }])
  expect(countIn(flood('finish'))).toHaveLength(1000)
})

test.each([
  [['Remaining DB job: 0\r\n', 'Remaining DB job:7\r\n{"a":1}\r\nRemaining DB job: 5\r\n']],
  [['Remaining DB job: 0', 'Remaining DB job: 7', 'Remaining DB job: 5']],
  [['Remaining DB j', 'ob: 0 left\nRemaining DB job: 7\nRemaining DB job: ', '5']],
])('database jobs are counted in %j', (pieces) => {
  const counts: number[] = []
  const reader = makeRemainingJobsReader((count) => counts.push(count))
  pieces.forEach(reader.read)
  reader.end()
  expect(counts).toEqual([0, 7, 5])
})

test('a number that arrives in two pieces is read as one', () => {
  const counts: number[] = []
  const reader = makeRemainingJobsReader((count) => counts.push(count))
  for (const piece of ['Remaining DB job: 12', '34\n']) reader.read(piece)
  expect(counts).toEqual([1234])
})

test('collected output is limited, and a full disk is noticed even if its message arrives in two pieces', () => {
  const output = collectOutput()
  output.add('There is not enough ')
  expect(output.hasFilledDisk()).toBe(false)
  output.add('space on the disk')
  for (let piece = 0; piece < 1000; piece++) output.add('x'.repeat(1000))
  expect(output.hasFilledDisk()).toBe(true)
  expect(output.text().length).toBeLessThan(100_000)
})

test('secrets are hidden, and missing ones are ignored', () => {
  expect(hideSecrets('key abc, token t0k, abc', ['abc', '', null, 't0k'])).toBe(
    'key [Redacted], token [Redacted], [Redacted]',
  )
})

test.each([
  { pieces: ['my t0', 'ken is', ' t', '0ken'], told: 'my [Redacted] is [Redacted]' },
  { pieces: ['t0', 't0ken', 't0ke'], told: 't0[Redacted]t0ke' },
  { pieces: ['key=a', 'bc', ' t0k', ' ab'], told: 'key=[Redacted] t0k ab' },
])('secrets are hidden wherever the text is split: $pieces', ({ pieces, told }) => {
  const hider = makeSecretHider(['t0ken', null, 'abc'])
  const shown = pieces.map(hider.read)
  expect([...shown, hider.end()].join('')).toBe(told)
  expect(shown[0]).toBe(told.slice(0, shown[0]!.length))
})
