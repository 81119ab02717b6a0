import { systemClock } from '../../shared/core/clock.ts'
import type { Clock } from '../../shared/core/clock.ts'
import { isLeft, right } from '../../shared/core/result.ts'
import type { Result } from '../../shared/core/result.ts'
import { runProgram } from './run.ts'
import type { ProgramEnd, RunOptions, StartFailure } from './run.ts'

/** Twice this is short enough to be over before the hub has quit. */
const FORCE_AFTER_MS = 900

/** Far more than it takes to read what a program has left when it ended. */
const LAST_WORDS_MS = 1000

export interface StoppableRun extends RunOptions {
  signal: AbortSignal
  clock?: Clock
  /** For tools that start a server, which goes on and may hold their output open: only the tool is waited for. */
  leavesServers?: boolean
}

/**
 * A program that does not listen when the signal aborts is ended by force. Others that it has started may go on and
 * hold its output open; nobody waits for those.
 */
export async function runStoppably(
  program: string,
  args: readonly string[],
  { clock = systemClock, leavesServers = false, onOutput, onError, ...options }: StoppableRun,
): Promise<Result<StartFailure, ProgramEnd>> {
  let isOver = false
  const handOn = (hear?: (piece: string) => void) => (piece: string) => {
    if (!isOver) hear?.(piece)
  }
  const started = await runProgram(program, args, {
    ...options,
    onOutput: handOn(onOutput),
    onError: handOn(onError),
  })
  if (isLeft(started)) return started
  const running = started.right
  running.closeInput()
  const { promise: abandoned, resolve: abandon } = Promise.withResolvers<ProgramEnd>()
  let stopTimer = () => {}
  const force = () => {
    void running.kill('SIGKILL')
    stopTimer = clock.after(FORCE_AFTER_MS, () => abandon({ code: null, signal: 'SIGKILL' }))
  }
  const insist = () => (stopTimer = clock.after(FORCE_AFTER_MS, force))
  let stopListening = () => {}
  if (leavesServers)
    void running.exited.then((end) => {
      // The hub may have been busy until now: in this turn, it still reads what has arrived.
      stopListening = clock.after(LAST_WORDS_MS, () => setImmediate(() => abandon(end)))
    })
  if (options.signal.aborted) insist()
  else options.signal.addEventListener('abort', insist)
  const end = await Promise.race([running.ended, abandoned])
  options.signal.removeEventListener('abort', insist)
  stopTimer()
  stopListening()
  isOver = true
  return right(end)
}
