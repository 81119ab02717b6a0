import { memoize } from '../core/cache.ts'
import type { TypeOf } from '../core/codec.ts'
import { isLeft, left, right } from '../core/result.ts'
import type { Result } from '../core/result.ts'
import { InstallInitFileNameGenerationBadLuck } from './install-errors.ts'
import { LAZY_PROGRESS_VERSION } from './progress.ts'
import type {
  ProgressRecord,
  ProgressBlock,
  ProgressBlockLazyReconstr,
  ProgressFile,
  ProgressFileLazyReconstr,
  ProgressLazyReconstr,
  ProgressObsoleteFile,
} from './progress.ts'

type NoNameLeft = TypeOf<typeof InstallInitFileNameGenerationBadLuck.codec>

const NAME_ATTEMPTS = 10_000

// These lists are cached for each record, because builds can have a hundred thousand files.
export const makeProgressToObsoleteFilesMemo = () =>
  memoize((progress: ProgressRecord): ProgressObsoleteFile[] => Object.values(progress.obsoleteFiles))

export const makeProgressToProgressFilesMemo = <P extends ProgressRecord = ProgressRecord>() =>
  memoize((progress: P) => {
    // `Object.values` takes twice as long for this many entries.
    const files = progress.files as Record<string, P['files'][string]>
    return Object.keys(files).map((filePath) => files[filePath]!)
  })

export const makeProgressFileToProgressBlocksMemo = <F extends ProgressFile = ProgressFile>() =>
  memoize((file: F) => Object.values(file.blocks) as F['blocks'][string][])

const allBlocksWritten = (blocks: readonly ProgressBlock[]): boolean => blocks.every(({ written }) => written)

const allFilesWritten = (files: readonly ProgressFile[]): boolean =>
  files.every((file) => allBlocksWritten(Object.values(file.blocks)))

const allBlocksReconstructed = (blocks: readonly ProgressBlockLazyReconstr[]): boolean =>
  blocks.every(({ reconstructed }) => reconstructed)

const allFilesReconstructed = (files: readonly ProgressFileLazyReconstr[]): boolean =>
  files.every((file) => allBlocksReconstructed(Object.values(file.blocks)))

export interface BlockTempFileNameRequest {
  originalFilePath: string
  postfix?: string
  /** The paths of the build's files, which temporary files must not use. */
  forbiddenFilePathSet: ReadonlySet<string>
}

/** Returns `path--postfix`, with a number added if the build has a file of that name. */
function generateBlockTempFileName({
  originalFilePath,
  postfix,
  forbiddenFilePathSet,
}: BlockTempFileNameRequest): Result<NoNameLeft, string> {
  const name = postfix === undefined ? `${originalFilePath}-` : `${originalFilePath}--${postfix}`
  if (!forbiddenFilePathSet.has(name)) return right(name)
  for (let attempt = 1; attempt < NAME_ATTEMPTS; attempt++) {
    if (!forbiddenFilePathSet.has(`${name}-${attempt}`)) return right(`${name}-${attempt}`)
  }
  return left(InstallInitFileNameGenerationBadLuck.make(null))
}

/** Converts an install of an older hub version so that it starts over: all blocks are marked as not written. */
function convertEagerReconstrProgressToEmptyLazyReconstrProgress(
  progress: ProgressRecord,
): Result<NoNameLeft, ProgressLazyReconstr> {
  const forbiddenFilePathSet = new Set(Object.keys(progress.files))
  const files: ProgressLazyReconstr['files'] = {}
  for (const [originalFilePath, { size, isDelta, blocks }] of Object.entries(progress.files)) {
    const emptyBlocks: ProgressFileLazyReconstr['blocks'] = {}
    for (const [postfix, block] of Object.entries(blocks)) {
      const name = generateBlockTempFileName({ originalFilePath, postfix, forbiddenFilePathSet })
      if (isLeft(name)) return name
      emptyBlocks[postfix] = {
        reconstructed: false,
        written: false,
        writtenBytes: 0,
        blockSize: block.blockSize,
        size: block.size,
        sourceIsRemote: block.sourceIsRemote,
        tempFileName: name.right,
      }
    }
    files[originalFilePath] = { tempFileName: null, committed: false, size, isDelta, blocks: emptyBlocks }
  }
  const { additionalExternalData, appVersion, buildId, obsoleteFiles, status } = progress
  return right({
    v: LAZY_PROGRESS_VERSION,
    additionalExternalData,
    appVersion,
    buildId,
    obsoleteFiles,
    status,
    files,
  })
}

export const ProgressHelper = {
  allBlocksWritten,
  allFilesWritten,
  allBlocksReconstructed,
  allFilesReconstructed,
  generateBlockTempFileName,
  convertEagerReconstrProgressToEmptyLazyReconstrProgress,
}

export const ProgressObsoleteFileHelper = {
  allObsoleteFilesRemoved: (files: readonly ProgressObsoleteFile[]): boolean =>
    files.every(({ removed }) => removed),
  /** Obsolete files that an unfinished install has not removed yet. The next install takes care of them. */
  remaining: ({ obsoleteFiles }: ProgressRecord): ProgressRecord['obsoleteFiles'] =>
    Object.fromEntries(Object.entries(obsoleteFiles).filter(([, { removed }]) => !removed)),
}
