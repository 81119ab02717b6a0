import { stat } from 'node:fs/promises'

import { isLeft, left, right } from '../../../shared/core/result.ts'
import type { Result } from '../../../shared/core/result.ts'
import { FileAccessErrorHelper } from '../../../shared/installers/file-access-error.ts'
import { PatchErrorFileWrite } from '../../../shared/installers/install-errors.ts'
import { DataSourceV2ZsyncBlockDiffhelper } from './block-spans.ts'
import type { Patch } from './patches.ts'
import { ensureProgressBlockTempFile } from './staged-files.ts'

/**
 * Which bytes of a block are still missing, and where they are written. Source offsets are positions in the new file;
 * the end offset belongs to the range.
 */
export interface RemotePatchStreamInfo {
  /** The file that the bytes are written to. */
  filePath: string
  alreadyWritten: number
  sourceStartOffset: number
  sourceEndOffset: number
  sourceMaxOffset: number
  /** 0 or less if nothing is missing. */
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
  // If the file is shorter than recorded, it has been lost or cut since, so the whole block is downloaded again.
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
