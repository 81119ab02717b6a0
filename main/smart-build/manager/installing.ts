/** Installing and updating a smart build: the tool downloads it into its cache, and stages it from there. */
import { Retry, withRetry } from '../../../shared/core/retry.ts'
import { isLeft } from '../../../shared/core/result.ts'
import { SMARTBUILD_ERROR_CODE } from '../../../shared/installers/disk-check.ts'
import type { CheckAvailableDiskSpace } from '../../../shared/installers/disk-check.ts'
import type { SmartBuildError } from '../../../shared/installers/smart-build-channels.ts'
import type { DownloadOutCombine } from '../../../shared/installers/tool-records.ts'
import { fileLoggerMain } from '../../frame/logs/logs.ts'
import type { SmartBuildControlBinding } from '../../../shared/installers/smart-build-stores.ts'
import type { DiskChecks } from '../cache/disk-checks.ts'
import { collectOutput, hideSecrets, IOPriority } from '../tool/tool.ts'
import type { CollectedOutput, ExitCode } from '../tool/tool.ts'
import type { Job } from './jobs.ts'
import type { SmartBuildManagerOptions, SmartBuildState } from './state.ts'
import type { ToolRuns } from './tool-runs.ts'

const { CLI_UNAUTHORIZATION_SESSION, HUB_INSUFFICIENT_DISK } = SMARTBUILD_ERROR_CODE
const PATH_TOO_LONG = 5
const ALSO_STAGED = 21
const MUST_DOWNLOAD_AGAIN = 23
const MOST_NEW_DOWNLOADS = 2

const REFUSED_AGAIN_PAUSE_MS = 8000

/** The page shows the phases one after another, and a migration would pass unseen. */
const MIGRATION_NOTICE_MS = 1000

/** As if nothing of the build were there, so that it is downloaded and staged from the beginning. */
export const notInstalled = {
  downloaded: false,
  staged: false,
  broken: false,
  paused: false,
  operationId: null,
  progress: null,
}

const noSpace = (
  job: SmartBuildError['job'],
  availableDiskSpace?: CheckAvailableDiskSpace[],
): SmartBuildError => ({
  job,
  code: String(HUB_INSUFFICIENT_DISK),
  text: 'Insufficient space',
  ...(availableDiskSpace && { availableDiskSpace }),
})

export type Installing = ReturnType<typeof makeInstalling>

export function makeInstalling(
  state: SmartBuildState,
  options: SmartBuildManagerOptions,
  toolRuns: ToolRuns,
  diskChecks: DiskChecks,
) {
  const { clock, platform, smartBuildControlBindingMap: bindings } = options
  const tool = options.libsBindingsStore.nimbrelCLISmartBuildBinding
  /** How often each control was downloaded again because its cache was no good, for as long as the hub runs. */
  const newDownloads = new Map<string, number>()

  /** On macOS the tool knows no priority. */
  async function getPriorityState(): Promise<string | null> {
    if (platform === 'darwin') return null
    return IOPriority[(await state.readSettings())?.smartBuildDownloadPriority ?? 'high']
  }

  /** Every attempt begins with a new session: the second at once, and the later ones after a pause. */
  const whileSessionIsRefused = <T>({ signal }: Job, attempt: () => Promise<T>) =>
    withRetry(async () => (signal.aborted ? null : attempt()), {
      clock,
      signal,
      backoff: (attempts) => (attempts === 1 ? 0 : REFUSED_AGAIN_PAUSE_MS),
    })

  function logFailure(step: string, output: CollectedOutput, token: string): void {
    const scope = `[smartBuildManager] / ${step}`
    fileLoggerMain({ scope, type: 'error', message: ['Error CLI', hideSecrets(output.text(), [token])] })
  }

  function tellDownload({ key: controlId, signal }: Job, progress: DownloadOutCombine): void {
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

  /** Only what was started without the member looking: at a click the page has checked the disks itself. */
  async function findLackOfSpace(build: SmartBuildControlBinding): Promise<CheckAvailableDiskSpace[] | null> {
    const disks = await diskChecks.checkIsAvailableDiskSpace({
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
    const lack = checksDisks || asked.autoDownload ? await findLackOfSpace(asked) : null
    if (job.signal.aborted) return false
    if (lack) {
      state.tellError(id, noSpace('Download', lack))
      state.forgetBuild(id)
      return false
    }
    const isDownloaded = await whileSessionIsRefused(job, () => tryDownload(job))
    return isDownloaded === true && bindings.update({ id, downloaded: true, progress: null }) !== null
  }

  async function tryDownload(job: Job): Promise<boolean> {
    const { key: id } = job
    const binding = bindings.getById(id)
    const access = binding && (await toolRuns.getAccess(binding))
    const priority = await getPriorityState()
    if (!access) return false

    const output = collectOutput()
    const begin = () => {
      diskChecks.stopQueries()
      const started = tool.downloadBuild({ ...access, priority, onStdout: output.add })
      started.eventsOperation.subscribe('message', ({ operation_id }) => {
        if (!job.signal.aborted) noteNewOperation(binding, operation_id)
      })
      state.hold(state.downloadSimpleMap, job)
      return started
    }
    const end = await toolRuns.run(job, begin, (progress) => tellDownload(job, progress))
    if (!end) return false
    if (!isLeft(end)) {
      state.release(state.downloadSimpleMap, job)
      return true
    }
    const { left: code } = end
    const isFull = code !== null && output.hasFilledDisk()
    // Whoever ended the tool with a signal knows of it.
    if (code !== null) {
      state.tellError(
        id,
        isFull ? noSpace('Download') : { job: 'Download', code: String(code), text: 'Error CLI' },
      )
      logFailure('runDownload', output, access.token)
    }
    if (code === CLI_UNAUTHORIZATION_SESSION && !isFull) throw Retry
    state.noteOperation(bindings.getById(id)?.operationId, 'FAILED TO DOWNLOAD')
    state.forgetBuild(id)
    return false
  }

  function finishStaging(job: Job): void {
    const { key: controlId } = job
    const binding = bindings.update({ id: controlId, staged: true, progress: null })
    state.release(state.stagingMap, job)
    // It was uninstalled while it was being staged.
    if (!binding) return
    state.noteOperation(binding.operationId, 'BUILD COMPLETE')
    state.events.emit('installationFinish', { controlId })
  }

  function failStaging(job: Job, code: ExitCode, output: CollectedOutput, token: string): void {
    state.forgetBuild(job.key)
    const text = code === PATH_TOO_LONG ? 'Error, pathname exceed 260 char' : 'Error CLI'
    state.tellError(
      job.key,
      output.hasFilledDisk() ? noSpace('Staging') : { job: 'Staging', code: String(code), text },
    )
    logFailure('runStaging', output, token)
  }

  /** True when what the cache holds is no good, and the build is to be downloaded again. */
  function mayDownloadAgain(controlId: string): boolean {
    const retryCount = newDownloads.get(controlId) ?? 0
    if (retryCount >= MOST_NEW_DOWNLOADS) return false
    newDownloads.set(controlId, retryCount + 1)
    const message = ['Staging error 23, start redownload...', { retryCount, controlId }]
    fileLoggerMain({ scope: '[smartBuildManager] / runStaging', type: 'error', message })
    return bindings.update({ id: controlId, ...notInstalled }) !== null
  }

  async function tryStaging(job: Job): Promise<'download again' | 'ended'> {
    // Read again: the download has left its operation's id there.
    const binding = bindings.getById(job.key)
    const access = binding && (await toolRuns.getAccess(binding))
    const priority = await getPriorityState()
    if (!access) return 'ended'

    const { operationId, pathStaging } = binding
    const output = collectOutput()
    let isFinished = false
    const begin = () => {
      const build = { ...access, pathStaging, operationId, priority, onStdout: output.add }
      const started = tool.stageInstallBuild(build)
      state.hold(state.stagingMap, job)
      return started
    }
    const finish = () => {
      if (!isFinished) finishStaging(job)
      isFinished = true
    }
    const end = await toolRuns.run(job, begin, (progress) => {
      state.events.emit('staging', { controlId: job.key, progress })
      if (progress.status === 'stage_finish') finish()
    })
    if (!end) return 'ended'
    if (!isLeft(end) || end.left === ALSO_STAGED) {
      finish()
      return 'ended'
    }
    state.noteOperation(operationId, 'FAILED TO STAGING')
    if (end.left === CLI_UNAUTHORIZATION_SESSION) throw Retry
    if (end.left === MUST_DOWNLOAD_AGAIN && mayDownloadAgain(job.key)) return 'download again'
    failStaging(job, end.left, output, access.token)
    return 'ended'
  }

  /** Stages what was downloaded, and downloads it anew when the cache turns out to be no good. */
  async function stage(job: Job): Promise<void> {
    const outcome = await whileSessionIsRefused(job, () => tryStaging(job))
    if (outcome === 'download again' && (await download(job))) await stage(job)
  }

  return {
    download,
    stage,
    async install(job: Job): Promise<void> {
      if (await download(job, { checksDisks: job.hasWaited })) await stage(job)
    },
  }
}
