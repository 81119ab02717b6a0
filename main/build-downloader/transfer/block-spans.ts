/**
 * A file is divided into blocks of equal size, numbered from 0. A span is a series of blocks, including both ends. It
 * is either missing on this machine, or was found at some offset of the file on disk.
 */
import { constants } from 'node:buffer'

import type { BuildInfoV2File } from '../../../shared/api/build-info/records.ts'
import { boolean, list, nothing, number, record } from '../../../shared/core/codec.ts'
import type { TypeOf } from '../../../shared/core/codec.ts'
import type { DataSourceV2BlockDiff } from '../../../shared/installers/data-source.ts'

/** The most that one range request asks for. */
export const REMOTE_SPAN_LIMIT_BYTES = 2 ** 31
export const LOCAL_SPAN_LIMIT_BYTES = Math.floor(constants.MAX_LENGTH / 2)

const spanFields = { startBlock: number, endBlock: number, blockSize: number }
export const BlockSpanCodec = record(spanFields, 'BlockSpan')
export type BlockSpan = TypeOf<typeof BlockSpanCodec>

/** `matchOffset` is the position of these bytes in the file on disk. */
export const FoundBlockSpanCodec = record({ ...spanFields, matchOffset: number }, 'FoundBlockSpan')
export type FoundBlockSpan = TypeOf<typeof FoundBlockSpanCodec>

export const BlockSpanSetCodec = record(
  { missingBlockSpans: list(BlockSpanCodec), foundBlockSpans: list(FoundBlockSpanCodec) },
  'BlockSpanSet',
)
export type BlockSpanSet = TypeOf<typeof BlockSpanSetCodec>

// In spans that the backend has computed, the field names begin with capitals.
const diffManifestFields = { StartBlock: number, EndBlock: number, BlockSize: number }
export const BlockSpanCodecFromDiffManifestCodec = record(
  { ...diffManifestFields, Hasher: nothing, ExpectedSums: nothing },
  'BlockSpanFromDiffManifest',
)
export const FoundBlockSpanFromDiffManifestCodec = record(
  { ...diffManifestFields, MatchOffset: number },
  'FoundBlockSpanFromDiffManifest',
)
export const BlockSpanFromDiffManifestSetCodec = record(
  {
    missingBlockSpans: list(BlockSpanCodecFromDiffManifestCodec),
    foundBlockSpans: list(FoundBlockSpanFromDiffManifestCodec),
    totalBlocks: number,
    fullDownload: boolean,
    noDownload: boolean,
  },
  'BlockSpanFromDiffManifestSet',
)
type DiffManifestSpan = TypeOf<typeof BlockSpanCodecFromDiffManifestCodec>
type DiffManifestFoundSpan = TypeOf<typeof FoundBlockSpanFromDiffManifestCodec>

const fromDiffManifest = ({
  StartBlock,
  EndBlock,
  BlockSize,
}: Pick<DiffManifestSpan, 'StartBlock' | 'EndBlock' | 'BlockSize'>): BlockSpan => ({
  startBlock: StartBlock,
  endBlock: EndBlock,
  blockSize: BlockSize,
})

export const BlockSpanHelper = {
  fromDiffManifest,
  fromFoundDiffManifest: (span: DiffManifestFoundSpan): FoundBlockSpan => ({
    ...fromDiffManifest(span),
    matchOffset: span.MatchOffset,
  }),
}

export const BlockDiffManifestSpanSetHelper = {
  fromDiffCache: (set: TypeOf<typeof BlockSpanFromDiffManifestSetCodec>): BlockSpanSet => ({
    missingBlockSpans: set.missingBlockSpans.map(BlockSpanHelper.fromDiffManifest),
    foundBlockSpans: set.foundBlockSpans.map(BlockSpanHelper.fromFoundDiffManifest),
  }),
}

/** The length and the offset of a span. They count whole blocks, even if the file ends within its last block. */
export const DataSourceV2ZsyncBlockDiffhelper = {
  totalBytes: ({ startBlock, endBlock, blockSize }: BlockSpan): number =>
    (endBlock - startBlock + 1) * blockSize,
  offsetOf: ({ startBlock, blockSize }: BlockSpan): number => startBlock * blockSize,
}
const { totalBytes, offsetOf } = DataSourceV2ZsyncBlockDiffhelper

function splitSpan<Span extends BlockSpan>(
  span: Span,
  limitBytes: number,
  pieceAt: (blocksBefore: number) => Partial<Span>,
): Span[] {
  const { startBlock, endBlock, blockSize } = span
  const blocks = Math.max(1, Math.floor(limitBytes / Math.max(blockSize, 1)))
  const pieces: Span[] = []
  for (let start = startBlock; start <= endBlock; start += blocks) {
    const end = Math.min(endBlock, start + blocks - 1)
    pieces.push({ ...span, startBlock: start, endBlock: end, ...pieceAt(start - startBlock) })
  }
  return pieces
}

export const splitRemoteBlockSpan = (span: BlockSpan, limitBytes: number): BlockSpan[] =>
  splitSpan(span, limitBytes, () => ({}))

export const splitFoundBlockSpan = (span: FoundBlockSpan, limitBytes: number): FoundBlockSpan[] =>
  splitSpan(span, limitBytes, (blocksBefore) => ({
    matchOffset: span.matchOffset + blocksBefore * span.blockSize,
  }))

export const normalizeRemoteBlockSpan = (spans: readonly BlockSpan[], limitBytes: number): BlockSpan[] =>
  spans.flatMap((span) => splitRemoteBlockSpan(span, limitBytes))

export const normalizeFoundBlockSpan = (
  spans: readonly FoundBlockSpan[],
  limitBytes: number,
): FoundBlockSpan[] => spans.flatMap((span) => splitFoundBlockSpan(span, limitBytes))

export const normalizeBlockSpanSet = (
  { missingBlockSpans, foundBlockSpans }: BlockSpanSet,
  remoteLimitBytes = REMOTE_SPAN_LIMIT_BYTES,
  localLimitBytes = LOCAL_SPAN_LIMIT_BYTES,
): BlockSpanSet => ({
  missingBlockSpans: normalizeRemoteBlockSpan(missingBlockSpans, remoteLimitBytes),
  foundBlockSpans: normalizeFoundBlockSpan(foundBlockSpans, localLimitBytes),
})

/** Joins adjacent spans, so that they need only one request. A differ may list every block separately. */
export function joinNeighbours<Span extends BlockSpan & { matchOffset?: number }>(
  spans: readonly Span[],
): Span[] {
  const joined: Span[] = []
  for (const span of spans.toSorted((a, b) => a.startBlock - b.startBlock)) {
    const last = joined.at(-1)
    if (last && continues(last, span)) last.endBlock = span.endBlock
    else joined.push({ ...span })
  }
  return joined
}

function continues(
  last: BlockSpan & { matchOffset?: number },
  next: BlockSpan & { matchOffset?: number },
): boolean {
  if (next.blockSize !== last.blockSize || next.startBlock !== last.endBlock + 1) return false
  return next.matchOffset === undefined || next.matchOffset === last.matchOffset! + totalBytes(last)
}

/**
 * Spans come from a differ or from the content store and may contain any number. An endless span would be split
 * forever.
 */
function isOfFile(span: BlockSpan & { matchOffset?: number }, filesize: number): boolean {
  const { startBlock, endBlock, blockSize, matchOffset = 0 } = span
  const areCounts = [startBlock, endBlock, blockSize, matchOffset].every(
    (value) => Number.isSafeInteger(value) && value >= 0,
  )
  return areCounts && blockSize > 0 && endBlock * blockSize < filesize
}

/** True if all spans are valid for a file of this size, and together cover the whole file. */
export function coversFile({ missingBlockSpans, foundBlockSpans }: BlockSpanSet, filesize: number): boolean {
  const spans = [...missingBlockSpans, ...foundBlockSpans].toSorted((a, b) => offsetOf(a) - offsetOf(b))
  let coveredBytes = 0
  for (const span of spans) {
    if (!isOfFile(span, filesize) || offsetOf(span) > coveredBytes) return false
    coveredBytes = Math.max(coveredBytes, offsetOf(span) + totalBytes(span))
  }
  return coveredBytes >= filesize
}

/** The spans of a file that has to be downloaded as a whole. */
export function makeBlockSpanSetV2ForEmptyFile(
  { filesize, zsyncFile }: Pick<BuildInfoV2File, 'filesize'> & { zsyncFile: { blockSize: number } },
  remoteLimitBytes = REMOTE_SPAN_LIMIT_BYTES,
  localLimitBytes = LOCAL_SPAN_LIMIT_BYTES,
): BlockSpanSet {
  const blockSize = Math.max(zsyncFile.blockSize, 1)
  const span = { startBlock: 0, endBlock: Math.ceil(filesize / blockSize) - 1, blockSize }
  return normalizeBlockSpanSet(
    { missingBlockSpans: [span], foundBlockSpans: [] },
    remoteLimitBytes,
    localLimitBytes,
  )
}

/** "0" to "9", "a" to "z", "10", … One generator is used for a whole install, so that ids are unique. */
export class BlockIdGenerator {
  private counter = 0

  next(): string {
    const id = this.counter.toString(36)
    this.counter = (this.counter + 1) % Number.MAX_SAFE_INTEGER
    return id
  }
}

export function makeBlockDiffV2(
  { missingBlockSpans, foundBlockSpans }: BlockSpanSet,
  ids: BlockIdGenerator,
): DataSourceV2BlockDiff[] {
  const found = foundBlockSpans.map(({ startBlock, endBlock, blockSize, matchOffset }) => ({
    uuid: ids.next(),
    startBlock,
    endBlock,
    blockSize,
    remoteSource: false as const,
    matchOffset,
  }))
  const missing = missingBlockSpans.map(({ startBlock, endBlock, blockSize }) => ({
    uuid: ids.next(),
    startBlock,
    endBlock,
    blockSize,
    remoteSource: true as const,
  }))
  return [...found, ...missing].toSorted((a, b) => a.startBlock - b.startBlock)
}
