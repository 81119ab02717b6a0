/*
 * Runs a program to its end and reduces the outcome to its output or an exception. A failed start
 * and a nonzero status both become one failure text.
 */
import { isLeft } from '../../../shared/core/result.ts'
import { diskSpaceLog } from './log.ts'
import { runToEnd } from '../../processes/run.ts'

/** A program with its arguments. */
export type Command = readonly string[]

/** Returns a program's output. Rejects if the program cannot be started or fails. */
export type RunTool = (command: Command) => Promise<string>

export const runTool: RunTool = async ([file, ...args]) => {
  // Also catches the empty program name that chooseWindowsCommand returns if it finds no tool.
  if (!file) throw new Error('cmd must contain at least one item')
  const ended = await runToEnd(file, args)
  const { output, errorOutput, failure } = isLeft(ended)
    ? { output: '', errorOutput: '', failure: ended.left.message }
    : {
        ...ended.right,
        failure: ended.right.code === 0 ? null : `${file} ended with the status ${ended.right.code}`,
      }
  // Logged before the throw, because the exception carries no output.
  diskSpaceLog.debug('execPromise', {
    file,
    args: args.join(' '),
    stdout: output,
    stderr: errorOutput,
    error: failure,
  })
  if (failure) throw new Error(failure)
  return output
}
