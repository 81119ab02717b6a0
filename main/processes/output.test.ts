import { expect, test } from 'vitest'

import { keepEnd, LONGEST_LINE, makeLineReader } from './output.ts'

test('only the end of a long output is kept', () => {
  const kept = keepEnd(10)
  expect([kept.text(), kept.isCut()]).toEqual(['', false])
  for (const piece of ['one ', '', 'two ', 'three ', 'four']) kept.add(piece)
  expect(kept.text()).toBe('three four')
  expect(kept.isCut()).toBe(true)
  kept.add('0123456789abc')
  expect(kept.text()).toBe('3456789abc')
})

test.each([
  [
    ['a\nb\r\n', 'c'],
    ['a', 'b', 'c'],
  ],
  [
    ['Laun', 'ch 1', '2%\r', '\n\nnext\n'],
    ['Launch 12%', '', 'next'],
  ],
  [
    ['x'.repeat(LONGEST_LINE), 'y', 'z\n'],
    [`${'x'.repeat(LONGEST_LINE)}y`, 'z'],
  ],
])('%j are split into lines', (pieces, lines) => {
  const read: string[] = []
  const reader = makeLineReader((line) => read.push(line))
  pieces.forEach(reader.read)
  reader.end()
  expect(read).toEqual(lines)
})
