import { systemClock } from '../../shared/core/clock.ts'
import type { Clock } from '../../shared/core/clock.ts'
import { isLeft, right } from '../../shared/core/result.ts'
import type { Result } from '../../shared/core/result.ts'
import { runProgram } from './run.ts'
import type { ProgramEnd, RunOptions, StartFailure } from './run.ts'

/** Twice this is short enough to be over before the hub has quit. */
const FORCE_AFTER_MS = 900

export interface StoppableRun extends RunOptions {
  signal: AbortSignal
  clock?: Clock
}

/**
 * A program that does not listen when the signal aborts is ended by force. Others that it has started may go on and
 * hold its output open; nobody waits for those.
 */
export async function runStoppably(
  program: string,
  args: readonly string[],
  { clock = systemClock, ...options }: StoppableRun,
): Promise<Result<StartFailure, ProgramEnd>> {
  const started = await runProgram(program, args, options)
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
  if (options.signal.aborted) insist()
  else options.signal.addEventListener('abort', insist)
  const end = await Promise.race([running.ended, abandoned])
  options.signal.removeEventListener('abort', insist)
  stopTimer()
  return right(end)
}
