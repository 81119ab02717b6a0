/** Runs the vendors' tools. */
import { systemClock } from '../../../shared/core/clock.ts'
import { left, mapLeft, mapRight } from '../../../shared/core/result.ts'
import type { Result } from '../../../shared/core/result.ts'
import { keepEnd } from '../../processes/output.ts'
import { runStoppably } from '../../processes/run-stoppably.ts'
import type { StoppableRun } from '../../processes/run-stoppably.ts'
import { KEPT_ERROR_OUTPUT } from '../../processes/run.ts'
import type { ProgramEnd, StartFailure } from '../../processes/run.ts'
import type { Failure } from './failure.ts'
import type { UntilStop } from './until-stop.ts'

export interface DevkitToolResult {
  /** Null when a signal ended the tool. */
  exitCode: number | null
  stdout: string
  stderr: string
}

export interface ToolOptions extends Partial<Pick<StoppableRun, 'cwd' | 'detached' | 'signal' | 'clock'>> {
  /** How long the tool may take before it is ended. */
  limitMs?: number
  /** Ends the tool when the hub quits. */
  until?: UntilStop
  /** The tool changes something on a devkit, so it gets a moment to finish when the hub quits. */
  isCommand?: boolean
}

/** More than any tool prints. */
const KEPT_OUTPUT = 10 * 1024 * 1024

const intoFailure = ({ message, errno }: StartFailure): Failure => ({ message, errno })

/** Succeeds with any exit code. */
export async function execAsync(
  tool: string,
  args: readonly string[],
  { limitMs, clock = systemClock, signal, until, isCommand = false, ...place }: ToolOptions = {},
): Promise<Result<Failure, DevkitToolResult>> {
  const limit = new AbortController()
  const stopTimer = limitMs === undefined ? () => {} : clock.after(limitMs, () => limit.abort())
  const stdout = keepEnd(KEPT_OUTPUT)
  const stderr = keepEnd(KEPT_ERROR_OUTPUT)
  const untilSignal = isCommand ? until?.commandSignal : until?.signal
  const signals = [limit.signal, signal, untilSignal].filter((each) => each !== undefined)
  const running = runToolStoppably(tool, args, {
    ...place,
    clock,
    signal: AbortSignal.any(signals),
    onOutput: stdout.add,
    onError: stderr.add,
  })
  until?.waitFor(running)
  const end = await running
  stopTimer()
  if (limit.signal.aborted)
    return left({ message: `The tool has not answered within ${limitMs! / 1000} seconds` })
  return mapRight(end, ({ code }) => ({ exitCode: code, stdout: stdout.text(), stderr: stderr.text() }))
}

const QUESTION_LIMIT_MS = 60_000

/**
 * For questions that change nothing. Pages repeat such a question only after its answer, so without a limit a tool
 * that hangs once would block it forever.
 */
export const askTool = (
  tool: string,
  args: readonly string[],
  options: ToolOptions = {},
): Promise<Result<Failure, DevkitToolResult>> =>
  execAsync(tool, args, { ...options, limitMs: QUESTION_LIMIT_MS })

const COMMAND_LIMIT_MS = 3 * 60_000

/**
 * For changes that members wait for, such as powering on a devkit. The page does not start the same change twice, so
 * without a limit a tool that hangs once would prevent another attempt.
 */
export const tellTool = (
  tool: string,
  args: readonly string[],
  options: ToolOptions = {},
): Promise<Result<Failure, DevkitToolResult>> =>
  execAsync(tool, args, { ...options, isCommand: true, limitMs: COMMAND_LIMIT_MS })

/**
 * Ends the tool when the signal aborts, by force if necessary. Does not wait for the servers that many tools start in
 * the background, such as adb.
 */
export const runToolStoppably = async (
  tool: string,
  args: readonly string[],
  options: StoppableRun,
): Promise<Result<Failure, ProgramEnd>> =>
  mapLeft(await runStoppably(tool, args, { ...options, leavesServers: true }), intoFailure)
