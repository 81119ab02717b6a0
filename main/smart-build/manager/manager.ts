/** Manages all smart builds with the maker's tool, one job at a time. */
import { randomUUID } from 'node:crypto'

import { isLeft, isRight, left, right } from '../../../shared/core/result.ts'
import type { Result } from '../../../shared/core/result.ts'
import type {
  AddDownloadJob,
  AddUpdateDownloadJob,
  SmartBuildState as ControlState,
} from '../../../shared/installers/smart-build-channels.ts'
import type { SmartBuildControlBinding } from '../../../shared/installers/smart-build-stores.ts'
import { managerLog } from '../log.ts'
import { findCacheFolder, makeCacheFolder } from '../cache/cache-folder.ts'
import { makeDiskChecks } from '../cache/disk-checks.ts'
import { makePurge, makePurgeSchedule } from '../cache/purge.ts'
import { makeChecking } from './checking.ts'
import { makeClearing } from './clearing.ts'
import { makeDownloading } from './downloading.ts'
import { makeDrives } from './drives.ts'
import { folderRefused } from './failures.ts'
import { makeFolderRules } from './folder-rules.ts'
import { makeJobs } from './jobs.ts'
import { makeSmartBuildLaunches } from './launches.ts'
import { makeRemoval } from './removal.ts'
import { finishRenaming, makeRenameFolder } from './rename-folder.ts'
import { makeStaging } from './staging.ts'
import { makeSmartBuildState, notInstalled } from './state.ts'
import type { SmartBuildManagerOptions } from './state.ts'
import { makeToolRuns } from './tool-runs.ts'

export type SmartBuildManager = Awaited<ReturnType<typeof makeSmartBuildManager>>

/** The binding of a build that is not on disk yet. */
const describeBuild = (job: AddDownloadJob | AddUpdateDownloadJob) => ({
  ...notInstalled,
  id: job.controlId,
  gameId: job.gameId,
  gameVersionId: job.gameVersionId,
  buildId: job.buildId,
  buildName: job.buildName,
  target: job.target,
  track: job.track ?? null,
})

/** Starts no installs by itself: the page resumes incomplete builds. */
export async function makeSmartBuildManager(options: SmartBuildManagerOptions) {
  const { clock, libsBindingsStore, smartBuildControlBindingMap: bindings } = options
  await finishRenaming(options)
  const stored = await findCacheFolder(options)
  const purgeLockId = randomUUID()
  const state = makeSmartBuildState(options, stored.path)
  const toolRuns = makeToolRuns(state, options)
  const drives = makeDrives(state, options)
  const diskChecks = makeDiskChecks(state, options, { toolRuns, drives })
  options.usedFolders.add(() =>
    bindings.getAll().map(({ id, pathStaging }) => ({ controlId: id, folder: pathStaging })),
  )
  const folderRules = makeFolderRules(state, options)
  const clearing = makeClearing(state, options, { toolRuns, folderRules, drives })
  const download = makeDownloading(state, options, { toolRuns, diskChecks, clearing, drives })
  const stage = makeStaging(state, options, { toolRuns, download, folderRules, clearing, drives })
  const checking = makeChecking(state, options, { toolRuns, download, stage, drives, folderRules })
  const purge = makePurge(state, options, toolRuns)
  const jobs = makeJobs({
    works: {
      async download(job) {
        if (await download(job, { checksDisks: job.hasWaited })) await stage(job)
      },
      verify: checking.verify,
      repair: checking.repair,
      purge: purge.purge,
    },
    canStart(key, todo) {
      if (key === purgeLockId) return true
      // A build that is being removed can only be installed again.
      return bindings.getById(key) !== null && (todo === 'download' || !state.removals.has(key))
    },
    // With the old path of a renamed folder, the tool would not find the build, and install it all again.
    changeOf: (key) => state.renamings.get(key),
    onChange: state.tellActivity,
    onEnd: state.releaseAll,
    onIdle: () => state.events.emit('processFinish', null),
  })
  const purgeSchedule = makePurgeSchedule({ state, options, purge, jobs, purgeLockId })
  const { finishMove, ...cache } = makeCacheFolder(state, options, { toolRuns, diskChecks, drives, jobs })
  if (stored.movedFrom) finishMove(stored.movedFrom)
  const { followGamesOfEarlierHub, ...launches } = makeSmartBuildLaunches(state, options)
  await followGamesOfEarlierHub()
  const { uninstall, cancelProgress } = makeRemoval(state, options, { clearing, drives, jobs })

  /** The question before quitting has promised the member that downloads are paused. */
  function pauseDownloads(): void {
    for (const [id, { todo }] of jobs.queueMap.mapLock) {
      if (todo === 'download') state.pauseBuild(id)
    }
    for (const id of state.downloadSimpleMap.mapLock.keys()) state.pauseBuild(id)
  }

  return {
    state,
    ...launches,
    uninstall,
    cancelProgress,
    renameFolder: makeRenameFolder(state, options, { jobs, folderRules }),
    getPreDownloadInfo: diskChecks.getPreDownloadInfo,
    checkIsAvailableDiskSpace: diskChecks.checkIsAvailableDiskSpace,
    ...cache,
    ...purgeSchedule,
    isProcessRunning: state.isAnyJobRunning,
    /** The controls whose jobs are running or waiting. */
    getRunningJobs: (): string[] => [...jobs.progressMap.mapLock.keys(), ...jobs.queueMap.mapLock.keys()],
    generateControlId: (): string => randomUUID(),

    makeDownloadState(controlId: string): ControlState {
      const onqueue = jobs.queueMap.isLocked(controlId)
      if (onqueue) {
        const running = [...jobs.progressMap.mapLock.keys()]
        const message = ['in queue...', controlId, jobs.queueMap.getLockedResource(controlId), running]
        managerLog.debug('makeDownloadState', message)
      }
      return {
        controlId,
        onqueue,
        downloading: state.downloadSimpleMap.isLocked(controlId),
        staging: state.stagingMap.isLocked(controlId),
        verify: state.verifyMap.isLocked(controlId),
        repair: state.repairMap.isLocked(controlId),
        // An uninstall does not make a smart build busy.
        uninstalling: false,
        isRunning: state.executingMap.isLocked(controlId),
        isRunningMultiInstance: state.executingMultiInstance.includes(controlId),
        localCacheAvailability: !state.cache.isMoving,
      }
    },

    addDownloadJob(job: AddDownloadJob): void {
      const { controlId, installDir } = job
      if (!folderRules.mayTake(installDir, controlId)) {
        state.tellError(controlId, folderRefused())
        if (!bindings.getById(controlId)) state.forgetBuild(controlId)
        return
      }
      const binding = {
        ...describeBuild(job),
        pathStaging: installDir,
        latestDownloadDate: clock.now(),
        autoDownload: job.isAutoUpdate ?? false,
      }
      const isNew = bindings.add(binding)
      if (!isNew && state.removals.has(controlId)) bindings.update(binding)
      jobs.add(controlId, 'download')
    },

    /**
     * Also resumes a paused download. Fails without changing anything if the build is unknown, the folder is in use,
     * or its drive is disconnected.
     */
    async addUpdateDownloadJob(job: AddUpdateDownloadJob): Promise<Result<null, SmartBuildControlBinding>> {
      const { controlId, exactPathStaging: folder } = job
      if (await drives.isAway(folder)) return left(null)
      const known = bindings.getById(controlId)
      const isFree =
        known?.pathStaging === folder
          ? !folderRules.isShared(folder, controlId)
          : folderRules.mayTake(folder, controlId)
      if (!isFree) return left(null)
      const updated = bindings.update({
        ...describeBuild(job),
        pathStaging: folder,
        progress: job.progress ?? null,
        latestDownloadDate: job.switchBuild && known ? known.latestDownloadDate : clock.now(),
      })
      if (!updated) return left(null)
      jobs.add(controlId, 'download')
      return right(updated)
    },
    addVerifyJob: (controlId: string): void => jobs.add(controlId, 'verify'),
    addRepairJob: (controlId: string): void => jobs.add(controlId, 'repair'),

    /**
     * Packs the tool's diagnostics of these operations into a file and returns its path. Does not wait for running
     * jobs.
     */
    async getActiveDiagnostic(operationIds: readonly string[]): Promise<string | null> {
      const tool = libsBindingsStore.nimbrelCLISmartBuildBinding
      const run = tool.getActiveDiagnostic({ id: operationIds })
      let packed: string | null = null
      run.events.subscribe('message', (message) => {
        if (isRight(message)) packed = message.right.compressed_diagnostic_path
      })
      return isLeft(await run.endPromise) ? null : packed
    },

    /**
     * Call this before the hub ends. Pauses downloads, and leaves all other builds as they are, so that they can be
     * continued.
     */
    async stop(): Promise<void> {
      purgeSchedule.stopMaximumSchedulerManagement()
      diskChecks.stopQueries()
      pauseDownloads()
      jobs.stopAll()
      await toolRuns.endStoppedTools()
    },
  }
}
