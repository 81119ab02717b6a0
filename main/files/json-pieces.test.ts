import { expect, test } from 'vitest'

import { jsonPieces } from './json-pieces.ts'

const many = Array.from({ length: 2500 }, (_, at) => ({ at, name: `ä"${at}` }))
const byPlace = Object.fromEntries(many.entries())

test.each<[string, unknown]>([
  ['a text', 'a"b'],
  ['nothing', null],
  ['a small record', { a: 1, b: undefined, c: [undefined, null, { d: [] }], e: {} }],
  ['a large list', { before: 1, many, after: [] }],
  ['a large record', { files: Object.fromEntries(many.map((entry) => [entry.name, entry])), status: 'x' }],
  ['a large record first and last', [byPlace, byPlace]],
])('%s: the pieces together are the same JSON as in one piece', (_, value) => {
  expect([...jsonPieces(value)].join('')).toBe(JSON.stringify(value))
})

test('a large record is split into small pieces', () => {
  const pieces = [...jsonPieces({ files: byPlace })]
  expect(Math.max(...pieces.map((piece) => piece.length))).toBeLessThan(50_000)
})
