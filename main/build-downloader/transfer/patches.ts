/** Divides the work of an install into patches. Each patch is one block of one file. */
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
import { beginTurn, sortInTurns } from '../../../shared/core/turns.ts'

export interface Patch {
  blockUuid: string
  /** Which bytes of the new file these are. */
  sourceBlock: DataSourceV2BlockDiff
  sourceFile: DataSourceV2File
  /** The parts of the progress record for this block and its file. The transfer updates them. */
  progressBlock: ProgressBlockLazyReconstr
  progressFile: ProgressFileLazyReconstr
  filePath: string
}

interface LostFile {
  filePath: string
  progressFile: ProgressFileLazyReconstr
}

export interface ApplicablePatches {
  /** In the record's order. */
  paths: readonly string[]
  sourceFiles: ReadonlyMap<string, DataSourceV2File>
  unwrittenPatches: Patch[]
  writtenUnreconstructedPatches: Patch[]
  /** Files that are in the progress record, but missing or incomplete in the data source. */
  broken: { missingFiles: LostFile[]; incompleteFiles: LostFile[] }
}

/**
 * True for a block that is written directly into its file. Every other block is staged in a temporary file of its own.
 */
export const isInPlace = (filePath: string, block: ProgressBlockLazyReconstr): boolean =>
  block.tempFileName === filePath

export function isStagedFile(filePath: string, { blocks }: ProgressFileLazyReconstr): boolean {
  // A file's blocks all have the same layout.
  const [block] = Object.values(blocks)
  return block !== undefined && !isInPlace(filePath, block)
}

/** Sorted by path. Within a file, local blocks come before remote ones. */
export async function queueApplicablePatches(
  progress: ProgressLazyReconstr,
  dataSource: DataSourceV2,
): Promise<ApplicablePatches> {
  const turn = beginTurn()
  const sourceFiles = new Map<string, DataSourceV2File>()
  for (const file of dataSource.files) {
    if (turn.isOver()) await turn.next()
    sourceFiles.set(file.path, file)
  }
  const paths = Object.keys(progress.files)
  await turn.next()
  const queues: ApplicablePatches = {
    paths,
    sourceFiles,
    unwrittenPatches: [],
    writtenUnreconstructedPatches: [],
    broken: { missingFiles: [], incompleteFiles: [] },
  }
  for (const filePath of await sortInTurns(paths)) {
    if (turn.isOver()) await turn.next()
    const progressFile = progress.files[filePath]!
    const sourceFile = sourceFiles.get(filePath)
    if (!sourceFile) {
      queues.broken.missingFiles.push({ filePath, progressFile })
      continue
    }
    const { patches, isIncomplete } = listPatches(filePath, progressFile, sourceFile)
    if (isIncomplete) queues.broken.incompleteFiles.push({ filePath, progressFile })
    if (progressFile.committed) continue
    for (const patch of patches) {
      if (!patch.progressBlock.written) queues.unwrittenPatches.push(patch)
      if (!patch.progressBlock.reconstructed) queues.writtenUnreconstructedPatches.push(patch)
    }
  }
  return queues
}

function listPatches(
  filePath: string,
  progressFile: ProgressFileLazyReconstr,
  sourceFile: DataSourceV2File,
): { patches: Patch[]; isIncomplete: boolean } {
  const { blocks } = progressFile
  const local: Patch[] = []
  const remote: Patch[] = []
  for (const sourceBlock of sourceFile.blocks) {
    const blockUuid = sourceBlock.uuid
    const progressBlock = blocks[blockUuid]
    if (!progressBlock) continue
    const patch = { blockUuid, sourceBlock, sourceFile, progressBlock, progressFile, filePath }
    if (progressBlock.sourceIsRemote) remote.push(patch)
    else local.push(patch)
  }
  const patches = local.length > 0 ? [...local, ...remote] : remote
  return { patches, isIncomplete: patches.length < Object.values(blocks).length }
}

/** A first-in, first-out queue. Patches that have to be retried are put at its front. */
export class PatchQueue {
  private items: Patch[]

  constructor(patches: readonly Patch[]) {
    // Stored in reverse order, so that adding and removing at the front is fast even in a long queue.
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
