import { stat } from 'node:fs/promises'

import { isLeft, left, right } from '../../../shared/core/result.ts'
import type { Result } from '../../../shared/core/result.ts'
import { FileAccessErrorHelper } from '../../../shared/installers/file-access-error.ts'
import { PatchErrorFileWrite } from '../../../shared/installers/install-errors.ts'
import { DataSourceV2ZsyncBlockDiffhelper } from './block-spans.ts'
import type { Patch } from './patches.ts'
import { ensureProgressBlockTempFile } from './staged-files.ts'

/** Which bytes of a block are still to be fetched, and where they go. Offsets count in the new file, ends included. */
export interface RemotePatchStreamInfo {
  /** The file that takes the bytes. */
  filePath: string
  alreadyWritten: number
  sourceStartOffset: number
  sourceEndOffset: number
  sourceMaxOffset: number
  /** 0 or less when nothing is left to fetch. */
  bytesToFetch: number
  destinationStartOffset: number
  /** True for a block that is written in place. */
  reconstructed: boolean
}

type PatchErrorFileWriteRecord = ReturnType<typeof PatchErrorFileWrite.make>

async function determine({
  patch,
  appDirectory,
}: {
  patch: Patch
  appDirectory: string
}): Promise<Result<PatchErrorFileWriteRecord, RemotePatchStreamInfo>> {
  const file = await ensureProgressBlockTempFile(appDirectory, patch)
  if (isLeft(file)) return left(PatchErrorFileWrite.make(file.left))
  const { path, isNew } = file.right
  try {
    const sizeOnDisk = isNew ? 0 : (await stat(path)).size
    return right(planRemoteStream(patch, path, sizeOnDisk))
  } catch (thrown) {
    return left(PatchErrorFileWrite.make(FileAccessErrorHelper.fromUnknownError(thrown)))
  }
}

export function planRemoteStream(
  { sourceBlock, sourceFile, progressBlock }: Patch,
  filePath: string,
  sizeOnDisk: number,
): RemotePatchStreamInfo {
  const { reconstructed } = progressBlock
  const firstByte = DataSourceV2ZsyncBlockDiffhelper.offsetOf(sourceBlock)
  const sourceMaxOffset = sourceFile.filesize - 1
  const blockEndOffset = firstByte + DataSourceV2ZsyncBlockDiffhelper.totalBytes(sourceBlock) - 1
  const sourceEndOffset = Math.min(blockEndOffset, sourceMaxOffset)
  const noted = progressBlock.writtenBytes ?? 0
  // The file may have been lost since the record was written; then nothing of the block is there.
  const isStillThere = sizeOnDisk >= firstByte + noted
  const alreadyWritten = reconstructed ? (isStillThere ? noted : 0) : sizeOnDisk
  const sourceStartOffset = firstByte + alreadyWritten
  return {
    filePath,
    alreadyWritten,
    sourceStartOffset,
    sourceEndOffset,
    sourceMaxOffset,
    bytesToFetch: sourceEndOffset - sourceStartOffset + 1,
    destinationStartOffset: reconstructed ? sourceStartOffset : alreadyWritten,
    reconstructed,
  }
}

export const RemotePatchStreamInfo = { determine }
