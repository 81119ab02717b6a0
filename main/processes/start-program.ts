/** Starts every program of the hub, tools and games alike, and reports how it ended. */
import { spawn } from 'node:child_process'
import type { ChildProcess, SpawnOptions } from 'node:child_process'

import { isLeft, left, right } from '../../shared/core/result.ts'
import type { Result } from '../../shared/core/result.ts'
import type { NodePlatform } from '../../shared/frame/platforms.ts'
import { makeCommandLine } from './command-line.ts'
import { endProcessTree } from './end-process-tree.ts'

/** Only code and message: the system's own error contains the arguments, which may hold a token. */
export interface StartFailure {
  code: string
  /** The system's error number, reported in place of an exit code. */
  errno: number | undefined
  message: string
}

export interface ProgramEnd {
  /** Null when a signal ended the program. */
  code: number | null
  signal: string | null
}

export interface StartedProgram {
  readonly child: ChildProcess
  readonly pid: number
  /** Settles once the program has ended, even while others that it started hold its output open. */
  readonly exited: Promise<ProgramEnd>
  /** Settles once the program has ended and its output was read. Never rejects. */
  readonly ended: Promise<ProgramEnd>
  /** Also ends what the program has started: always on Windows, elsewhere only if it was started `detached`. */
  kill(signal?: NodeJS.Signals, options?: { isGame: boolean }): Promise<void>
}

type ProgramOptions = Pick<SpawnOptions, 'cwd' | 'detached' | 'env' | 'stdio' | 'windowsHide'> & {
  platform?: NodePlatform
}

/** Resolves once the system has started the program or has refused to. */
export function startProgram(
  command: string,
  commandArgs: readonly string[],
  { platform = process.platform as NodePlatform, ...options }: ProgramOptions,
): Promise<Result<StartFailure, StartedProgram>> {
  return new Promise((resolve) => {
    const fail = ({ code = 'UNKNOWN', errno }: Partial<NodeJS.ErrnoException>, reason = code) =>
      resolve(left({ code, errno, message: `The program could not be started (${reason})` }))
    const line = makeCommandLine(command, commandArgs, platform)
    if (isLeft(line)) return fail({ code: 'EINVAL' }, NO_BATCH_WORDS)
    const { program, args, isVerbatim } = line.right
    let child: ChildProcess
    try {
      child = spawn(program, args, { ...options, shell: false, windowsVerbatimArguments: isVerbatim })
    } catch (thrown) {
      return fail(thrown as NodeJS.ErrnoException)
    }
    const leadsGroup = options.detached === true && platform !== 'win32'
    const ending = followEnd(child, { platform, leadsGroup })
    child.on('error', fail)
    child.once('spawn', () => resolve(right({ child, pid: child.pid!, ...ending })))
  })
}

const NO_BATCH_WORDS = 'a batch file takes no quotes, percent signs or line ends'

function followEnd(
  child: ChildProcess,
  { platform, leadsGroup }: { platform: NodePlatform; leadsGroup: boolean },
): Pick<StartedProgram, 'exited' | 'ended' | 'kill'> {
  const { promise: exited, resolve: exit } = Promise.withResolvers<ProgramEnd>()
  const { promise: ended, resolve: end } = Promise.withResolvers<ProgramEnd>()
  let isOver = false
  let endedWith: NodeJS.Signals | null = null
  // Windows has no signals and reports an exit code for a killed program.
  const describe = (code: number | null, signal: NodeJS.Signals | null): ProgramEnd =>
    platform === 'win32' && endedWith ? { code: null, signal: endedWith } : { code, signal }
  child.once('exit', (code, signal) => {
    // The pid may soon belong to another program. The pid of a group's leader stays taken until the whole group has
    // ended.
    isOver = !leadsGroup
    exit(describe(code, signal))
  })
  child.once('close', (code, signal) => {
    isOver = true
    end(describe(code, signal))
  })
  return {
    exited,
    ended,
    async kill(signal = 'SIGTERM', { isGame } = { isGame: false }) {
      if (isOver) return
      endedWith = signal
      await endProcessTree(child.pid!, platform, { signal, isGame })
    },
  }
}
