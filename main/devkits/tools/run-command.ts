import { systemClock } from '../../../shared/core/clock.ts'
import type { Clock } from '../../../shared/core/clock.ts'
import { isLeft, left, right } from '../../../shared/core/result.ts'
import type { Result } from '../../../shared/core/result.ts'
import type { Failure } from './failure.ts'
import { runStoppably } from './run-tool.ts'

const TIME_LIMIT_MS = 60_000

export interface CommandFailure extends Failure {
  /** What the tool had written to its standard output. */
  output: string
}

interface CommandOptions {
  cwd?: string
  clock?: Clock
}

/** The tool's output. Anything but exit code 0 within a minute is a failure that tells what was run and what it said. */
export async function runCommand(
  tool: string,
  args: readonly string[],
  { clock = systemClock, ...place }: CommandOptions = {},
): Promise<Result<CommandFailure, string>> {
  const limit = new AbortController()
  const stopLimit = clock.after(TIME_LIMIT_MS, () => limit.abort())
  let output = ''
  let errorOutput = ''
  const end = await runStoppably(tool, args, {
    ...place,
    clock,
    signal: limit.signal,
    onOutput: (piece) => (output += piece),
    onError: (piece) => (errorOutput += piece),
  })
  stopLimit()
  if (!isLeft(end) && end.right.code === 0) return right(output)
  const reason = isLeft(end) ? end.left.message : errorOutput
  return left({ message: `Command failed: ${[tool, ...args].join(' ')}\n${reason}`, output })
}
