/** The work of an install in pieces: one patch is one block of one file. */
import { memoize } from '../../../shared/core/cache.ts'
import type {
  DataSourceV2,
  DataSourceV2BlockDiff,
  DataSourceV2File,
} from '../../../shared/installers/data-source.ts'
import type {
  ProgressBlockLazyReconstr,
  ProgressFileLazyReconstr,
  ProgressLazyReconstr,
} from '../../../shared/installers/progress.ts'

export interface Patch {
  blockUuid: string
  /** Which bytes of the new file these are. */
  sourceBlock: DataSourceV2BlockDiff
  sourceFile: DataSourceV2File
  /** The block's and the file's part of the progress record, which the transfer keeps up to date. */
  progressBlock: ProgressBlockLazyReconstr
  progressFile: ProgressFileLazyReconstr
  filePath: string
}

interface LostFile {
  filePath: string
  progressFile: ProgressFileLazyReconstr
}

export interface ApplicablePatches {
  unwrittenPatches: Patch[]
  writtenUnreconstructedPatches: Patch[]
  /** What the progress record names and the data source does not know. */
  broken: { missingFiles: LostFile[]; incompleteFiles: LostFile[] }
}

/** A block written in place names the file itself; any other waits in a file of its own until all are there. */
export const isInPlace = (filePath: string, block: ProgressBlockLazyReconstr): boolean =>
  block.tempFileName === filePath

export function isStagedFile(filePath: string, { blocks }: ProgressFileLazyReconstr): boolean {
  // A file's blocks all have the same layout.
  for (const id in blocks) return !isInPlace(filePath, blocks[id]!)
  return false
}

export const sourceFilesByPath = memoize(
  (dataSource: DataSourceV2) => new Map(dataSource.files.map((file) => [file.path, file])),
)

export function queueApplicablePatches(
  progress: ProgressLazyReconstr,
  dataSource: DataSourceV2,
): ApplicablePatches {
  const sourceFiles = sourceFilesByPath(dataSource)
  const patches: Patch[] = []
  const broken: ApplicablePatches['broken'] = { missingFiles: [], incompleteFiles: [] }
  for (const [filePath, progressFile] of Object.entries(progress.files)) {
    const sourceFile = sourceFiles.get(filePath)
    if (sourceFile) collectPatches({ filePath, progressFile, sourceFile, patches, broken })
    else broken.missingFiles.push({ filePath, progressFile })
  }
  const open = patches.filter(({ progressFile }) => !progressFile.committed)
  return {
    unwrittenPatches: open.filter(({ progressBlock }) => !progressBlock.written).toSorted(byFileAndSource),
    writtenUnreconstructedPatches: open
      .filter(({ progressBlock }) => !progressBlock.reconstructed)
      .toSorted(byFileAndSource),
    broken,
  }
}

function collectPatches({
  filePath,
  progressFile,
  sourceFile,
  patches,
  broken,
}: LostFile & Pick<ApplicablePatches, 'broken'> & { sourceFile: DataSourceV2File; patches: Patch[] }): void {
  const sourceBlocks = new Map(sourceFile.blocks.map((block) => [block.uuid, block]))
  for (const [blockUuid, progressBlock] of Object.entries(progressFile.blocks)) {
    const sourceBlock = sourceBlocks.get(blockUuid)
    if (sourceBlock) {
      patches.push({ blockUuid, sourceBlock, sourceFile, progressBlock, progressFile, filePath })
    } else {
      broken.incompleteFiles.push({ filePath, progressFile })
    }
  }
}

const isRemote = ({ progressBlock }: Patch) => Number(progressBlock.sourceIsRemote === true)

/** Local blocks first: they free the old file for good and cost no network. */
function byFileAndSource(a: Patch, b: Patch): number {
  if (a.filePath !== b.filePath) return a.filePath < b.filePath ? -1 : 1
  return isRemote(a) - isRemote(b)
}

/** First in, first out, with a place at the front for what has to be tried again. */
export class PatchQueue {
  private items: Patch[]

  constructor(patches: readonly Patch[]) {
    // Kept in reverse, so that both the front's operations cost the same however long the queue is.
    this.items = patches.toReversed()
  }

  takeFirst(): Patch | undefined {
    return this.items.pop()
  }

  putFirst(patch: Patch): void {
    this.items.push(patch)
  }

  get size(): number {
    return this.items.length
  }

  *[Symbol.iterator](): Iterator<Patch> {
    for (let at = this.items.length - 1; at >= 0; at--) yield this.items[at]!
  }
}
