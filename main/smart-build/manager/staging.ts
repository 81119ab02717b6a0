/** The second step of an install: the tool builds the folder from its cache. */
import { isLeft } from '../../../shared/core/result.ts'
import { Retry } from '../../../shared/core/retry.ts'
import { SMARTBUILD_ERROR_CODE } from '../../../shared/installers/disk-check.ts'
import { smartBuildLog } from '../log.ts'
import { ToolExit } from '../tool/exit-codes.ts'
import { collectOutput } from '../tool/tool.ts'
import type { Clearing } from './clearing.ts'
import type { Download } from './downloading.ts'
import type { Drives } from './drives.ts'
import { folderRefused, logFailure, noSpace, toolError } from './failures.ts'
import type { FolderRules } from './folder-rules.ts'
import type { Job } from './jobs.ts'
import { notInstalled } from './state.ts'
import type { SmartBuildManagerOptions, SmartBuildManagerState } from './state.ts'
import type { ToolRuns } from './tool-runs.ts'

const MOST_NEW_DOWNLOADS = 2

export type Stage = ReturnType<typeof makeStaging>

interface StagingWork {
  toolRuns: ToolRuns
  download: Download
  folderRules: FolderRules
  clearing: Clearing
  drives: Drives
}

export function makeStaging(
  state: SmartBuildManagerState,
  options: SmartBuildManagerOptions,
  { toolRuns, download, folderRules, clearing, drives }: StagingWork,
) {
  const { smartBuildControlBindingMap: bindings } = options
  const tool = options.libsBindingsStore.nimbrelCLISmartBuildBinding
  /** How often each control was downloaded again since the hub has started, because its cache was unusable. */
  const newDownloads = new Map<string, number>()

  function finishStaging(job: Job): void {
    const { key: controlId } = job
    const binding = bindings.update({ id: controlId, staged: true, progress: null })
    state.release(state.stagingMap, job)
    // The build was uninstalled while it was being staged.
    if (!binding) return
    state.noteOperation(binding.operationId, 'BUILD COMPLETE')
    state.events.emit('installationFinish', { controlId })
  }

  /** True if the build should be downloaded again because its files in the cache are unusable. */
  function mayDownloadAgain(controlId: string): boolean {
    const retryCount = newDownloads.get(controlId) ?? 0
    if (retryCount >= MOST_NEW_DOWNLOADS) return false
    newDownloads.set(controlId, retryCount + 1)
    const message = ['Staging error 23, start redownload...', { retryCount, controlId }]
    smartBuildLog.error('runStaging', message)
    return bindings.update({ id: controlId, ...notInstalled }) !== null
  }

  async function tryStaging(job: Job): Promise<'download again' | 'ended'> {
    // Read again, because the download has added its operation's id.
    const binding = bindings.getById(job.key)
    const access = binding && (await toolRuns.getAccess(binding))
    const priority = await toolRuns.getPriorityState()
    if (!access) return 'ended'

    const { operationId, pathStaging } = binding
    const output = collectOutput()
    let isFinished = false
    const build = { ...access, pathStaging, operationId, priority, onStdout: output.add }
    const finish = () => {
      if (!isFinished) finishStaging(job)
      isFinished = true
    }
    const end = await toolRuns.run(
      job,
      () => tool.stageInstallBuild(build),
      (progress) => {
        state.events.emit('staging', { controlId: job.key, progress })
        if (progress.status === 'stage_finish') finish()
        return isFinished ? 'done' : null
      },
    )
    if (!end) return 'ended'
    // A build that was announced as installed stays installed, whatever the tool's exit code.
    if (isFinished || !isLeft(end) || end.left === ToolExit.ALSO_STAGED) {
      finish()
      return 'ended'
    }
    state.noteOperation(operationId, 'FAILED TO STAGING')
    if (await drives.pauseInstall(job, 'Staging')) {
      logFailure('runStaging', output, access.token)
      return 'ended'
    }
    if (end.left === SMARTBUILD_ERROR_CODE.CLI_UNAUTHORIZATION_SESSION) throw Retry
    if (end.left === ToolExit.MUST_DOWNLOAD_AGAIN && mayDownloadAgain(job.key)) return 'download again'
    state.tellError(job.key, output.hasFilledDisk() ? noSpace('Staging') : toolError('Staging', end.left))
    logFailure('runStaging', output, access.token)
    await clearing.giveUp(job.key)
    return 'ended'
  }

  /** Stages a downloaded build, and downloads it again if the cache turns out to be unusable. */
  async function stage(job: Job): Promise<void> {
    state.hold(state.stagingMap, job)
    const folder = bindings.getById(job.key)?.pathStaging
    if (folder !== undefined && !(await folderRules.emptied(folder, job.key))) {
      if (job.signal.aborted) return
      state.tellError(job.key, folderRefused())
      state.forgetBuild(job.key)
      return
    }
    if (await drives.pauseInstall(job, 'Staging')) return
    const outcome = await toolRuns.whileSessionIsRefused(job, () => tryStaging(job))
    if (outcome === 'download again' && (await download(job))) await stage(job)
  }

  return stage
}
