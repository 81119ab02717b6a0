import { expect, test } from 'vitest'

import {
  BlockIdGenerator,
  coversFile,
  joinNeighbours,
  makeBlockDiffV2,
  makeBlockSpanSetV2ForEmptyFile,
  splitFoundBlockSpan,
  splitRemoteBlockSpan,
} from './block-spans.ts'

const span = (startBlock: number, endBlock: number, blockSize = 10) => ({ startBlock, endBlock, blockSize })
const found = (startBlock: number, endBlock: number, matchOffset: number) => ({
  ...span(startBlock, endBlock),
  matchOffset,
})

test.each([
  [10, [span(0, 2, 4)]],
  [8, [span(0, 1, 4)]],
  [1, [span(0, 0, 4)]],
])('a missing file of %i bytes is one span of whole blocks', (filesize, expected) => {
  const spans = makeBlockSpanSetV2ForEmptyFile({ filesize, zsyncFile: { blockSize: 4 } })
  expect(spans).toEqual({ missingBlockSpans: expected, foundBlockSpans: [] })
})

test('spans above the size limit are split', () => {
  const file = { filesize: 5 * 2 ** 30 + 1, zsyncFile: { blockSize: 2 ** 16 } }
  expect(makeBlockSpanSetV2ForEmptyFile(file).missingBlockSpans).toEqual([
    span(0, 2 ** 15 - 1, 2 ** 16),
    span(2 ** 15, 2 ** 16 - 1, 2 ** 16),
    span(2 ** 16, 5 * 2 ** 14, 2 ** 16),
  ])
  expect(splitRemoteBlockSpan(span(0, 1), 5)).toEqual([span(0, 0), span(1, 1)])
  const pieces = splitFoundBlockSpan(found(7, 13, 100), 30)
  expect(pieces).toEqual([found(7, 9, 100), found(10, 12, 130), found(13, 13, 160)])
})

test('adjacent blocks become one request', () => {
  expect(joinNeighbours([span(4, 4), span(0, 1), span(2, 3), span(6, 6)])).toEqual([span(0, 4), span(6, 6)])
  const apart = [found(0, 1, 0), found(2, 2, 50)]
  expect(joinNeighbours(apart)).toEqual(apart)
  expect(joinNeighbours([found(0, 1, 5), found(2, 2, 25)])).toEqual([found(0, 2, 5)])
})

test('blocks are sorted by position, found ones first, and get unique ids', () => {
  const ids = new BlockIdGenerator()
  const set = {
    missingBlockSpans: [span(0, 1), span(5, 5)],
    foundBlockSpans: [found(5, 6, 0), found(2, 4, 0)],
  }
  const order = makeBlockDiffV2(set, ids).map((block) => [block.uuid, block.startBlock, block.remoteSource])
  expect(order).toEqual([
    ['2', 0, true],
    ['1', 2, false],
    ['0', 5, false],
    ['3', 5, true],
  ])
  const next = Array.from({ length: 34 }, () => ids.next())
  expect([next[5], next[6], next.at(-3), next.at(-2), next.at(-1)]).toEqual(['9', 'a', 'z', '10', '11'])
})

test.each([
  ['all of it', [span(0, 1)], [found(2, 4, 0)], true],
  ['it with a gap', [span(0, 1)], [found(3, 4, 0)], false],
  ['all but its end', [span(0, 1)], [found(2, 3, 0)], false],
  ['blocks without a size', [span(0, 9, 0)], [], false],
  ['more than it has', [span(0, 5)], [], false],
  ['infinitely many blocks', [span(0, Infinity)], [], false],
  ['parts of blocks', [span(0, 1.5), span(2, 4)], [], false],
  ['bytes before the old file', [span(0, 1)], [found(2, 4, -10)], false],
])(
  "whether a file's spans are accepted if they cover %s",
  (_, missingBlockSpans, foundBlockSpans, expected) => {
    expect(coversFile({ missingBlockSpans, foundBlockSpans }, 45)).toBe(expected)
  },
)
