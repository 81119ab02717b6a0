/** Pausing and cancelling what runs for a build, uninstalling it, and moving its folder. */
import { existsSync } from 'node:fs'
import { rename } from 'node:fs/promises'
import path from 'node:path'

import { isLeft, left, right } from '../../../shared/core/result.ts'
import type { Result } from '../../../shared/core/result.ts'
import type { CancelProgress, SmartBuildUninstall } from '../../../shared/installers/smart-build-channels.ts'
import type { SmartBuildControlBinding } from '../../../shared/installers/smart-build-stores.ts'
import { fileLoggerMain } from '../../frame/logs/logs.ts'
import { removeWithRetries } from '../remove-folder.ts'
import { collectOutput } from '../tool/tool.ts'
import type { ExitCode } from '../tool/tool.ts'
import type { Jobs } from './jobs.ts'
import type { SmartBuildManagerOptions, SmartBuildState } from './state.ts'
import type { ToolRuns } from './tool-runs.ts'

const UNINSTALL = '[SmartBuildManager] / uninstall'

export function makeRemoval(
  state: SmartBuildState,
  options: SmartBuildManagerOptions,
  toolRuns: ToolRuns,
  jobs: Jobs,
) {
  const { clock, smartBuildControlBindingMap: bindings } = options
  const tool = options.libsBindingsStore.nimbrelCLISmartBuildBinding

  /** Removes what the tool has staged, and leaves the member's own files. */
  async function removeStage(controlId: string, stageDir: string): Promise<Result<ExitCode, null>> {
    const output = collectOutput()
    const run = tool.stageUninstallBuild({ pathStaging: stageDir, onStdout: output.add })
    const end = await run.endPromise
    if (!isLeft(end)) return right(null)
    const message = ['uninstall catch error', { controlId, code: end.left, stageDir, output: output.text() }]
    fileLoggerMain({ scope: UNINSTALL, type: 'error', message })
    return end
  }

  async function uninstall(request: SmartBuildUninstall): Promise<Result<ExitCode, null>> {
    const { controlId } = request
    const stageDir = path.resolve(request.stageDir)
    const { verifyMap, downloadSimpleMap, repairMap, events } = state
    if ([verifyMap, downloadSimpleMap, repairMap].some((lock) => lock.isLocked(controlId))) {
      fileLoggerMain({ scope: UNINSTALL, message: `Skip uninstall ${stageDir}` })
      return right(null)
    }
    bindings.remove(controlId)
    let outcome: Result<ExitCode, null> = right(null)
    if (!existsSync(stageDir)) {
      const message = 'Uninstall ignore, stageDir is not exist. Clean up control binding...'
      fileLoggerMain({ scope: UNINSTALL, message })
    } else if (!request.isKeepBuildBinary) {
      if (request.isRemoveAll) await removeWithRetries(stageDir, clock)
      else outcome = await removeStage(controlId, stageDir)
    }
    events.emit('uninstalled', controlId)
    return outcome
  }

  /** A staging that was broken off leaves half a build. Its tool writes there until it has shut down. */
  async function removeUnfinishedStage(controlId: string, stageDir: string) {
    await toolRuns.stoppedToolsEnded()
    const isWantedAgain = bindings.getById(controlId) !== null
    return isWantedAgain ? right(null) : uninstall({ controlId, stageDir })
  }

  return {
    uninstall,

    async cancelProgress(request: CancelProgress): Promise<Result<ExitCode, null>> {
      const { controlId, progress } = request
      const { pathStaging, operationId } = bindings.getById(controlId) ?? request.controlBinding
      state.noteOperation(operationId, progress ? 'CANCEL DOWNLOAD' : 'CANCEL STAGING')

      const waiting = jobs.queueMap.getLockedResource(controlId)
      const found = {
        queue: waiting !== undefined,
        download: state.downloadSimpleMap.isLocked(controlId),
        staging: state.stagingMap.isLocked(controlId),
        verify: state.verifyMap.isLocked(controlId),
        repair: state.repairMap.isLocked(controlId),
      }
      const isStaging = found.staging && !(progress && found.download)
      const isDownload = waiting?.todo === 'download' || found.download
      jobs.takeOut(controlId)

      if (!progress || isStaging) bindings.remove(controlId)
      else if (isDownload) bindings.update({ id: controlId, progress, paused: true })
      fileLoggerMain({
        scope: '[SmartBuildManager] / cancelProgress',
        message: { isPaused: progress !== null, ...found },
      })
      if (!isStaging) return right(null)
      const removal = removeUnfinishedStage(controlId, pathStaging)
      toolRuns.waitFor(removal)
      return removal
    },

    async renameFolder(renaming: {
      control: SmartBuildControlBinding
      name: string
    }): Promise<Result<unknown, null>> {
      const { control, name } = renaming
      try {
        await rename(control.pathStaging, name)
      } catch (thrown) {
        const { code, message } = thrown as NodeJS.ErrnoException
        return left({ code, message })
      }
      bindings.update({ ...control, pathStaging: name })
      return right(null)
    },
  }
}
