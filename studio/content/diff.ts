/** The block differences between two versions of a file, in the build service's format. */
import type { BlockSums } from './digests.ts'

interface Span {
  StartBlock: number
  EndBlock: number
  BlockSize: number
}

/**
 * Finds the blocks of the new file that the old file also contains, on any block boundary. Joins adjacent blocks into
 * spans.
 */
export function diffOf(old: BlockSums, next: BlockSums) {
  const { blockSize } = next
  const blockOf = new Map(old.strong.map((sum, block) => [sum, block]))
  const missingBlockSpans: (Span & { Hasher: null; ExpectedSums: null })[] = []
  const foundBlockSpans: (Span & { MatchOffset: number })[] = []
  for (const [block, sum] of next.strong.entries()) {
    const match = old.strong[block] === sum ? block : blockOf.get(sum)
    const span = { StartBlock: block, EndBlock: block, BlockSize: blockSize }
    if (match === undefined) {
      const last = missingBlockSpans.at(-1)
      if (last?.EndBlock === block - 1) last.EndBlock = block
      else missingBlockSpans.push({ ...span, Hasher: null, ExpectedSums: null })
      continue
    }
    const last = foundBlockSpans.at(-1)
    const continues =
      last?.EndBlock === block - 1 &&
      last.MatchOffset + (block - last.StartBlock) * blockSize === match * blockSize
    if (continues) last.EndBlock = block
    else foundBlockSpans.push({ ...span, MatchOffset: match * blockSize })
  }
  return {
    missingBlockSpans,
    foundBlockSpans,
    totalBlocks: next.strong.length,
    fullDownload: foundBlockSpans.length === 0,
    noDownload: missingBlockSpans.length === 0,
  }
}
