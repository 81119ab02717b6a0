/**
 * Starts installed games. A game keeps running when the hub's console closes, and does not keep the hub's event loop
 * alive, but it ends when the hub quits.
 */
import { existsSync } from 'node:fs'
import type { Socket } from 'node:net'
import path from 'node:path'
import type { Readable } from 'node:stream'

import { BaseAppEvent } from '../../shared/core/events.ts'
import type { Unsubscribe } from '../../shared/core/events.ts'
import { isLeft, left, right } from '../../shared/core/result.ts'
import type { Result } from '../../shared/core/result.ts'
import { makeSpawnerError, SpawnerErrorTypes } from '../../shared/frame/game-process.ts'
import type { SpawnerErrorRecord, SubprocessLog } from '../../shared/frame/game-process.ts'
import type { NodePlatform } from '../../shared/frame/platforms.ts'
import { resolveInside } from '../files/inside.ts'
import { GAME_PATIENCE_MS } from './end-process-tree.ts'
import { startProgram } from './start-program.ts'
import type { ProgramEnd, StartedProgram } from './start-program.ts'

/** Gets the start, output and end of a launched game. Aborting `abortController` ends the game. */
export interface LaunchController {
  readonly abortController: AbortController
  emitStart(payload: { playing: boolean }): void
  emit(event: 'log', entry: SubprocessLog): unknown
}

export interface GameLaunch<Control extends { appDirectory: string }> {
  controller: LaunchController
  control: Control
  /** Relative to `control.appDirectory`. */
  entryPoint: string
  /** The game's whole environment: nothing is inherited from the hub. */
  env: Record<string, string | undefined>
  args: readonly string[]
  stdio?: 'pipe' | 'ignore'
}

export interface StartedGame {
  sessionEndPromise: Promise<ProgramEnd>
  pid: number
  /** The executable that the system runs: the command shell for a batch file, and "open" on macOS. */
  program?: string
}

export interface Spawner {
  readonly events: BaseAppEvent<{ spawn: null; error: SpawnerErrorRecord }>
  spawn<Control extends { appDirectory: string }>(
    launch: GameLaunch<Control>,
  ): Promise<Result<SpawnerErrorRecord, StartedGame>>
}

interface SpawnerOptions {
  platform: NodePlatform
  /** Registers a step that runs when the hub quits. */
  onStop(step: () => unknown, options: { endsGame: true; patienceMs: number }): Unsubscribe
}

export function makeSpawner({ platform, onStop }: SpawnerOptions): Spawner {
  const events: Spawner['events'] = new BaseAppEvent()

  /** Resolves when the game has ended. Ends it when the launch is aborted or the hub quits. */
  async function follow(
    { ended, kill, pid }: StartedProgram,
    controller: LaunchController,
  ): Promise<ProgramEnd> {
    const { signal } = controller.abortController
    const end = () => kill('SIGTERM', { isGame: true })
    const forgetQuit = onStop(end, { endsGame: true, patienceMs: GAME_PATIENCE_MS })
    signal.addEventListener('abort', end)
    if (signal.aborted) void end()
    const session = await ended
    forgetQuit()
    signal.removeEventListener('abort', end)
    controller.emit('log', { type: 'exit', code: session.code, pid })
    return session
  }

  return {
    events,
    async spawn({ controller, control, entryPoint, env, args, stdio = 'ignore' }) {
      controller.emitStart({ playing: true })
      const program = resolveInside(control.appDirectory, entryPoint)
      if (!program || !existsSync(program)) {
        const payload = { control, entryPoint }
        return left(makeSpawnerError({ type: SpawnerErrorTypes.missingFile, payload }))
      }
      const [command, ...commandArgs] = callGame(platform, program, args)
      const started = await startProgram(command, commandArgs, {
        cwd: path.dirname(program),
        env: { ...env },
        detached: true,
        stdio,
        platform,
      })
      if (isLeft(started)) {
        const failure = makeSpawnerError({ type: SpawnerErrorTypes.runtime, payload: started.left })
        events.emit('error', failure)
        return left(failure)
      }
      const { child, pid } = started.right
      const sessionEndPromise = follow(started.right, controller)
      readOutput(child.stdout, (payload) => controller.emit('log', { type: 'out', payload }))
      readOutput(child.stderr, (payload) => controller.emit('log', { type: 'err', payload }))
      child.unref()
      events.emit('spawn', null)
      return right({ sessionEndPromise, pid, program: child.spawnfile })
    },
  }
}

/** On macOS a game is an application that only "open" can start; with "-W" it waits for the game to end. */
function callGame(platform: NodePlatform, program: string, args: readonly string[]): [string, ...string[]] {
  const cleaned = args.map(withoutWrappingQuotes)
  return platform === 'darwin' ? ['open', '-W', program, '--args', ...cleaned] : [program, ...cleaned]
}

/** Members quote arguments with blanks as they would in a terminal, but here no shell removes the quotes. */
const withoutWrappingQuotes = (arg: string): string => (/\s/.test(arg) ? arg.replaceAll('"', '') : arg)

function readOutput(stream: Readable | null, onPiece: (piece: string) => void): void {
  if (!stream) return
  stream.setEncoding('utf8').on('data', onPiece)
  // An open pipe would keep the hub's event loop alive as long as the game runs.
  ;(stream as Socket).unref()
}
