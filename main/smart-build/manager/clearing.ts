/** Removes a build from its folder. The member's own files there are kept. */
import { existsSync } from 'node:fs'
import { lstat } from 'node:fs/promises'
import path from 'node:path'

import { isLeft, left, right, tryCatchAsync } from '../../../shared/core/result.ts'
import type { Result } from '../../../shared/core/result.ts'
import type { SmartBuildUninstall } from '../../../shared/installers/smart-build-channels.ts'
import type { SmartBuildControlBinding } from '../../../shared/installers/smart-build-stores.ts'
import { removeUnpackedBundle } from '../../build-downloader/launch/launch.ts'
import { removePatiently } from '../../files/remove-patiently.ts'
import { managerLog } from '../log.ts'
import { ToolExit } from '../tool/exit-codes.ts'
import { collectOutput } from '../tool/tool.ts'
import type { ExitCode } from '../tool/tool.ts'
import type { Drives } from './drives.ts'
import type { FolderRules } from './folder-rules.ts'
import { notInstalled } from './state.ts'
import type { SmartBuildManagerOptions, SmartBuildManagerState } from './state.ts'
import type { ToolRuns } from './tool-runs.ts'

export type Removed = Promise<Result<ExitCode, null>>
export type RemovalOptions = Pick<SmartBuildUninstall, 'isKeepBuildBinary' | 'isRemoveAll'>

interface ClearingRequest extends RemovalOptions {
  /** Called once nothing is left of the build. */
  forget(): void
}

export type Clearing = ReturnType<typeof makeClearing>

export function makeClearing(
  state: SmartBuildManagerState,
  options: SmartBuildManagerOptions,
  { toolRuns, folderRules, drives }: { toolRuns: ToolRuns; folderRules: FolderRules; drives: Drives },
) {
  const { clock, heldBuilds, smartBuildControlBindingMap: bindings } = options
  const tool = options.libsBindingsStore.nimbrelCLISmartBuildBinding

  /** Lets the tool remove what it has staged. The member's own files are kept. */
  async function removeStage(controlId: string, stageDir: string): Removed {
    const output = collectOutput()
    const run = tool.stageUninstallBuild({ pathStaging: stageDir, onStdout: output.add })
    // On a full disk, it may not be saved yet that the build is incomplete. The first removed files make room for
    // that.
    run.events.subscribe('output', () => void bindings.settled())
    const end = await run.endPromise
    await removeUnpackedBundle(stageDir)
    if (!isLeft(end)) return right(null)
    const message = ['uninstall catch error', { controlId, code: end.left, stageDir, output: output.text() }]
    managerLog.error('uninstall', message)
    return end
  }

  const removeFolder = (folder: string): Removed =>
    tryCatchAsync(
      () => removePatiently(folder, { clock }).then(() => null),
      (error) => {
        managerLog.error('uninstall', { error, folder })
        return null
      },
    )

  async function removeFiles(controlId: string, folder: string, isRemoveAll: boolean): Removed {
    if (!path.isAbsolute(folder) || !existsSync(folder)) {
      const message = 'Uninstall ignore, stageDir is not exist. Clean up control binding...'
      managerLog.debug('uninstall', message)
      return right(null)
    }
    // The tool knows only one build per folder, and would remove the files of the other.
    if (folderRules.isShared(folder, controlId)) return right(null)
    // If the folder is a link, only the link would be removed, and the build behind it would stay.
    const isLink = (await lstat(folder).catch(() => null))?.isSymbolicLink()
    if (!isRemoveAll || isLink) return removeStage(controlId, folder)
    if (await folderRules.ownsFolder(folder, controlId)) return removeFolder(folder)
    const message = `Only the build is removed from ${folder}, which may hold other files`
    managerLog.debug('uninstall', message)
    return removeStage(controlId, folder)
  }

  async function removeBuild(
    { id, pathStaging }: SmartBuildControlBinding,
    request: ClearingRequest,
  ): Removed {
    bindings.update({ id, ...notInstalled })
    // If the hub ends during the removal, the remaining files must not count as a playable build.
    await bindings.settled()
    // A stopped tool that was staging the build may write there until it has ended.
    await toolRuns.stoppedToolsEnded()
    const outcome = await removeFiles(id, pathStaging, request.isRemoveAll ?? false)
    // If the drive has been disconnected in the meantime, all files only seem to be gone.
    if (await drives.isAway(pathStaging)) return left(null)
    const isGone = !isLeft(outcome) || outcome.left === ToolExit.NOT_STAGED
    if (isGone) request.forget()
    else void heldBuilds.note({ controlId: id, folder: pathStaging })
    return outcome
  }

  async function keepFiles(request: ClearingRequest): Removed {
    await toolRuns.stoppedToolsEnded()
    request.forget()
    return right(null)
  }

  /** The build is known until nothing is left of it, so that the removal can be continued if the hub ends. */
  async function remove(binding: SmartBuildControlBinding | null, request: ClearingRequest): Removed {
    if (!binding) return right(null)
    if (request.isKeepBuildBinary) return keepFiles(request)
    return (await drives.isAway(binding.pathStaging)) ? left(null) : removeBuild(binding, request)
  }

  async function removeAndTell(controlId: string, request: ClearingRequest): Removed {
    // With its old path, the build would seem to be gone.
    await state.renamings.get(controlId)
    const outcome = await remove(bindings.getById(controlId), request)
    state.events.emit('uninstalled', controlId)
    return outcome
  }

  /** The removal is in `state.removals` until it has ended. */
  function clear(controlId: string, request: ClearingRequest): Removed {
    const removal = removeAndTell(controlId, request).finally(() => state.removals.delete(controlId))
    state.removals.set(controlId, removal)
    return removal
  }

  return {
    clear,
    /**
     * For a failed install, whose staged files would otherwise never be removed. The job must wait for this, so that
     * the next one finds the disk space free.
     */
    async giveUp(controlId: string): Promise<void> {
      const forget = () => state.forgetBuild(controlId)
      const folder = bindings.getById(controlId)?.pathStaging
      if (folder === undefined || !existsSync(folder)) forget()
      else await (state.removals.get(controlId) ?? clear(controlId, { forget }))
    },
  }
}
