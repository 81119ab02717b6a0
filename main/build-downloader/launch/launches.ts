/** Starts installed builds. A build may run several times, but only its first session can be aborted. */
import { chmod } from 'node:fs/promises'

import { left, right } from '../../../shared/core/result.ts'
import type { Result } from '../../../shared/core/result.ts'
import type { SpawnerErrorRecord, SubprocessLog } from '../../../shared/frame/game-process.ts'
import type { NodePlatform } from '../../../shared/frame/platforms.ts'
import type { Control } from '../../../shared/installers/control.ts'
import type { ExecuteRequest } from '../../../shared/installers/download-manager-channels.ts'
import { ControlRule } from '../../../shared/installers/download-rules.ts'
import { playingLogger } from '../../frame/logs/logs.ts'
import { resolveInside, withOwnSeparators } from '../../files/inside.ts'
import type { Spawner } from '../../processes/spawner.ts'
import type { DownloadStates } from '../manager/download-states.ts'
import type { ManagerEvents } from '../manager/manager-events.ts'
import type { ProgressCache } from '../stores/progress-cache.ts'
import { followEarlierGame, followGame } from './follow-session.ts'
import type { RunningGames } from './follow-session.ts'
import { findMacEntryPoint } from './mac-bundles.ts'
import type { RunMacTool } from './mac-bundles.ts'
import type { RememberedGames, RunningGame } from './running-games.ts'
import { SpawnController } from './spawn-controller.ts'

export interface LaunchOptions {
  platform: NodePlatform
  spawner: Spawner
  /** Also reads what games print, to find out why a game fails. */
  isVerbose: boolean
  runMacTool?: RunMacTool
}

export interface Launches {
  execute(request: ExecuteRequest): Promise<Result<string | null | SpawnerErrorRecord, { pid: number }>>
  /** Ends the first session only. */
  abortExecution(request: { controlId: string }): Result<null, null>
  isBuildRunning(): boolean
  /** For the start of the hub: if it was killed before, its games may still be running. */
  followGamesOfEarlierHub(): Promise<void>
}

interface LaunchesParts {
  games: RunningGames
  remembered: RememberedGames
  events: Pick<ManagerEvents, 'subprocessLog' | 'arbitraryActivityChange'>
  states: Pick<DownloadStates, 'makeDownloadStateTree'>
  progressCache: Pick<ProgressCache, 'load'>
  markBroken(controlId: string): Promise<unknown>
}

export function makeLaunches(parts: LaunchesParts, options: LaunchOptions): Launches {
  const { games, remembered, events, states, progressCache, markBroken } = parts
  const { platform, spawner, isVerbose, runMacTool } = options

  function makeSpawnController(controlId: string): SpawnController {
    const controller = new SpawnController(controlId)
    controller.subscribe('log', (log: SubprocessLog) => {
      playingLogger({ controlId, message: log })
      events.subprocessLog.emit('log', { log, controlId })
    })
    return controller
  }

  async function reportMissingFile({ controlId }: Control): Promise<void> {
    await markBroken(controlId)
    events.arbitraryActivityChange.emit('change', { controlId })
  }

  async function prepareOnMac(control: Control, entryPoint: string): Promise<string> {
    const { appDirectory } = control
    const files = Object.keys((await progressCache.load(control))?.files ?? {})
    const ships = (bundle: string) => files.some((file) => file.startsWith(`${bundle}/`))
    const program = await findMacEntryPoint({ appDirectory, entryPoint, ships }, runMacTool)
    for (const file of files) if (IS_MAC_PROGRAM.test(file)) await makeExecutable(control, file)
    return program
  }

  const logEnd = ({ controlId }: SpawnController) => playingLogger({ controlId, message: 'session finish' })

  function followEarlier(game: RunningGame): void {
    const controller = makeSpawnController(game.controlId)
    void followEarlierGame(parts, controller, game).then(() => logEnd(controller))
  }

  return {
    async execute({ controlId, entryPoint: given, envVars, launchArguments }) {
      const tree = await states.makeDownloadStateTree(controlId)
      const { control } = tree.own
      if (!control || !ControlRule.canExecute(tree)) {
        return left(`Can not execute, downloadStateTree: ${JSON.stringify(tree)}`)
      }
      // DLC cannot be started on its own.
      if ('parentControlId' in control) return left(null)

      const controller = makeSpawnController(controlId)
      const entryPoint = withOwnSeparators(given, platform)
      const newEntryPoint = platform === 'darwin' ? await prepareOnMac(control, entryPoint) : entryPoint
      playingLogger({ controlId, message: { info: 'session start', newEntryPoint } })

      if (platform === 'linux') await makeExecutable(control, newEntryPoint)
      const started = await spawner.spawn({
        controller,
        control,
        entryPoint: newEntryPoint,
        env: envVars,
        args: launchArguments,
        stdio: isVerbose && !games.executingMap.isLocked(controlId) ? 'pipe' : 'ignore',
      })
      if (started._tag === 'Left') {
        if (started.left.load.data.type === 'missingFile') await reportMissingFile(control)
        return started
      }
      void followGame(parts, controller, started.right).then(() => logEnd(controller))
      return right({ pid: started.right.pid })
    },

    abortExecution({ controlId }) {
      const controller = games.executingMap.getLockedResource(controlId)
      controller?.abort()
      return controller ? right(null) : left(null)
    },

    isBuildRunning: () => games.executingMultiInstance.length > 0,

    async followGamesOfEarlierHub() {
      for (const game of await remembered.findRunning()) followEarlier(game)
    },
  }
}

/** Matches the programs of an application, and of applications inside it. */
const IS_MAC_PROGRAM = /\.app\/(.+\/)?Contents\/MacOS\//

/** Manifests contain no file modes, so an installed program is not executable at first. */
async function makeExecutable({ appDirectory }: Control, entryPoint: string): Promise<void> {
  const program = resolveInside(appDirectory, entryPoint)
  if (program) await chmod(program, 0o755).catch(() => {})
}
