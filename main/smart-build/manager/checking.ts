/** Checking an installed smart build, and putting right what is wrong with it. */
import { isLeft } from '../../../shared/core/result.ts'
import { log } from '../log.ts'
import { ToolExit } from '../tool/exit-codes.ts'
import type { Download } from './downloading.ts'
import type { Drives } from './drives.ts'
import { toolError } from './failures.ts'
import type { Job } from './jobs.ts'
import type { Stage } from './staging.ts'
import { notInstalled } from './state.ts'
import type { SmartBuildManagerOptions, SmartBuildState } from './state.ts'
import type { ToolRuns } from './tool-runs.ts'

interface CheckingWork {
  toolRuns: ToolRuns
  download: Download
  stage: Stage
  drives: Drives
}

export function makeChecking(
  state: SmartBuildState,
  options: SmartBuildManagerOptions,
  { toolRuns, download, stage, drives }: CheckingWork,
) {
  const { smartBuildControlBindingMap: bindings } = options
  const tool = options.libsBindingsStore.nimbrelCLISmartBuildBinding

  async function repair(job: Job, { isRefreshed = true } = {}): Promise<void> {
    state.hold(state.repairMap, job)
    const binding = bindings.getById(job.key)
    const access = binding && (await toolRuns.getAccess(binding, { isRefreshed }))
    if (!access || (await drives.stopCheck(job, 'Repair'))) return
    const begin = () => tool.stageRepairBuild({ ...access, pathStaging: binding.pathStaging })
    const end = await toolRuns.run(job, begin, (progress) =>
      state.events.emit('repair', { controlId: job.key, progress }),
    )
    if (!end) return
    if (!isLeft(end)) {
      bindings.update({ id: job.key, broken: false })
    } else if (!(await drives.stopCheck(job, 'Repair'))) {
      state.tellError(job.key, toolError('Repair', end.left))
    }
  }

  /** The folder holds something else, or nothing. Nothing is deleted: the new build is written over it. */
  async function installAgain(job: Job): Promise<void> {
    log.debug('runVerify / stageDirInvalid', 'Stage dir invalid, run uninstall')
    const old = { ...bindings.getById(job.key) }
    const reset = bindings.update({ id: job.key, ...notInstalled })
    log.debug('runVerify / stageDirInvalid', ['Uninstall completed, run redownload', { old, reset }])
    const isDownloaded = await download(job)
    state.release(state.verifyMap, job)
    if (isDownloaded) await stage(job)
  }

  async function verify(job: Job): Promise<void> {
    state.hold(state.verifyMap, job)
    const binding = bindings.getById(job.key)
    const access = binding && (await toolRuns.getAccess(binding))
    if (!access || (await drives.stopCheck(job, 'Verify'))) return
    const begin = () => tool.stageVerifyBuild({ ...access, pathStaging: binding.pathStaging })
    const end = await toolRuns.run(job, begin, (progress) =>
      state.events.emit('verify', { controlId: job.key, progress }),
    )
    if (!end || !isLeft(end) || (await drives.stopCheck(job, 'Verify'))) return
    const { code, params } = end.left
    if (code === ToolExit.BUILD_DAMAGED) {
      bindings.update({ id: job.key, broken: true })
      return repair(job, { isRefreshed: false })
    }
    if (code === ToolExit.NOT_STAGED) return installAgain(job)
    const message = ['Verify error CLI', code, params]
    log.debug('runVerify', message)
    state.tellError(job.key, toolError('Verify', code))
  }

  return { verify, repair: (job: Job) => repair(job) }
}
