/** Starts the game of a playtest in the same way as its card, collects its output and waits for its end. */
import { isLeft, left, right } from '../../shared/core/result.ts'
import { reportTo } from '../foundation/logging/page-logger.ts'
import { downloadManagerProxy, smartBuildManagerProxy } from '../foundation/proxies/proxies.ts'
import type { PlayRequest } from '../installation-orchestration/installation-orchestration.ts'
import type { ExecuteFn } from '../installation/installation.ts'
import { PlaytestLaunchStateTag } from './launch-state.ts'
import type { StepState } from './launch-state.ts'
import { appendOutput } from './output-rows.ts'
import type { OutputRow } from './output-rows.ts'

export type GameStart = Awaited<ReturnType<ExecuteFn>>

interface ExecutorParam {
  abortSignal: AbortSignal
  executeParam: PlayRequest
  executeFn: ExecuteFn
  onChange(): void
}

const installerOf = ({ binding }: PlayRequest) =>
  binding.criteria.base.type === 'smartbuild' ? smartBuildManagerProxy : downloadManagerProxy

/** Call this before the start: a short game may exit before the response to its start arrives. */
function followGame(request: PlayRequest, onOutput: () => void) {
  const log: OutputRow[] = []
  const exitCodes = new Map<number | undefined, number | null>()
  const { promise: ended, resolve: end } = Promise.withResolvers<number | null>()
  let awaited: number | undefined
  const checkEnd = () => {
    const exitCode = awaited === undefined ? undefined : exitCodes.get(awaited)
    if (exitCode !== undefined) end(exitCode)
  }
  const stop = installerOf(request).subprocessLog(request.binding.controlId, (entry) => {
    if (entry.type === 'exit') {
      exitCodes.set(entry.pid, entry.code)
      checkEnd()
    } else {
      appendOutput(log, entry.payload)
      onOutput()
    }
  })
  return {
    log,
    stop,
    waitForEnd(pid: number): Promise<number | null> {
      awaited = pid
      checkEnd()
      return ended
    },
  }
}

function makeExecutor({ abortSignal, executeParam, executeFn, onChange }: ExecutorParam) {
  let state: StepState = { t: PlaytestLaunchStateTag.notStarted, log: [] }
  let running: Promise<GameStart> | null = null

  function change(next: StepState): void {
    state = next
    onChange()
  }

  const abort = () => {
    const { controlId } = executeParam.binding
    installerOf(executeParam).abortExecution({ controlId }).catch(reportTo('[playtestLauncher] / endGame'))
  }

  async function run(envVars: Record<string, string>): Promise<GameStart> {
    if (abortSignal.aborted) {
      change({ t: PlaytestLaunchStateTag.aborted, log: [], exitCode: null })
      return right({ pid: undefined })
    }
    const isTalking = () => state.t === PlaytestLaunchStateTag.executing && onChange()
    const { log, stop, waitForEnd } = followGame(executeParam, isTalking)
    const request = { ...executeParam, envVars: { ...executeParam.envVars, ...envVars } }
    const started = await executeFn(request).catch((error: unknown) => left(error))
    // Without a process id, the game was never started.
    if (isLeft(started) || started.right.pid === undefined) {
      stop()
      change({ t: PlaytestLaunchStateTag.crashed, log: [] })
      return started
    }
    change({ t: PlaytestLaunchStateTag.executing, log })
    if (abortSignal.aborted) abort()
    abortSignal.addEventListener('abort', abort)
    const exitCode = await waitForEnd(started.right.pid)
    abortSignal.removeEventListener('abort', abort)
    stop()
    const t = abortSignal.aborted ? PlaytestLaunchStateTag.aborted : PlaytestLaunchStateTag.finished
    change({ t, log, exitCode })
    return started
  }

  return {
    getState: () => state,
    /**
     * Starts the game once, even if it is called again. Resolves after the game has ended, with the way it has
     * started.
     */
    execute: (envVars: Record<string, string>): Promise<GameStart> => (running ??= run(envVars)),
  }
}

export const PlaytestGameExecutor = { make: makeExecutor }
