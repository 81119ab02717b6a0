/** What the page needs to know of a progress record, which itself may be many megabytes long. */
import { both, nameOf, number, record, text } from '../core/codec.ts'
import type { TypeOf } from '../core/codec.ts'
import { ProgressStatus } from './progress.ts'
import type { Progress, ProgressBlock, ProgressFile } from './progress.ts'

export const ProgressShortSummaryCodec = record(
  { status: nameOf(ProgressStatus), buildId: text, appVersion: text },
  'ProgressShortSummary',
)
export type ProgressShortSummary = TypeOf<typeof ProgressShortSummaryCodec>

export const ProgressSummaryCodec = both(
  ProgressShortSummaryCodec,
  record({
    /** Bytes of the blocks that come from the network. */
    data: record({
      all: number,
      written: number,
      /** Both count blocks, not files. */
      reconstruction: record({ fileReconstructed: number, total: number }),
    }),
    /** Bytes of all blocks. */
    dataLocalInclusive: record({ all: number, written: number }),
  }),
  'ProgressSummary',
)
export type ProgressSummary = TypeOf<typeof ProgressSummaryCodec>

function summarizeBriefly({ status, buildId, appVersion }: Progress): ProgressShortSummary {
  return { status, buildId, appVersion }
}

/** A block without a size counts as one byte, so that a build of such blocks still shows progress. */
const sizeOf = (block: ProgressBlock): number => block.size || 1

function writtenBytesOf(block: ProgressBlock): number {
  return block.written ? sizeOf(block) : (block.writtenBytes ?? 0)
}

interface FileListMemo {
  memos: { progressToProgressFilesMemo: (progress: Progress) => readonly ProgressFile[] }
}

/** A running install lends its list of files, which spares making one several times a second. */
function summarize(progress: Progress, controller?: FileListMemo): ProgressSummary {
  const files = controller?.memos.progressToProgressFilesMemo(progress) ?? Object.values(progress.files)
  const remote = { all: 0, written: 0 }
  const local = { all: 0, written: 0 }
  const reconstruction = { fileReconstructed: 0, total: 0 }
  for (const { blocks } of files) {
    for (const id in blocks) {
      const block = blocks[id]!
      const totals = block.sourceIsRemote ? remote : local
      totals.all += sizeOf(block)
      totals.written += writtenBytesOf(block)
      reconstruction.total += 1
      if ('reconstructed' in block && block.reconstructed) reconstruction.fileReconstructed += 1
    }
  }
  return {
    ...summarizeBriefly(progress),
    data: { ...remote, reconstruction },
    dataLocalInclusive: { all: remote.all + local.all, written: remote.written + local.written },
  }
}

export const ProgressShortSummaryHelper = { fromProgress: summarizeBriefly }
export const ProgressSummaryHelper = { fromProgress: summarize }
