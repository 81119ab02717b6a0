/** A short summary of a progress record for the page. The record itself may be many megabytes long. */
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
    /** In bytes, only for blocks that are downloaded. */
    data: record({
      all: number,
      written: number,
      /** Despite the name `fileReconstructed`, both fields count blocks. */
      reconstruction: record({ fileReconstructed: number, total: number }),
    }),
    /** In bytes, for all blocks. */
    dataLocalInclusive: record({ all: number, written: number }),
  }),
  'ProgressSummary',
)
export type ProgressSummary = TypeOf<typeof ProgressSummaryCodec>

/** Blocks without a size count as one byte, so that such a build shows some progress. */
const sizeOf = (block: ProgressBlock): number => block.size || 1

function writtenBytesOf(block: ProgressBlock): number {
  return block.written ? sizeOf(block) : (block.writtenBytes ?? 0)
}

const listFiles = makeProgressToProgressFilesMemo()

interface RunningInstall {
  /** All blocks of each record that is being installed. */
  blockLists: { get(progress: ProgressRecord): readonly ProgressBlock[] | undefined }
}

/**
 * Uses the block list of a running install if there is one. Going through all files several times a second would be
 * slow.
 */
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
