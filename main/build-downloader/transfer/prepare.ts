/** Finds out, file by file, which bytes of the new build have to be downloaded. */
import { mkdir } from 'node:fs/promises'
import path from 'node:path'

import type {
  BuildInfoV2File,
  BuildInfoV2Manifest,
  DiffCache,
} from '../../../shared/api/build-info/records.ts'
import type { ErrorRecord } from '../../../shared/core/errors.ts'
import { isLeft, isRight, left, right, rightOrNull } from '../../../shared/core/result.ts'
import type { Result } from '../../../shared/core/result.ts'
import type { DataSourceV2, DataSourceV2BlockDiff } from '../../../shared/installers/data-source.ts'
import { FileAccessErrorHelper } from '../../../shared/installers/file-access-error.ts'
import {
  BuildInfoDifferErrors,
  InstallInitUnableToEnsureDir,
  InstallInitUnknownError,
  PatchStopInterrupt,
} from '../../../shared/installers/install-errors.ts'
import { LAZY_PROGRESS_VERSION } from '../../../shared/installers/progress.ts'
import type {
  ProgressRecord,
  ProgressFile,
  ProgressLazyReconstr,
} from '../../../shared/installers/progress.ts'
import { beginTurn } from '../../../shared/core/turns.ts'
import {
  BlockIdGenerator,
  coversFile,
  DataSourceV2ZsyncBlockDiffhelper,
  joinNeighbours,
  makeBlockDiffV2,
  makeBlockSpanSetV2ForEmptyFile,
  normalizeBlockSpanSet,
} from './block-spans.ts'
import type { BlockSpanSet } from './block-spans.ts'
import { lookInside, mustResolveInside, tryLstat } from './bounded-files.ts'
import { lastChangeOf } from './checksums.ts'
import { makeDiffCacheReader } from './diff-cache.ts'
import type { InstallController } from './install-controller.ts'
import { layOutFile } from './layout.ts'
import type { LayoutRequest } from './layout.ts'
import { findNewFilePathsFromManifestDiffSet, listObsoletePaths } from './manifest-diff.ts'
import { readLocalNames } from './local-names.ts'
import { startAhead } from './start-ahead.ts'
import { listStagedNames } from './staged-files.ts'

/** How many files are checked for size and checksum in advance, while earlier ones are still being compared. */
const INSPECTED_AHEAD = 8

/**
 * After hanging this often, the differ is not started again. It would probably hang with all other files, too, and
 * each time costs minutes.
 */
const MOST_HANGS = 3

const { Cancelled } = BuildInfoDifferErrors

export interface PrepareRequest {
  appDirectory: string
  manifest: BuildInfoV2Manifest
  existingManifest: BuildInfoV2Manifest | null
  /** Paths in the last progress record, whose files may still be on disk. */
  installedPaths?: readonly string[]
  /**
   * The result of a recent verification of the same build. Files that have not changed since need not be read again.
   */
  verification?: ProgressRecord | null
  diffCache: DiffCache | null
  isRepair?: boolean | undefined
  additionalData?: Record<string, string> | undefined
}

export interface PreparedInstall {
  progress: ProgressLazyReconstr
  dataSource: DataSourceV2
}

/** Null if it failed and the error was emitted on the controller. */
export async function prepareInstallV2(
  controller: InstallController,
  request: PrepareRequest,
): Promise<PreparedInstall | null> {
  try {
    const prepared = await prepare(controller, request)
    if (isRight(prepared)) return prepared.right
    controller.emit('error', prepared.left)
  } catch (thrown) {
    controller.emit('error', InstallInitUnknownError.make(String(thrown)))
  }
  return null
}

async function prepare(
  controller: InstallController,
  request: PrepareRequest,
): Promise<Result<ErrorRecord, PreparedInstall>> {
  const { appDirectory, manifest, verification } = request
  if (!controller.isActive()) return left(PatchStopInterrupt.make(null))
  try {
    await mkdir(appDirectory, { recursive: true })
  } catch (thrown) {
    return left(InstallInitUnableToEnsureDir.make(FileAccessErrorHelper.fromUnknownError(thrown)))
  }

  const dataSource: DataSourceV2 = { buildInfoVersion: '2', baseUrls: manifest.baseUrls, files: [] }
  const progress = beginProgress(request, await listObsoletePaths(request, controller.params.platform))
  const ids = new BlockIdGenerator()
  const takenNames = new Set<string>()
  const turn = beginTurn()
  for (const file of manifest.files) {
    if (turn.isOver()) await turn.next()
    takenNames.add(file.path)
  }
  const chooseSpans = makeSpanChooser(controller, request)
  const localNames = await readLocalNames(appDirectory, controller.params.platform)
  const inspections = startAhead(manifest.files, INSPECTED_AHEAD, async (file) =>
    localNames.mayExist(file.path)
      ? inspectLocalFile(controller, appDirectory, file, verification?.files[file.path])
      : NO_LOCAL_FILE,
  )
  let done = 0
  for await (const [file, localFile] of inspections) {
    if (!controller.isActive()) return left(PatchStopInterrupt.make(null))
    const spans = await chooseSpans(file, localFile)
    if (!controller.isActive()) return left(PatchStopInterrupt.make(null))
    const blocks = spans ? makeBlockDiffV2(spans, ids) : []
    const laidOut = await layOut(appDirectory, { file, blocks, isUpToDate: spans === null, takenNames })
    if (isLeft(laidOut)) return laidOut
    progress.files[file.path] = laidOut.right
    const { uuid, checksum, filesize } = file
    const diffFilesize = sumRemoteBytes(blocks)
    dataSource.files.push({ uuid, checksum, path: file.path, blocks, filesize, diffFilesize })
    done += 1
    controller.emit('preparing', { done, all: manifest.files.length })
    // Files that need no disk access would otherwise block the event loop.
    if (turn.isOver()) await turn.next()
  }
  return right({ progress, dataSource })
}

function beginProgress(
  { manifest, isRepair, additionalData }: PrepareRequest,
  obsoletePaths: readonly string[],
): ProgressLazyReconstr {
  return {
    v: LAZY_PROGRESS_VERSION,
    // The build was complete before, so a cancelled repair must not delete it.
    status: isRepair ? 'repairing' : 'installing',
    files: {},
    appVersion: manifest.displayVersion,
    buildId: manifest.buildId,
    obsoleteFiles: Object.fromEntries(obsoletePaths.map((filePath) => [filePath, { removed: false }])),
    ...(additionalData && { additionalExternalData: additionalData }),
  }
}

type LayoutOnDisk = Omit<LayoutRequest, 'takenNames'> & { takenNames: Set<string> }

/**
 * Chooses unused names for the temporary files. An existing file of that name would be lost, or its bytes be taken for
 * those of the new file.
 */
async function layOut(appDirectory: string, request: LayoutOnDisk): Promise<ReturnType<typeof layOutFile>> {
  for (;;) {
    const laidOut = layOutFile(request)
    if (isLeft(laidOut)) return laidOut
    let isFree = true
    for (const name of listStagedNames(request.file.path, laidOut.right)) {
      if (!(await tryLstat(path.resolve(appDirectory, name)))) continue
      request.takenNames.add(name)
      isFree = false
    }
    if (isFree) return laidOut
  }
}

const sumRemoteBytes = (blocks: readonly DataSourceV2BlockDiff[]): number =>
  blocks.reduce(
    (bytes, block) =>
      block.remoteSource ? bytes + DataSourceV2ZsyncBlockDiffhelper.totalBytes(block) : bytes,
    0,
  )

interface LocalFile {
  /** Null if there is no file. */
  size: number | null
  /** True if its content is known to be that of the new file. Not checked where the size decides. */
  isRight: boolean
}

const NO_LOCAL_FILE: LocalFile = { size: null, isRight: false }

async function inspectLocalFile(
  { params, signal }: InstallController,
  appDirectory: string,
  { path: filePath, filesize, checksum }: BuildInfoV2File,
  known: ProgressFile | undefined,
): Promise<LocalFile> {
  const file = mustResolveInside(appDirectory, filePath)
  const found = await lookInside(appDirectory, file)
  if (!found?.isFile()) return NO_LOCAL_FILE
  // A file of a different size cannot be right, so it need not be read.
  if (found.size !== filesize || filesize === 0) return { size: found.size, isRight: false }
  if (known?.committed === false) return { size: found.size, isRight: false }
  if (known?.rightSinceMs === lastChangeOf(found)) return { size: found.size, isRight: true }
  const sum = await params.checksums.digest(file, { signal })
  return { size: found.size, isRight: isRight(sum) && sum.right.digest === checksum }
}

/**
 * Returns null for a file that is already right. Without any spans, the file only has to be created or cut to its new
 * length.
 */
function makeSpanChooser(
  controller: InstallController,
  { appDirectory, manifest, existingManifest, diffCache }: PrepareRequest,
) {
  const { params, signal } = controller
  const readDiffCache =
    diffCache && makeDiffCacheReader(diffCache, { fetch: params.fetch, clock: params.clock, signal })
  let hangs = 0
  const newPaths = diffCache && findNewFilePathsFromManifestDiffSet(existingManifest, manifest)

  return async (file: BuildInfoV2File, localFile: LocalFile): Promise<BlockSpanSet | null> => {
    const isChanged = localFile.size !== null && newPaths?.has(file.path) === false
    const cached = isChanged ? await readDiffCache?.(file.path) : null
    if (cached && coversFile(cached, file.filesize)) return tidy(cached)
    if (file.filesize === 0) {
      return localFile.size === 0 ? null : { missingBlockSpans: [], foundBlockSpans: [] }
    }
    if (!localFile.size) return makeBlockSpanSetV2ForEmptyFile(file)
    if (localFile.isRight) return null
    if (hangs === MOST_HANGS) return makeBlockSpanSetV2ForEmptyFile(file)
    const compared = await compare(controller, manifest, file, path.resolve(appDirectory, file.path))
    if (isLeft(compared) && Cancelled.codec.is(compared.left)) hangs += 1
    const spans = rightOrNull(compared)
    return spans && coversFile(spans, file.filesize) ? tidy(spans) : makeBlockSpanSetV2ForEmptyFile(file)
  }
}

const tidy = ({ missingBlockSpans, foundBlockSpans }: BlockSpanSet): BlockSpanSet =>
  normalizeBlockSpanSet({
    missingBlockSpans: joinNeighbours(missingBlockSpans),
    foundBlockSpans: joinNeighbours(foundBlockSpans),
  })

/** If the differ fails, the whole file is downloaded. The install continues. */
async function compare(
  controller: InstallController,
  { baseUrls }: BuildInfoV2Manifest,
  { uuid, zsyncFile }: BuildInfoV2File,
  filePath: string,
): Promise<Result<unknown, BlockSpanSet>> {
  const summaryFileURL = URL.parse(zsyncFile.uuid, baseUrls[0])?.href
  const referenceFileURL = URL.parse(uuid, baseUrls[0])?.href
  if (!summaryFileURL || !referenceFileURL || controller.signal.aborted) return left(null)
  const differ = controller.params.libsBindingsStore.cloneDiffer()
  const stop = () => void differ.controller.emit('stop', null)
  controller.signal.addEventListener('abort', stop, { once: true })
  try {
    return await differ.diff({ filePath, summaryFileURL, referenceFileURL })
  } finally {
    controller.signal.removeEventListener('abort', stop)
  }
}
