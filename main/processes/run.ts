/**
 * The one way to run a helper program: an argument vector and no shell, both pipes drained, and an end that is
 * reported once. Each run is its own object, so the late end of a stopped run cannot be taken for a newer one's.
 */
import { spawn } from 'node:child_process'

import { left, right } from '../../shared/core/result.ts'
import type { Result } from '../../shared/core/result.ts'
import { keepEnd } from './output.ts'

export interface RunOptions {
  cwd?: string
  env?: Record<string, string | undefined>
  /** Ends the program with SIGTERM. */
  signal?: AbortSignal
  /** In a process group of its own, for a program that starts a server which goes on after the hub. */
  detached?: boolean
  /** Pieces of output as they arrive, cut anywhere but inside a character. */
  onOutput?: (piece: string) => void
  onError?: (piece: string) => void
}

/** Code and message only. The system's own error would carry the arguments, which may hold a token. */
export interface StartFailure {
  code: string
  /** The system's number for it, which takes the place of an exit code. */
  errno: number | undefined
  message: string
}

export interface ProgramEnd {
  /** Null when a signal ended the program. */
  code: number | null
  signal: string | null
}

export interface RunningProgram {
  readonly pid: number
  /** Settles once the program has ended and all its output was handed on. Never rejects. */
  readonly ended: Promise<ProgramEnd>
  write(text: string): void
  closeInput(): void
  kill(signal?: NodeJS.Signals): void
}

export function runProgram(
  command: string,
  args: readonly string[],
  { cwd, env = process.env, signal, detached = false, onOutput, onError }: RunOptions = {},
): Promise<Result<StartFailure, RunningProgram>> {
  return new Promise((resolve) => {
    const failed = (error: NodeJS.ErrnoException) => {
      const { code = 'UNKNOWN', errno } = error
      resolve(left({ code, errno, message: `The program could not be started (${code})` }))
    }
    let child: ReturnType<typeof spawn>
    try {
      child = spawn(command, args, {
        cwd,
        env,
        detached,
        shell: false,
        windowsHide: true,
        stdio: ['pipe', 'pipe', 'pipe'],
      })
    } catch (thrown) {
      return failed(thrown as NodeJS.ErrnoException)
    }
    // A later one, as of a signal that may not be sent, changes nothing.
    child.on('error', failed)
    // With too many open files there are no pipes, and the error is still to come.
    if (!child.stdin) return
    const kill = (with_: NodeJS.Signals = 'SIGTERM') => void child.kill(with_)
    const abort = () => kill()
    const ended = new Promise<ProgramEnd>((end) => {
      child.once('close', (code, endSignal) => {
        signal?.removeEventListener('abort', abort)
        end({ code, signal: endSignal })
      })
    })
    child.stdin.on('error', () => {})
    child.stdout!.setEncoding('utf8').on('data', (piece: string) => onOutput?.(piece))
    child.stderr!.setEncoding('utf8').on('data', (piece: string) => onError?.(piece))
    child.once('spawn', () => {
      if (signal?.aborted) abort()
      else signal?.addEventListener('abort', abort)
      resolve(
        right({
          pid: child.pid!,
          ended,
          kill,
          write: (text) => void child.stdin!.write(text),
          closeInput: () => void child.stdin!.end(),
        }),
      )
    })
  })
}

export interface ProgramOutput extends ProgramEnd {
  output: string
  /** The last part of it: who reads an error wants its end. */
  errorOutput: string
}

/** Far more than anybody reads, and less than what a text can hold. */
const LONGEST_OUTPUT = 256 * 1024 * 1024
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
