/** The one owner of smart builds: it drives the maker's tool, one job at a time. */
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

/** A build of which nothing is there yet. */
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

/** Starts nothing by itself: builds that are not complete wait for the page to go on with them. */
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
      // What is being removed can only be reinstalled.
      return bindings.getById(key) !== null && (todo === 'download' || !state.removals.has(key))
    },
    // Under its old name, the tool would find nothing of a build, and install all of it again.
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

  /** The question before a quit has promised it. */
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
    /** The controls whose jobs run or wait. */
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
        // Uninstalling does not keep a build busy.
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
     * Also resumes a paused download. Fails, and changes nothing, for a build that the hub does not know, for a folder in
     * use, and while its drive is away.
     */
    async addUpdateDownloadJob(job: AddUpdateDownloadJob): Promise<Result<null, SmartBuildControlBinding>> {
      const { controlId, exactPathStaging: folder } = job
      if (await drives.isAway(folder)) return left(null)
      const known = bindings.getById(controlId)
      if (known?.pathStaging !== folder && !folderRules.mayTake(folder, controlId)) return left(null)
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

    /** Packs the tool's diagnostics of these operations, beside whatever else runs. */
    async getActiveDiagnostic(operationIds: readonly string[]): Promise<string | null> {
      const tool = libsBindingsStore.nimbrelCLISmartBuildBinding
      const run = tool.getActiveDiagnostic({ id: operationIds })
      let packed: string | null = null
      run.events.subscribe('message', (message) => {
        if (isRight(message)) packed = message.right.compressed_diagnostic_path
      })
      return isLeft(await run.endPromise) ? null : packed
    },

    /** For the end of the hub. Downloads are paused, and every other build stays as it is, to be gone on with. */
    async stop(): Promise<void> {
      purgeSchedule.stopMaximumSchedulerManagement()
      diskChecks.stopQueries()
      pauseDownloads()
      jobs.stopAll()
      await toolRuns.endStoppedTools()
    },
  }
}
