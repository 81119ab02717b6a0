/**
 * The only way to run a helper program: an argument vector without a shell, both output pipes read, and one report of
 * its end. Each run is its own object, so the late end of a stopped run cannot be taken for that of a newer one.
 */
import type { ChildProcessWithoutNullStreams } from 'node:child_process'

import { isLeft, right } from '../../shared/core/result.ts'
import type { Result } from '../../shared/core/result.ts'
import { keepEnd } from './output.ts'
import { startProgram } from './start-program.ts'
import type { ProgramEnd, StartFailure } from './start-program.ts'

export type { ProgramEnd, StartFailure }

export interface RunOptions {
  cwd?: string
  env?: Record<string, string | undefined>
  /** Aborting it sends SIGTERM to the program. */
  signal?: AbortSignal
  /** Gives the program its own process group, for one that leaves a server running when the hub quits. */
  detached?: boolean
  /** The encoding of the output, by default UTF-8. "latin1" keeps the bytes, so that they can be decoded later. */
  encoding?: BufferEncoding
  /** Gets the output as it arrives. A piece may end within a line, but never within a character. */
  onOutput?: (piece: string) => void
  onError?: (piece: string) => void
}

export interface RunningProgram {
  readonly pid: number
  /** Settles once the program has ended, even while others that it started hold its output open. */
  readonly exited: Promise<ProgramEnd>
  /** Settles once the program has ended and all its output was passed on. Never rejects. */
  readonly ended: Promise<ProgramEnd>
  write(text: string): void
  closeInput(): void
  /** Resolves once the signal is sent, which a quitting hub has to wait for. */
  kill(signal?: NodeJS.Signals): Promise<void>
}

export async function runProgram(
  command: string,
  args: readonly string[],
  { cwd, env = process.env, signal, detached = false, encoding = 'utf8', onOutput, onError }: RunOptions = {},
): Promise<Result<StartFailure, RunningProgram>> {
  const started = await startProgram(command, args, { cwd, env, detached, windowsHide: true, stdio: 'pipe' })
  if (isLeft(started)) return started
  const { child, exited, ended, kill, pid } = started.right
  const { stdin, stdout, stderr } = child as ChildProcessWithoutNullStreams
  stdin.on('error', () => {})
  stdout.setEncoding(encoding).on('data', (piece: string) => onOutput?.(piece))
  stderr.setEncoding(encoding).on('data', (piece: string) => onError?.(piece))
  const abort = () => void kill()
  if (signal?.aborted) abort()
  else signal?.addEventListener('abort', abort)
  void ended.then(() => signal?.removeEventListener('abort', abort))
  return right({
    pid,
    exited,
    ended,
    kill,
    write: (text) => void stdin.write(text),
    closeInput: () => void stdin.end(),
  })
}

export interface ProgramOutput extends ProgramEnd {
  output: string
  /** The end of what the program wrote to stderr, since the reason for a failure comes last. */
  errorOutput: string
}

/** More than any caller needs, and less than the maximum length of a string. */
export const LONGEST_OUTPUT = 256 * 1024 * 1024
export const KEPT_ERROR_OUTPUT = 100_000

/** Runs a program to its end and collects what it wrote. */
export async function runToEnd(
  command: string,
  args: readonly string[],
  options: Omit<RunOptions, 'onOutput' | 'onError'> = {},
): Promise<Result<StartFailure, ProgramOutput>> {
  const output = keepEnd(LONGEST_OUTPUT)
  const errorOutput = keepEnd(KEPT_ERROR_OUTPUT)
  const started = await runProgram(command, args, {
    ...options,
    onOutput: output.add,
    onError: errorOutput.add,
  })
  if (started._tag === 'Left') return started
  started.right.closeInput()
  const end = await started.right.ended
  return right({ ...end, output: output.text(), errorOutput: errorOutput.text() })
}
