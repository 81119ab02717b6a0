/**
 * Computes the checksum of a large file during its download. Such a file arrives in several parallel requests, so none
 * of them sees all its bytes. A worker reads them from the start of the file, while they are still in memory and the
 * rest is being downloaded.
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
  /** All bytes before this offset are on disk. */
  front: number
  checksum: FollowedChecksum
}

export function makeFollowedFiles(
  { appDirectory, controller }: InstallProgressController,
  { files }: Pick<ProgressLazyReconstr, 'files'>,
  sourceFiles: ReadonlyMap<string, DataSourceV2File>,
) {
  const { checksums } = controller.params
  /** By path. Null for a file that cannot be followed. */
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
    /** To be called whenever more bytes of a file are on disk. */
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
        // Bytes that the worker has already read are downloaded again, and may then be different.
        file.checksum.cancel()
        followed.set(filePath, null)
      }
    },
    /**
     * Null if the worker did not reach the end of the file, or if the checksum is wrong. The file then has to be read
     * again.
     */
    async digest({ path: filePath, checksum }: DataSourceV2File): Promise<Checksum | null> {
      const ended = await followed.get(filePath)?.checksum.ended
      followed.delete(filePath)
      return ended && isRight(ended) && ended.right.digest === checksum ? ended.right : null
    },
  }
}

/** The offset of the first missing byte. */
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
