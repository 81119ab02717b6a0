/**
 * Decides where the blocks of a file are written. A file whose blocks all come from the network is written in
 * place. One that is partly copied out of its old version is staged: the old version has to stay readable until
 * every copy is made. When all that was found already lies where it belongs, the old version is patched in place.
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
  /** Names that temporary files must not take: those of the build's files, and of the member's own. */
  takenNames: ReadonlySet<string>
}

export function layOutFile({
  file,
  blocks,
  isUpToDate,
  takenNames,
}: LayoutRequest): Result<ErrorRecord, ProgressFileLazyReconstr> {
  const isStaged = !blocks.every(liesInPlace)
  // Every field from the start: adding some later, to a hundred thousand records, would cost much memory.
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
    // Noted from the start: a record that does not name the copy could not tell it from a file of the member.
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

/** A block that was found in its place needs nothing more. */
const placeBlock = (block: DataSourceV2BlockDiff, filePath: string): ProgressBlockLazyReconstr => ({
  tempFileName: filePath,
  reconstructed: true,
  written: !block.remoteSource,
  writtenBytes: block.remoteSource ? 0 : totalBytes(block),
  blockSize: block.blockSize,
  size: totalBytes(block),
  sourceIsRemote: block.remoteSource,
})
