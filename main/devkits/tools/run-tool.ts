/** Runs the vendors' tools. */
import { mapLeft, mapRight } from '../../../shared/core/result.ts'
import type { Result } from '../../../shared/core/result.ts'
import { runStoppably as runProgramStoppably } from '../../processes/run-stoppably.ts'
import type { StoppableRun } from '../../processes/run-stoppably.ts'
import { runToEnd } from '../../processes/run.ts'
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

/** Ends the tool when the signal aborts, by force if need be. */
export const runStoppably = async (
  tool: string,
  args: readonly string[],
  options: StoppableRun,
): Promise<Result<Failure, ProgramEnd>> =>
  mapLeft(await runProgramStoppably(tool, args, options), intoFailure)
