/**
 * The two steps of every install: prepare, which saves what has to be done, and apply, which does it and can be
 * repeated.
 */
import { setImmediate } from 'node:timers/promises'

import { BuildInfoV2ManifestCodec } from '../../../shared/api/build-info/records.ts'
import type { BuildInfoManifest, BuildInfoV2Manifest } from '../../../shared/api/build-info/records.ts'
import { DAY_MS } from '../../../shared/core/clock.ts'
import { isLeft } from '../../../shared/core/result.ts'
import type { Control } from '../../../shared/installers/control.ts'
import type { DataSource, DataSourceV2 } from '../../../shared/installers/data-source.ts'
import { InstallInitUnknownError } from '../../../shared/installers/install-errors.ts'
import type { InstallMode } from '../../../shared/installers/install-mode.ts'
import { ProgressHelper, ProgressObsoleteFileHelper } from '../../../shared/installers/progress-helpers.ts'
import { isLazyProgress } from '../../../shared/installers/progress.ts'
import type { ProgressRecord, ProgressLazyReconstr } from '../../../shared/installers/progress.ts'
import { beginTurn } from '../../../shared/core/turns.ts'
import { removeFilesByManifest, removeFilesByProgress } from '../removal/remove-files.ts'
import {
  loadDataSource,
  loadManifest,
  removeRecords,
  syncDataSource,
  syncManifest,
} from '../stores/control-files.ts'
import { applyDataSourceV2 } from './apply.ts'
import { hardSync } from './install-controller.ts'
import type { InstallController } from './install-controller.ts'
import { readLocalNames } from './local-names.ts'
import { findManifestFault } from './manifest-check.ts'
import { findPathOutside } from './manifest-diff.ts'
import { prepareInstallV2 } from './prepare.ts'
import type { PreparedInstall } from './prepare.ts'
import { hasMixedLayout, planWholeRefetch } from './refetch.ts'
import { removeStagedFiles } from './staged-files.ts'

export interface InitInstallRequest {
  controller: InstallController
  control: Control
  manifest: BuildInfoManifest
  installMode: InstallMode
  isRepair?: boolean | undefined
  additionalData?: Record<string, string> | undefined
}

/**
 * Null if it failed and the error was emitted on the controller. Throws "unsupported" for a manifest of version 1,
 * before anything on disk is changed.
 */
export async function initInstall(request: InitInstallRequest): Promise<PreparedInstall | null> {
  const { control, controller, manifest } = request
  if (!BuildInfoV2ManifestCodec.is(manifest)) throw new Error('unsupported')
  // The lists of a large build take long to process, so other work may run in between, such as replies to the page.
  await setImmediate()
  const fault = await findManifestFault(control.appDirectory, manifest.files, controller.params.platform)
  if (fault !== null) {
    controller.emit('error', InstallInitUnknownError.make(`The manifest ${fault}`))
    return null
  }
  try {
    await preInitInstallModeHandler(request)
    return await initInstallV2({ ...request, manifest })
  } catch (thrown) {
    controller.emit('error', InstallInitUnknownError.make(String(thrown)))
    return null
  }
}

/** Removes the existing build before a clean install. Throws if the install must not begin. */
export async function preInitInstallModeHandler({
  control,
  controller,
  manifest,
  installMode,
}: InitInstallRequest): Promise<void> {
  if (installMode.t !== 'CLEANINSTALL') return
  const isActive = () => controller.isActive()
  const stored = await controller.progressCache.load(control)
  if (stored) {
    const { status } = stored
    stored.status = 'broken'
    // If the hub ends during the removal, the remaining files must not count as an installed build.
    if (!(await hardSync(controller, { progress: stored, control }))) {
      stored.status = status
      throw new Error('The state of the install could not be saved')
    }
    const onProgressFileRemoved = () => controller.emit('sync', { progress: stored, control })
    const params = { isActive, keepsLinks: true, onProgressFileRemoved }
    await removeFilesByProgress({ control, progress: stored, params })
  }
  const { mayExist } = await readLocalNames(control.appDirectory, controller.params.platform)
  const turn = beginTurn()
  for (const file of manifest.files) {
    if (turn.isOver()) await turn.next()
    if (!mayExist(file.path)) continue
    await removeFilesByManifest({ control, manifest, params: { isActive, keepsLinks: true } })
    return
  }
}

export async function initInstallV2({
  control,
  controller,
  manifest,
  installMode,
  isRepair,
  additionalData,
}: InitInstallRequest & { manifest: BuildInfoV2Manifest }): Promise<PreparedInstall | null> {
  controller.logger.log(['prepareInstallStart'])
  const { value: existing } = await loadManifest(control)
  const stored = await controller.progressCache.load(control)
  if (stored) await removeLeftovers(control, stored)
  const prepared = await prepareInstallV2(controller, {
    appDirectory: control.appDirectory,
    manifest,
    existingManifest: BuildInfoV2ManifestCodec.is(existing) ? existing : null,
    installedPaths: stored
      ? [...Object.keys(stored.files), ...Object.keys(ProgressObsoleteFileHelper.remaining(stored))]
      : [],
    verification:
      stored && isFreshlyVerified(stored, manifest, controller.params.clock.now()) ? stored : null,
    diffCache: installMode.t === 'WITHDIFFCACHE' ? installMode.diff : null,
    isRepair,
    additionalData,
  })
  if (!prepared) return null
  const { progress, dataSource } = prepared
  await controller.listBlocks(progress)
  const isSaved =
    !(await syncManifest(control, manifest)).error &&
    !(await syncDataSource(control, dataSource)).error &&
    (await hardSync(controller, { progress, control }))
  if (!isSaved) {
    controller.emit('error', InstallInitUnknownError.make('The state of the install could not be saved'))
    // Nothing else would ever clean up the records of a new control.
    if (!stored) await removeRecords(control).catch(() => {})
    return null
  }
  controller.logger.log(['prepareInstallEnd'])
  return prepared
}

/**
 * Older results are not used: a disk that has damaged one file may damage others later, without changing their dates.
 */
function isFreshlyVerified(
  { buildId, verifiedMs = -Infinity }: ProgressRecord,
  manifest: BuildInfoV2Manifest,
  nowMs: number,
): boolean {
  const ageMs = nowMs - verifiedMs
  return buildId === manifest.buildId && ageMs >= 0 && ageMs < DAY_MS
}

/**
 * Removes the blocks that an unfinished install has staged. They are useless for the next install and for a verified
 * build.
 */
export async function removeLeftovers(control: Control, stored: ProgressRecord): Promise<void> {
  if (!isLazyProgress(stored) || (await findStoredPathOutside(control, stored)) !== null) return
  const turn = beginTurn()
  for (const filePath of Object.keys(stored.files)) {
    if (turn.isOver()) await turn.next()
    const file = stored.files[filePath]!
    if (!file.committed) await removeStagedFiles(control.appDirectory, filePath, file)
  }
}

export interface ResumeInstallRequest {
  controller: InstallController
  control: Control
  progressFromStorage: ProgressRecord
  /** Null for an install that is resumed. Its data source is then read from its file. */
  dataSourceFromStorage: DataSource | null
}

export async function resumeInstall({
  control,
  controller,
  progressFromStorage,
  dataSourceFromStorage,
}: ResumeInstallRequest): Promise<{ error: unknown }> {
  const markBroken = () => {
    progressFromStorage.status = 'broken'
    controller.emit('sync', { progress: progressFromStorage, control })
  }
  try {
    const isResumed = dataSourceFromStorage === null
    const { value, error } = isResumed
      ? await loadDataSource(control)
      : { value: dataSourceFromStorage, error: null }
    if (!value) markBroken()
    else
      await resumeInstallV2({
        control,
        controller,
        progress: progressFromStorage,
        dataSource: value,
        isResumed,
      })
    return { error }
  } catch (error) {
    return { error }
  }
}

interface ApplyStoredRequest {
  controller: InstallController
  control: Control
  progress: ProgressRecord
  dataSource: DataSourceV2
  isResumed: boolean
}

export async function resumeInstallV2({
  control,
  controller,
  progress: stored,
  dataSource,
  isResumed,
}: ApplyStoredRequest): Promise<void> {
  controller.logger.log(['applyDataSourceStart'])
  const outside = isResumed ? await findStoredPathOutside(control, stored) : null
  if (outside !== null) {
    stored.status = 'broken'
    const message = `The stored state names a file outside the folder of the build: ${JSON.stringify(outside)}`
    controller.emit('error', InstallInitUnknownError.make(message))
    await hardSync(controller, { progress: stored, control })
    return
  }
  // Files are written from here on. If the hub crashes, it must know at its next start where they are.
  const areSaved = await Promise.all(controller.emit('syncControl', control))
  if (!isResumed && areSaved.includes(false)) {
    controller.emit('error', InstallInitUnknownError.make('The place of the build could not be saved'))
    return
  }
  const progress = isLazyProgress(stored) ? stored : await startAfresh(controller, control, stored)
  if (!progress) return
  if (isResumed) await untangleLayouts(control, progress)
  await controller.listBlocks(progress)

  const { appDirectory } = control
  await applyDataSourceV2(controller, { control, appDirectory, progress, dataSource, isResumed })
  await hardSync(controller, { progress, control })
  if (progress.status === 'installed') controller.finished()
  controller.logger.log(['applyDataSourceEnd'])
}

/**
 * Records of older versions do not list staged blocks, so their install starts from the beginning. Null if it was
 * stopped or failed.
 */
async function startAfresh(
  controller: InstallController,
  control: Control,
  stored: ProgressRecord,
): Promise<ProgressLazyReconstr | null> {
  const progress = ProgressHelper.convertEagerReconstrProgressToEmptyLazyReconstrProgress(stored)
  if (isLeft(progress)) {
    controller.emit('error', progress.left)
    return null
  }
  // Files without blocks were already right, so they are kept. The removal works on a copy, because it empties the
  // record that it gets and the stored one is still needed.
  const rebuilt = Object.entries(stored.files).filter(([, { blocks }]) => Object.keys(blocks).length > 0)
  const removable = structuredClone({ ...stored, files: Object.fromEntries(rebuilt) })
  const isRemoved = await removeFilesByProgress({
    control,
    progress: removable,
    params: { isActive: () => controller.isActive() },
  })
  return isRemoved ? progress.right : null
}

async function untangleLayouts({ appDirectory }: Control, { files }: ProgressLazyReconstr): Promise<void> {
  const turn = beginTurn()
  for (const filePath of Object.keys(files)) {
    if (turn.isOver()) await turn.next()
    const file = files[filePath]!
    if (file.committed || !hasMixedLayout(filePath, file)) continue
    await planWholeRefetch(appDirectory, filePath, file)
  }
}

const findStoredPathOutside = ({ appDirectory }: Control, progress: ProgressRecord): Promise<string | null> =>
  findPathOutside(appDirectory, storedPaths(progress))

function* storedPaths(progress: ProgressRecord): Generator<string> {
  for (const filePath of Object.keys(progress.files)) {
    const { tempFileName } = progress.files[filePath]!
    yield filePath
    if (tempFileName) yield tempFileName
    if (!isLazyProgress(progress)) continue
    for (const block of Object.values(progress.files[filePath]!.blocks)) {
      if (block.tempFileName !== filePath) yield block.tempFileName
    }
  }
}
