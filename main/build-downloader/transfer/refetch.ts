import type { ProgressFileLazyReconstr } from '../../../shared/installers/progress.ts'
import { isInPlace } from './patches.ts'
import { removeStagedFiles } from './staged-files.ts'

/** Forgets all that was noted of a file, so that the whole of it is fetched, straight into its place. */
export async function planWholeRefetch(
  appDirectory: string,
  filePath: string,
  progressFile: ProgressFileLazyReconstr,
): Promise<void> {
  await removeStagedFiles(appDirectory, filePath, progressFile)
  progressFile.tempFileName = null
  progressFile.truncatedSync = false
  progressFile.rightSinceMs = null
  for (const block of Object.values(progressFile.blocks)) {
    block.tempFileName = filePath
    block.reconstructed = true
    block.sourceIsRemote = true
    block.written = false
    block.writtenBytes = 0
  }
}

/**
 * Earlier versions of the hub could stage some blocks of a file and write others in place. Put together, such a
 * file would lose the latter.
 */
export function hasMixedLayout(filePath: string, { blocks }: ProgressFileLazyReconstr): boolean {
  const all = Object.values(blocks)
  const inPlace = all.filter((block) => isInPlace(filePath, block)).length
  return inPlace > 0 && inPlace < all.length
}
