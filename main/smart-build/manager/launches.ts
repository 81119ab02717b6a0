/** Starts installed smart builds. */
import path from 'node:path'

import { left, right } from '../../../shared/core/result.ts'
import type { Result } from '../../../shared/core/result.ts'
import type { SpawnerErrorRecord } from '../../../shared/frame/game-process.ts'
import type { ExecuteRequest } from '../../../shared/installers/smart-build-channels.ts'
import {
  findMacEntryPoint,
  followEarlierGame,
  followGame,
  makeRememberedGames,
  SpawnController,
} from '../../build-downloader/launch/launch.ts'
import type { MacBuild, RunMacTool } from '../../build-downloader/launch/launch.ts'
import { withOwnSeparators } from '../../files/inside.ts'
import { playingLogger } from '../../frame/logs/logs.ts'
import type { SmartBuildManagerOptions, SmartBuildManagerState } from './state.ts'

/**
 * If the build's archive contains no application, its folder is opened instead, so that the member can look for one.
 */
export async function findMacProgram(build: MacBuild, runMacTool?: RunMacTool): Promise<MacBuild> {
  const { appDirectory } = build
  const found = await findMacEntryPoint(build, runMacTool)
  const isStillPacked = /\.(zip|dmg)$/.test(found)
  return isStillPacked
    ? { appDirectory: path.dirname(appDirectory), entryPoint: path.basename(appDirectory) }
    : { appDirectory, entryPoint: found }
}

export function makeSmartBuildLaunches(state: SmartBuildManagerState, options: SmartBuildManagerOptions) {
  const {
    clock,
    isVerbose,
    localCacheDir,
    platform,
    smartBuildControlBindingMap: bindings,
    spawner,
  } = options
  const file = path.join(localCacheDir.getDownloadManagerDataDir(), 'dbRunningSmartBuilds.json')
  const remembered = makeRememberedGames({ file, platform, clock })
  const following = { games: state, remembered }

  return {
    async execute({
      controlId,
      entryPoint,
      envVars,
      launchArguments,
    }: ExecuteRequest): Promise<Result<null | SpawnerErrorRecord, { pid: number }>> {
      const controller = new SpawnController(controlId)
      await state.renamings.get(controlId)
      const binding = bindings.getById(controlId)
      if (!binding) return left(null)
      controller.subscribe('log', (message) => {
        playingLogger({ controlId, message })
        state.events.emit('subprocessLog', { controlId, message })
      })
      playingLogger({ controlId, message: 'session start' })

      const { buildId, pathStaging } = binding
      const asked = { appDirectory: pathStaging, entryPoint: withOwnSeparators(entryPoint, platform) }
      const program = platform === 'darwin' ? await findMacProgram(asked) : asked
      const started = await spawner.spawn({
        controller,
        control: { controlId, appDirectory: program.appDirectory },
        entryPoint: program.entryPoint,
        env: envVars,
        args: launchArguments,
        stdio: isVerbose && !state.executingMap.isLocked(controlId) ? 'pipe' : 'ignore',
      })
      if (started._tag === 'Left') {
        const message = { info: 'Play error', pathStaging, controlId, buildId, error: started.left }
        playingLogger({ controlId, message })
        return started
      }
      void followGame(following, controller, started.right).then(() =>
        playingLogger({ controlId, message: 'session end' }),
      )
      return right({ pid: started.right.pid })
    },
    abortExecution({ controlId }: { controlId: string }): Result<null, null> {
      const controller = state.executingMap.getLockedResource(controlId)
      controller?.abort()
      return controller ? right(null) : left(null)
    },
    /** For the start of the hub: if it was killed before, its games may still be running. */
    async followGamesOfEarlierHub(): Promise<void> {
      for (const game of await remembered.findRunning()) {
        void followEarlierGame(following, new SpawnController(game.controlId), game)
      }
    },
    isBuildRunning: (): boolean => state.executingMultiInstance.length > 0,
  }
}
