/** Starts installed games. A game outlives its parent's console and event loop, but not the hub's own quit. */
import { spawn } from 'node:child_process'
import type { ChildProcess } from 'node:child_process'
import { existsSync } from 'node:fs'
import type { Socket } from 'node:net'
import path from 'node:path'
import type { Readable } from 'node:stream'

import { BaseAppEvent } from '../../shared/core/events.ts'
import type { Unsubscribe } from '../../shared/core/events.ts'
import { left, right } from '../../shared/core/result.ts'
import type { Result } from '../../shared/core/result.ts'
import { makeSpawnerError, SpawnerErrorTypes } from '../../shared/frame/game-process.ts'
import type { SpawnerErrorRecord, SubprocessLog } from '../../shared/frame/game-process.ts'
import type { NodePlatform } from '../../shared/frame/platforms.ts'
import { resolveInside } from '../files/inside.ts'
import { killProcess } from './kill-process.ts'

/** Whoever launches a game hears of it here, and ends it by aborting. */
export interface LaunchController {
  readonly abortController: AbortController
  emitStart(payload: { playing: boolean }): void
  emit(event: 'log', entry: SubprocessLog): unknown
}

export interface Launch<Control extends { appDirectory: string }> {
  controller: LaunchController
  control: Control
  /** Relative to the control's folder. */
  entryPoint: string
  /** The game's whole environment: it inherits nothing. */
  env: Record<string, string | undefined>
  args: readonly string[]
  stdio?: 'pipe' | 'ignore'
}

export interface SessionEnd {
  code: number | null
  signal: string | null
}

export interface StartedGame {
  sessionEndPromise: Promise<Result<SpawnerErrorRecord, SessionEnd>>
  pid: number | undefined
}

export interface Spawner {
  readonly events: BaseAppEvent<{ spawn: null; error: SpawnerErrorRecord }>
  spawn<Control extends { appDirectory: string }>(
    launch: Launch<Control>,
  ): Result<SpawnerErrorRecord, StartedGame>
}

interface SpawnerOptions {
  platform: NodePlatform
  /** Registers what happens when the hub quits. */
  onStop(step: () => unknown): Unsubscribe
}

export function makeSpawner({ platform, onStop }: SpawnerOptions): Spawner {
  const events: Spawner['events'] = new BaseAppEvent()

  function follow(child: ChildProcess, controller: LaunchController): StartedGame['sessionEndPromise'] {
    const { pid } = child
    const { signal } = controller.abortController
    const kill = () => {
      child.kill()
      if (pid !== undefined) void killProcess(pid, platform)
    }
    const forgetQuit = onStop(kill)
    signal.addEventListener('abort', kill)
    if (signal.aborted) kill()

    const { promise, resolve } = Promise.withResolvers<Result<SpawnerErrorRecord, SessionEnd>>()
    const end = (outcome: Result<SpawnerErrorRecord, SessionEnd>) => {
      forgetQuit()
      signal.removeEventListener('abort', kill)
      resolve(outcome)
    }
    child.once('close', (code, endSignal) => {
      controller.emit('log', { type: 'exit', code, pid })
      end(right({ code, signal: endSignal }))
    })
    child.on('error', (error) => {
      const failure = makeSpawnerError({ type: SpawnerErrorTypes.runtime, payload: describe(error) })
      events.emit('error', failure)
      end(left(failure))
    })
    return promise
  }

  return {
    events,
    spawn({ controller, control, entryPoint, env, args, stdio = 'ignore' }) {
      controller.emitStart({ playing: true })
      const program = resolveInside(control.appDirectory, entryPoint)
      if (!program || !existsSync(program)) {
        const payload = { control, entryPoint }
        return left(makeSpawnerError({ type: SpawnerErrorTypes.missingFile, payload }))
      }
      const [command, ...commandArgs] = makeCommandLine(platform, program, args)
      let child: ChildProcess
      try {
        child = spawn(command, commandArgs, {
          cwd: path.dirname(program),
          env: { ...env },
          detached: true,
          stdio,
        })
      } catch (thrown) {
        const payload = describe(thrown as Error)
        return left(makeSpawnerError({ type: SpawnerErrorTypes.unknown, payload }))
      }
      const sessionEndPromise = follow(child, controller)
      readOutput(child.stdout, (payload) => controller.emit('log', { type: 'out', payload }))
      readOutput(child.stderr, (payload) => controller.emit('log', { type: 'err', payload }))
      child.unref()
      events.emit('spawn', null)
      return right({ sessionEndPromise, pid: child.pid })
    },
  }
}

/** On macOS a game is an application that only the system can open; "-W" waits for its end. */
function makeCommandLine(
  platform: NodePlatform,
  program: string,
  args: readonly string[],
): [string, ...string[]] {
  const cleaned = args.map(withoutWrappingQuotes)
  return platform === 'darwin' ? ['open', '-W', program, '--args', ...cleaned] : [program, ...cleaned]
}

/** Members quote arguments with blanks as they would in a terminal. No terminal takes the quotes off here. */
const withoutWrappingQuotes = (arg: string): string => (/\s/.test(arg) ? arg.replaceAll('"', '') : arg)

/** The system's own error also lists the arguments, which may hold a login code. */
const describe = ({ code, message }: NodeJS.ErrnoException) => ({ code, message })

function readOutput(stream: Readable | null, onPiece: (piece: string) => void): void {
  if (!stream) return
  stream.setEncoding('utf8').on('data', onPiece)
  // An open pipe would keep the hub's event loop alive as long as the game runs.
  ;(stream as Socket).unref()
}
