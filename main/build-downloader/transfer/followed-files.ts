/**
 * A large file comes in several requests side by side, so none of them sees all of its bytes. A worker reads them from
 * the file's front on, while they are still in memory and the rest is on its way.
 */
import { isRight } from '../../../shared/core/result.ts'
import type { DataSourceV2File } from '../../../shared/installers/data-source.ts'
import type { ProgressFileLazyReconstr, ProgressLazyReconstr } from '../../../shared/installers/progress.ts'
import { DataSourceV2ZsyncBlockDiffhelper } from './block-spans.ts'
import { mustResolveInside } from './bounded-files.ts'
import type { Checksum, FollowedChecksum } from './checksums.ts'
import type { InstallProgressController } from './install-progress-controller.ts'
import { isInPlace } from './patches.ts'

interface Followed {
  /** All bytes before it are stored. */
  front: number
  checksum: FollowedChecksum
}

export function makeFollowedFiles(
  { appDirectory, controller }: InstallProgressController,
  { files }: Pick<ProgressLazyReconstr, 'files'>,
  sourceFiles: ReadonlyMap<string, DataSourceV2File>,
) {
  const { checksums } = controller.params
  /** By path. Null for a file that is not followed. */
  const followed = new Map<string, Followed | null>()

  function begin(filePath: string, { blocks, filesize }: DataSourceV2File): Followed | null {
    const progressBlocks = Object.values(files[filePath]!.blocks)
    if (blocks.length !== progressBlocks.length) return null
    if (!progressBlocks.every((block) => block.sourceIsRemote && isInPlace(filePath, block))) return null
    const file = mustResolveInside(appDirectory, filePath)
    const checksum = checksums.follow(file, { lengthBytes: filesize, signal: controller.signal })
    return checksum && { front: 0, checksum }
  }

  return {
    /** To be called whenever more of a file is stored. */
    advance(filePath: string): void {
      const sourceFile = sourceFiles.get(filePath)!
      if (sourceFile.blocks.length < 2) return
      let file = followed.get(filePath)
      if (file === undefined) followed.set(filePath, (file = begin(filePath, sourceFile)))
      if (!file) return
      const front = findFront(sourceFile, files[filePath]!)
      if (front >= file.front) {
        file.front = front
        file.checksum.advance(front)
      } else {
        // What has been read comes once more, and may be something else then.
        file.checksum.cancel()
        followed.set(filePath, null)
      }
    },
    /** Null when the file was not followed to its end, or seems to be wrong: then it is read again. */
    async digest({ path: filePath, checksum }: DataSourceV2File): Promise<Checksum | null> {
      const ended = await followed.get(filePath)?.checksum.ended
      followed.delete(filePath)
      return ended && isRight(ended) && ended.right.digest === checksum ? ended.right : null
    },
  }
}

/** Where the first bytes of a file are missing. */
function findFront({ blocks, filesize }: DataSourceV2File, file: ProgressFileLazyReconstr): number {
  const { offsetOf, totalBytes } = DataSourceV2ZsyncBlockDiffhelper
  for (const block of blocks) {
    const { written, writtenBytes = 0 } = file.blocks[block.uuid]!
    const start = offsetOf(block)
    const end = Math.min(start + totalBytes(block), filesize)
    if (!written && start + writtenBytes < end) return start + writtenBytes
  }
  return filesize
}
