import { isLeft, left, right } from '../../../shared/core/result.ts'
import type { Result } from '../../../shared/core/result.ts'
import type { Failure } from './failure.ts'
import { askTool } from './run-tool.ts'
import type { ToolOptions } from './run-tool.ts'

export interface CommandFailure extends Failure {
  /** What the tool had written to stdout. */
  output: string
}

type CommandOptions = Pick<ToolOptions, 'cwd' | 'clock' | 'until' | 'isCommand'>

/** Returns the tool's output. Fails unless the tool exits with 0 within a minute. */
export async function runCommand(
  tool: string,
  args: readonly string[],
  options: CommandOptions = {},
): Promise<Result<CommandFailure, string>> {
  const end = await askTool(tool, args, options)
  if (!isLeft(end) && end.right.exitCode === 0) return right(end.right.stdout)
  const [reason, output] = isLeft(end) ? [end.left.message, ''] : [end.right.stderr, end.right.stdout]
  return left({ message: `Command failed: ${[tool, ...args].join(' ')}\n${reason}`, output })
}
