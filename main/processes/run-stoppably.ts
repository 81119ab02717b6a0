import { systemClock } from '../../shared/core/clock.ts'
import type { Clock } from '../../shared/core/clock.ts'
import { isLeft, right } from '../../shared/core/result.ts'
import type { Result } from '../../shared/core/result.ts'
import { runProgram } from './run.ts'
import type { ProgramEnd, RunOptions, StartFailure } from './run.ts'

/**
 * How long a program has to end after the signal aborts, and again after it was killed. Both together fit into the
 * time that a quitting hub waits.
 */
const FORCE_AFTER_MS = 900

/** Ample time to read the output that is left when a program has ended. */
const LAST_WORDS_MS = 1000

export interface StoppableRun extends RunOptions {
  signal: AbortSignal
  clock?: Clock
  /** For tools that leave a server running, which may hold their output open: waits only for the tool itself. */
  leavesServers?: boolean
}

/**
 * A program that does not end when the signal aborts is killed. Other programs that it has started may keep running
 * and hold its output open; the hub does not wait for those.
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
      // The event loop may have been blocked until now, so let it read the output that has already arrived.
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
