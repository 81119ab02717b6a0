import type { ProgressFileLazyReconstr } from '../../../shared/installers/progress.ts'
import { isInPlace } from './patches.ts'
import { removeStagedFiles } from './staged-files.ts'

/** Resets everything that was recorded about a file, so that the whole file is downloaded and written in place. */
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
 * Earlier versions of the hub could stage some blocks of a file and write others in place. Putting the staged blocks
 * together would lose the others.
 */
export function hasMixedLayout(filePath: string, { blocks }: ProgressFileLazyReconstr): boolean {
  const all = Object.values(blocks)
  const inPlace = all.filter((block) => isInPlace(filePath, block)).length
  return inPlace > 0 && inPlace < all.length
}
