import { rm } from 'node:fs/promises'

import { isRight, left, right } from '../../../shared/core/result.ts'
import type { Result } from '../../../shared/core/result.ts'
import type { NodePlatform } from '../../../shared/frame/platforms.ts'
import type { Control } from '../../../shared/installers/control.ts'
import type { UninstallRequest } from '../../../shared/installers/download-manager-channels.ts'
import { ControlRule } from '../../../shared/installers/download-rules.ts'
import type { Progress } from '../../../shared/installers/progress.ts'
import { log } from '../log.ts'
import { uninstall, UninstallController } from '../removal/uninstall.ts'
import { removeControl } from './controls.ts'
import { makeDownloadStateTree } from './download-states.ts'
import type { ManagerState } from './manager-state.ts'

const FOLDER_RETRIES = { maxRetries: 3, retryDelay: 3000 }

interface Begun {
  control: Control
  /** Settles once the build and its control are gone. */
  ended: Promise<void>
}

export function makeRemovals(state: ManagerState, platform: NodePlatform) {
  async function begin(request: UninstallRequest): Promise<Result<string, Begun>> {
    const { controlId } = request
    const refuse = (reason: string) => left(`Skip uninstall controlId: ${controlId}, ${reason}`)
    const tree = await makeDownloadStateTree(state, controlId)
    const { control } = tree.own
    const canUninstall = ControlRule.canUninstall(tree)
    if (!control || !canUninstall) return refuse(`ControlRule.canUninstall: ${canUninstall}`)
    const progress = await state.progressCache.load(control)
    if (!progress) return refuse('progress is empty')

    const controller = new UninstallController()
    const childIds = tree.children.map((child) => child.controlId)
    const work = async () => {
      await removeChildren(childIds, request)
      if (!request.isKeepBuildBinary) await removeBuild({ controller, control, progress }, request)
      state.events.uninstallation.emit('uninstalled', controlId)
    }
    const working = state.uninstallMap.run(controlId, controller, work)
    if (!working) return refuse('uninstalling is empty')
    const ended = working.then(() => {
      state.progressCache.clear(control)
      return removeControl(state, controlId)
    })
    return right({ control, ended })
  }

  async function removeChildren(childIds: string[], { isKeepBuildBinary }: UninstallRequest): Promise<void> {
    const begun = await Promise.all(childIds.map((controlId) => begin({ controlId, isKeepBuildBinary })))
    await Promise.all(begun.filter(isRight).map((child) => child.right.ended))
  }

  async function removeBuild(
    build: { controller: UninstallController; control: Control; progress: Progress },
    { isRemoveAll }: UninstallRequest,
  ): Promise<void> {
    const { control } = build
    await state.progressCache.endWrites(control)
    // DLC lies in its parent's folder and takes only its own files along.
    const isWholeFolder = !control.parentControlId && (isRemoveAll || platform === 'darwin')
    if (isWholeFolder) await rm(control.appDirectory, { recursive: true, force: true, ...FOLDER_RETRIES })
    else await uninstall(build)
  }

  return {
    /** Succeeds as soon as the removal has begun. */
    async uninstall(request: UninstallRequest): Promise<Result<unknown, Control>> {
      const { controlId } = request
      const logError = (error: unknown) => {
        const message = { info: 'uninstall catch error', error, controlId }
        log.error('uninstall', message)
      }
      try {
        const begun = await begin(request)
        if (begun._tag === 'Left') return begun
        begun.right.ended.catch(logError)
        return right(begun.right.control)
      } catch (error) {
        logError(error)
        return left(error)
      }
    },
  }
}
