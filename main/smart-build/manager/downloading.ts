/** The first step of an install: the tool downloads the build into its cache. */
import { isLeft } from '../../../shared/core/result.ts'
import { Retry } from '../../../shared/core/retry.ts'
import { SMARTBUILD_ERROR_CODE } from '../../../shared/installers/disk-check.ts'
import type { CheckAvailableDiskSpace } from '../../../shared/installers/disk-check.ts'
import type { SmartBuildControlBinding } from '../../../shared/installers/smart-build-stores.ts'
import type { DownloadOutCombine } from '../../../shared/installers/tool-records.ts'
import type { DiskChecks } from '../cache/disk-checks.ts'
import { collectOutput } from '../tool/tool.ts'
import type { Clearing } from './clearing.ts'
import type { Drives } from './drives.ts'
import { logFailure, noSpace, toolError } from './failures.ts'
import type { Job } from './jobs.ts'
import type { SmartBuildManagerOptions, SmartBuildManagerState } from './state.ts'
import type { ToolRuns } from './tool-runs.ts'

/** Without this delay, the page would replace the message about a migration before anybody could read it. */
const MIGRATION_NOTICE_MS = 1000

export type Download = ReturnType<typeof makeDownloading>

interface DownloadWork {
  toolRuns: ToolRuns
  diskChecks: DiskChecks
  clearing: Clearing
  drives: Drives
}

export function makeDownloading(
  state: SmartBuildManagerState,
  options: SmartBuildManagerOptions,
  { toolRuns, diskChecks, clearing, drives }: DownloadWork,
) {
  const { clock, smartBuildControlBindingMap: bindings } = options
  const tool = options.libsBindingsStore.nimbrelCLISmartBuildBinding

  function tellDownload({ key: controlId, signal }: Job, progress: DownloadOutCombine): void {
    const { current_byte, total_byte, current, total } = progress
    if (current_byte !== undefined && total_byte !== undefined) {
      const counts = { current_byte, total_byte, current_files: current, total_files: total }
      state.downloadProgress.set(controlId, counts)
    }
    const tell = () => {
      if (!signal.aborted) state.events.emit('download', { controlId, progress })
    }
    if (progress.status === 'migration_start') clock.after(MIGRATION_NOTICE_MS, tell)
    else tell()
  }

  function noteNewOperation(binding: SmartBuildControlBinding, operationId: string): void {
    const { track, gameId, gameVersionId, buildId, buildName } = binding
    options.smartBuildOperationDiagnosticMap.add({
      operationId,
      track,
      gameId,
      gameVersionId,
      buildId,
      buildName,
      status: 'DOWNLOADING',
      timestamp: clock.now(),
    })
    bindings.update({ id: binding.id, operationId })
  }

  /**
   * Only for downloads that were queued or started automatically. When the member clicks, the page has just checked
   * the disks itself.
   */
  async function findLackOfSpace(build: SmartBuildControlBinding): Promise<CheckAvailableDiskSpace[] | null> {
    const disks = await diskChecks.checkBeforeDownload({
      stagingPath: build.pathStaging,
      selectedBuildId: build.buildId,
      selectedGameId: build.gameId,
      buildSize: 0,
    })
    return disks.some((disk) => disk.isInsufficient) ? disks : null
  }

  /** True once the build is in the cache. */
  async function download(job: Job, { checksDisks = false } = {}): Promise<boolean> {
    const { key: id } = job
    const asked = bindings.getById(id)
    if (!asked) return false
    state.hold(state.downloadSimpleMap, job)
    diskChecks.stopQueries()
    // The tool has not worked on this build yet.
    const isNew = asked.operationId === null
    if (await drives.pauseInstall(job, 'Download', { isNew })) return false
    const lack = checksDisks || asked.autoDownload ? await findLackOfSpace(asked) : null
    if (job.signal.aborted) return false
    if (lack) {
      state.tellError(id, noSpace('Download', lack))
      await clearing.giveUp(id)
      return false
    }
    const isDownloaded = await toolRuns.whileSessionIsRefused(job, () => tryDownload(job))
    state.release(state.downloadSimpleMap, job)
    return isDownloaded === true && bindings.update({ id, downloaded: true, progress: null }) !== null
  }

  async function tryDownload(job: Job): Promise<boolean> {
    const { key: id } = job
    const binding = bindings.getById(id)
    const access = binding && (await toolRuns.getAccess(binding))
    const priority = await toolRuns.getPriorityState()
    if (!access) return false

    const output = collectOutput()
    const begin = () => {
      const started = tool.downloadBuild({ ...access, priority, onStdout: output.add })
      started.eventsOperation.subscribe('message', ({ operation_id }) => {
        if (!job.signal.aborted) noteNewOperation(binding, operation_id)
      })
      return started
    }
    const end = await toolRuns.run(job, begin, (progress) => tellDownload(job, progress))
    if (!end) return false
    if (!isLeft(end)) return true
    const { left: code } = end
    if (await drives.pauseInstall(job, 'Download')) {
      logFailure('runDownload', output, access.token)
      return false
    }
    const isFull = output.hasFilledDisk()
    state.tellError(id, isFull ? noSpace('Download') : toolError('Download', code))
    logFailure('runDownload', output, access.token)
    if (code === SMARTBUILD_ERROR_CODE.CLI_UNAUTHORIZATION_SESSION && !isFull) throw Retry
    state.noteOperation(bindings.getById(id)?.operationId, 'FAILED TO DOWNLOAD')
    await clearing.giveUp(id)
    return false
  }

  return download
}
