/**
 * Decides where the blocks of a file are written. If all of them are downloaded, the file is written in place. If some
 * are copied from the old version to another position, the file is staged: the old version must stay readable until
 * every copy is made. If all blocks found in the old version are already at the right position, it is patched in
 * place.
 */
import type { BuildInfoV2File } from '../../../shared/api/build-info/records.ts'
import type { ErrorRecord } from '../../../shared/core/errors.ts'
import { isLeft, right } from '../../../shared/core/result.ts'
import type { Result } from '../../../shared/core/result.ts'
import type { DataSourceV2BlockDiff } from '../../../shared/installers/data-source.ts'
import { ProgressHelper } from '../../../shared/installers/progress-helpers.ts'
import type {
  ProgressBlockLazyReconstr,
  ProgressFileLazyReconstr,
} from '../../../shared/installers/progress.ts'
import { DataSourceV2ZsyncBlockDiffhelper } from './block-spans.ts'
import { defaultTempFileName } from './staged-files.ts'

const { offsetOf, totalBytes } = DataSourceV2ZsyncBlockDiffhelper

const liesInPlace = (block: DataSourceV2BlockDiff): boolean =>
  block.remoteSource || block.matchOffset === offsetOf(block)

export interface LayoutRequest {
  file: Pick<BuildInfoV2File, 'path' | 'filesize'>
  blocks: readonly DataSourceV2BlockDiff[]
  isUpToDate: boolean
  /** Names that temporary files must not have: those of the build's files and of the member's own. */
  takenNames: ReadonlySet<string>
}

export function layOutFile({
  file,
  blocks,
  isUpToDate,
  takenNames,
}: LayoutRequest): Result<ErrorRecord, ProgressFileLazyReconstr> {
  const isStaged = !blocks.every(liesInPlace)
  // Sets every field from the start. Adding some later would cost much memory with 100,000 records.
  const progressFile: ProgressFileLazyReconstr = {
    isDelta: !isUpToDate,
    committed: isUpToDate,
    size: file.filesize,
    truncatedSync: false,
    tempFileName: null,
    rightSinceMs: null,
    blocks: {},
  }
  for (const block of blocks) {
    const name = isStaged ? nameBlock(file.path, block.uuid, takenNames) : right(file.path)
    if (isLeft(name)) return name
    progressFile.blocks[block.uuid] = isStaged ? stageBlock(block, name.right) : placeBlock(block, name.right)
  }
  if (isStaged) {
    const copy = defaultTempFileName(file.path)
    const name = takenNames.has(copy) ? nameBlock(copy, 'new', takenNames) : right(copy)
    if (isLeft(name)) return name
    // Recorded from the start: without its name, the copy could not be distinguished from a file of the member later.
    progressFile.tempFileName = name.right
  }
  return right(progressFile)
}

const nameBlock = (originalFilePath: string, postfix: string, forbiddenFilePathSet: ReadonlySet<string>) =>
  ProgressHelper.generateBlockTempFileName({ originalFilePath, postfix, forbiddenFilePathSet })

const stageBlock = (block: DataSourceV2BlockDiff, tempFileName: string): ProgressBlockLazyReconstr => ({
  tempFileName,
  reconstructed: false,
  written: false,
  writtenBytes: 0,
  blockSize: block.blockSize,
  size: totalBytes(block),
  sourceIsRemote: block.remoteSource,
})

/** A block that was found at its final position is already complete. */
const placeBlock = (block: DataSourceV2BlockDiff, filePath: string): ProgressBlockLazyReconstr => ({
  tempFileName: filePath,
  reconstructed: true,
  written: !block.remoteSource,
  writtenBytes: block.remoteSource ? 0 : totalBytes(block),
  blockSize: block.blockSize,
  size: totalBytes(block),
  sourceIsRemote: block.remoteSource,
})
