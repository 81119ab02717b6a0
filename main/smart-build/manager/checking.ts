/** Verifies and repairs installed smart builds. */
import { isLeft } from '../../../shared/core/result.ts'
import type { Result } from '../../../shared/core/result.ts'
import type { VerifyRepairOutCombine } from '../../../shared/installers/tool-records.ts'
import { findLargestFile } from '../../files/folder-size.ts'
import { smartBuildLog } from '../log.ts'
import { ToolExit } from '../tool/exit-codes.ts'
import type { ToolJob } from '../tool/tool.ts'
import type { Download } from './downloading.ts'
import type { Drives } from './drives.ts'
import { folderRefused, toolError, toolHangs } from './failures.ts'
import type { FolderRules } from './folder-rules.ts'
import type { Job } from './jobs.ts'
import type { Stage } from './staging.ts'
import { notInstalled } from './state.ts'
import type { SmartBuildManagerOptions, SmartBuildManagerState } from './state.ts'
import type { ToolRuns } from './tool-runs.ts'

/**
 * The tool prints nothing while it reads a file, so it gets more time for large files. Slow drives read 20 MB per
 * second.
 */
const MOST_SILENT_MS = 5 * 60_000
const SLOWEST_BYTES_PER_MS = 20_000

interface CheckingWork {
  toolRuns: ToolRuns
  download: Download
  stage: Stage
  drives: Drives
  folderRules: Pick<FolderRules, 'isShared'>
}

export function makeChecking(
  state: SmartBuildManagerState,
  options: SmartBuildManagerOptions,
  { toolRuns, download, stage, drives, folderRules }: CheckingWork,
) {
  const { smartBuildControlBindingMap: bindings } = options
  const tool = options.libsBindingsStore.nimbrelCLISmartBuildBinding

  /** Null if the job was cancelled, or if the tool has hung. In the second case, the member is told. */
  async function runCheck<Failure>(
    job: Job,
    { step, folder }: { step: 'Verify' | 'Repair'; folder: string },
    begin: () => ToolJob<VerifyRepairOutCombine, Failure>,
  ): Promise<Result<Failure, 0> | null> {
    const event = step === 'Verify' ? 'verify' : 'repair'
    const tell = (progress: VerifyRepairOutCombine) =>
      state.events.emit(event, { controlId: job.key, progress })
    let hasHung = false
    const silenceMs = MOST_SILENT_MS + (await findLargestFile(folder)) / SLOWEST_BYTES_PER_MS
    const end = await toolRuns.run(job, begin, tell, { silenceMs, onHang: () => (hasHung = true) })
    if (!end || !hasHung) return end
    state.tellError(job.key, toolHangs(step))
    return null
  }

  /** The tool knows only one build of a folder, and a repair would replace the files of the other. */
  function isRefused(job: Job, step: 'Verify' | 'Repair', folder: string): boolean {
    const isShared = folderRules.isShared(folder, job.key)
    if (isShared) state.tellError(job.key, folderRefused(step))
    return isShared
  }

  async function repair(job: Job, { isRefreshed = true } = {}): Promise<void> {
    state.hold(state.repairMap, job)
    const binding = bindings.getById(job.key)
    const access = binding && (await toolRuns.getAccess(binding, { isRefreshed }))
    if (!access || (await drives.stopCheck(job, 'Repair'))) return
    if (isRefused(job, 'Repair', binding.pathStaging)) return
    const begin = () => tool.stageRepairBuild({ ...access, pathStaging: binding.pathStaging })
    const end = await runCheck(job, { step: 'Repair', folder: binding.pathStaging }, begin)
    if (!end) return
    if (!isLeft(end)) {
      bindings.update({ id: job.key, broken: false })
    } else if (!(await drives.stopCheck(job, 'Repair'))) {
      state.tellError(job.key, toolError('Repair', end.left))
    }
  }

  /**
   * For a folder in which the tool finds no build. Deletes nothing: the new build is written over whatever is there.
   */
  async function installAgain(job: Job): Promise<void> {
    smartBuildLog.debug('runVerify / stageDirInvalid', 'Stage dir invalid, run uninstall')
    const old = { ...bindings.getById(job.key) }
    const reset = bindings.update({ id: job.key, ...notInstalled })
    smartBuildLog.debug('runVerify / stageDirInvalid', [
      'Uninstall completed, run redownload',
      { old, reset },
    ])
    const isDownloaded = await download(job)
    state.release(state.verifyMap, job)
    if (isDownloaded) await stage(job)
  }

  async function verify(job: Job): Promise<void> {
    state.hold(state.verifyMap, job)
    const binding = bindings.getById(job.key)
    const access = binding && (await toolRuns.getAccess(binding))
    if (!access || (await drives.stopCheck(job, 'Verify'))) return
    if (isRefused(job, 'Verify', binding.pathStaging)) return
    const begin = () => tool.stageVerifyBuild({ ...access, pathStaging: binding.pathStaging })
    const end = await runCheck(job, { step: 'Verify', folder: binding.pathStaging }, begin)
    if (!end || !isLeft(end) || (await drives.stopCheck(job, 'Verify'))) return
    const { code, params } = end.left
    if (code === ToolExit.BUILD_DAMAGED) {
      bindings.update({ id: job.key, broken: true })
      return repair(job, { isRefreshed: false })
    }
    if (code === ToolExit.NOT_STAGED) return installAgain(job)
    const message = ['Verify error CLI', code, params]
    smartBuildLog.debug('runVerify', message)
    state.tellError(job.key, toolError('Verify', code))
  }

  return { verify, repair: (job: Job) => repair(job) }
}
