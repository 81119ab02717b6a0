/** What the page needs to know of a progress record, which itself may be many megabytes long. */
import { both, nameOf, number, record, text } from '../core/codec.ts'
import type { TypeOf } from '../core/codec.ts'
import { makeProgressToProgressFilesMemo } from './progress-helpers.ts'
import { ProgressStatus } from './progress.ts'
import type { ProgressRecord, ProgressBlock } from './progress.ts'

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

/** A block without a size counts as one byte, so that a build of such blocks still shows progress. */
const sizeOf = (block: ProgressBlock): number => block.size || 1

function writtenBytesOf(block: ProgressBlock): number {
  return block.written ? sizeOf(block) : (block.writtenBytes ?? 0)
}

const listFiles = makeProgressToProgressFilesMemo()

interface RunningInstall {
  /** All blocks of the records that it works on. */
  blockLists: { get(progress: ProgressRecord): readonly ProgressBlock[] | undefined }
}

/** A running install lends its list of blocks, which spares the way through all files several times a second. */
function summarize(progress: ProgressRecord, controller?: RunningInstall): ProgressSummary {
  const remote = { all: 0, written: 0 }
  const local = { all: 0, written: 0 }
  const reconstruction = { fileReconstructed: 0, total: 0 }
  const count = (block: ProgressBlock) => {
    const totals = block.sourceIsRemote ? remote : local
    totals.all += sizeOf(block)
    totals.written += writtenBytesOf(block)
    reconstruction.total += 1
    if ('reconstructed' in block && block.reconstructed) reconstruction.fileReconstructed += 1
  }
  const blocks = controller?.blockLists.get(progress)
  if (blocks) blocks.forEach(count)
  else for (const file of listFiles(progress)) Object.values<ProgressBlock>(file.blocks).forEach(count)
  const { status, buildId, appVersion } = progress
  return {
    status,
    buildId,
    appVersion,
    data: { ...remote, reconstruction },
    dataLocalInclusive: { all: remote.all + local.all, written: remote.written + local.written },
  }
}

export const ProgressSummaryHelper = { fromProgress: summarize }
