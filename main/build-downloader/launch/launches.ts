/** Playing installed builds. A build may run several times; its first session is the one that can be aborted. */
import { chmod } from 'node:fs/promises'

import { left, right } from '../../../shared/core/result.ts'
import type { Result } from '../../../shared/core/result.ts'
import type { SpawnerErrorRecord, SubprocessLog } from '../../../shared/frame/game-process.ts'
import type { NodePlatform } from '../../../shared/frame/platforms.ts'
import type { Control } from '../../../shared/installers/control.ts'
import type { ExecuteRequest } from '../../../shared/installers/download-manager-channels.ts'
import { ControlRule } from '../../../shared/installers/download-rules.ts'
import { playingLogger } from '../../frame/logs/logs.ts'
import { resolveInside } from '../../files/inside.ts'
import type { Spawner } from '../../processes/spawner.ts'
import { markBroken } from '../manager/controls.ts'
import { makeDownloadStateTree } from '../manager/download-states.ts'
import type { ManagerState } from '../manager/manager-state.ts'
import { followSession } from './follow-session.ts'
import { findMacEntryPoint } from './mac-bundles.ts'
import type { RunMacTool } from './mac-bundles.ts'
import { SpawnController } from './spawn-controller.ts'

export interface LaunchOptions {
  platform: NodePlatform
  spawner: Spawner
  /** Reads what games print, for whoever looks into a game that fails. */
  isVerbose: boolean
  runMacTool?: RunMacTool
}

export function makeLaunches(
  state: ManagerState,
  { platform, spawner, isVerbose, runMacTool }: LaunchOptions,
) {
  function makeSpawnController(controlId: string): SpawnController {
    const controller = new SpawnController(controlId)
    controller.subscribe('log', (log: SubprocessLog) => {
      playingLogger({ controlId, message: log })
      state.events.subprocessLog.emit('log', { log, controlId })
    })
    return controller
  }

  async function reportMissingFile({ controlId }: Control): Promise<void> {
    await markBroken(state, controlId)
    state.events.arbitraryActivityChange.emit('change', { controlId })
  }

  return {
    async execute({
      controlId,
      entryPoint,
      envVars,
      launchArguments,
    }: ExecuteRequest): Promise<Result<string | null | SpawnerErrorRecord, { pid: number | undefined }>> {
      const tree = await makeDownloadStateTree(state, controlId)
      const { control } = tree.own
      if (!control || !ControlRule.canExecute(tree)) {
        return left(`Can not execute, downloadStateTree: ${JSON.stringify(tree)}`)
      }
      // DLC is no game of its own.
      if ('parentControlId' in control) return left(null)

      const controller = makeSpawnController(controlId)
      const newEntryPoint =
        platform === 'darwin'
          ? await findMacEntryPoint(control.appDirectory, entryPoint, runMacTool)
          : entryPoint
      playingLogger({ controlId, message: { info: 'session start', newEntryPoint } })

      if (platform === 'linux') await makeExecutable(control.appDirectory, newEntryPoint)
      const started = spawner.spawn({
        controller,
        control,
        entryPoint: newEntryPoint,
        env: envVars,
        args: launchArguments,
        stdio: isVerbose && !state.executingMap.isLocked(controlId) ? 'pipe' : 'ignore',
      })
      if (started._tag === 'Left') {
        if (started.left.load.data.type === 'missingFile') await reportMissingFile(control)
        return started
      }
      void followSession(state, controller, started.right).then(() =>
        playingLogger({ controlId, message: 'session finish' }),
      )
      return right({ pid: started.right.pid })
    },

    /** Ends the first session only. */
    abortExecution({ controlId }: { controlId: string }): Result<null, null> {
      const controller = state.executingMap.getLockedResource(controlId)
      controller?.abort()
      return controller ? right(null) : left(null)
    },

    isBuildRunning: (): boolean => state.executingMap.mapLock.size > 0,
  }
}

/** Manifests know nothing of file modes, so a program arrives as a file like any other. */
async function makeExecutable(appDirectory: string, entryPoint: string): Promise<void> {
  const program = resolveInside(appDirectory, entryPoint)
  if (program) await chmod(program, 0o755).catch(() => {})
}
