/** Turns the exit of a tool into the result of an operation. */
import type { ErrorKind, ErrorRecord } from '../../../shared/core/errors.ts'
import { isLeft, left, mapLeft, mapRight } from '../../../shared/core/result.ts'
import type { Result } from '../../../shared/core/result.ts'
import type { Failure } from '../tools/failure.ts'
import type { DevkitToolResult } from '../tools/run-tool.ts'

export type ToolRun = Result<Failure, DevkitToolResult>
/** Left means that the tool did not start or has failed. */
export type CheckedRun = Result<Failure | DevkitToolResult, DevkitToolResult>

/** Every exit code except 0 is a failure. */
export const checkExitCode = (run: ToolRun): CheckedRun =>
  isLeft(run) || run.right.exitCode === 0 ? run : left(run.right)

export const answerWith = <Sign extends string, Value>(
  run: CheckedRun,
  error: ErrorKind<Sign, unknown>,
  read: (output: string) => Value,
): Result<ErrorRecord<Sign>, Value> => mapRight(mapLeft(run, error.make), ({ stdout }) => read(stdout))

export const answerNothing = <Sign extends string>(
  run: CheckedRun,
  error: ErrorKind<Sign, unknown>,
): Result<ErrorRecord<Sign>, null> => answerWith(run, error, () => null)
