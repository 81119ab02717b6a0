/** Runs the vendors' tools. */
import { systemClock } from '../../../shared/core/clock.ts'
import type { Clock } from '../../../shared/core/clock.ts'
import { isLeft, left, mapLeft, mapRight, right } from '../../../shared/core/result.ts'
import type { Result } from '../../../shared/core/result.ts'
import { runProgram, runToEnd } from '../../processes/run.ts'
import type { ProgramEnd, RunOptions, StartFailure } from '../../processes/run.ts'
import type { Failure } from './failure.ts'

export interface ToolResult {
  /** Null when a signal ended the tool. */
  exitCode: number | null
  stdout: string
  stderr: string
}

const intoFailure = ({ message, errno }: StartFailure): Failure => ({ message, errno })

/** Succeeds whatever the exit code. */
export async function execAsync(
  tool: string,
  args: readonly string[],
  options: Pick<RunOptions, 'detached'> = {},
): Promise<Result<Failure, ToolResult>> {
  const run = mapLeft(await runToEnd(tool, args, options), intoFailure)
  return mapRight(run, ({ code, output, errorOutput }) => ({
    exitCode: code,
    stdout: output,
    stderr: errorOutput,
  }))
}

/** Twice this is short enough to be over before the hub has quit. */
const FORCE_AFTER_MS = 900

interface StoppableRun extends RunOptions {
  signal: AbortSignal
  clock?: Clock
}

/**
 * A tool that does not listen when the signal aborts is ended by force. Programs that it has started may go on and
 * hold its output open; nobody waits for those.
 */
export async function runStoppably(
  tool: string,
  args: readonly string[],
  { clock = systemClock, ...options }: StoppableRun,
): Promise<Result<Failure, ProgramEnd>> {
  const started = await runProgram(tool, args, options)
  if (isLeft(started)) return left(intoFailure(started.left))
  const program = started.right
  program.closeInput()
  const { promise: abandoned, resolve: abandon } = Promise.withResolvers<ProgramEnd>()
  let stopTimer = () => {}
  const force = () => {
    program.kill('SIGKILL')
    stopTimer = clock.after(FORCE_AFTER_MS, () => abandon({ code: null, signal: 'SIGKILL' }))
  }
  const insist = () => (stopTimer = clock.after(FORCE_AFTER_MS, force))
  if (options.signal.aborted) insist()
  else options.signal.addEventListener('abort', insist)
  const end = await Promise.race([program.ended, abandoned])
  options.signal.removeEventListener('abort', insist)
  stopTimer()
  return right(end)
}
