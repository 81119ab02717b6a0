/** Tells a process that still runs from a later one that got the same pid. */
import { readFile } from 'node:fs/promises'
import path from 'node:path'

import { isLeft } from '../../shared/core/result.ts'
import type { NodePlatform } from '../../shared/frame/platforms.ts'
import { runSystemTool } from './console-text.ts'

/**
 * Returns a text that no later process with the same pid has, as far as the system can tell. Null when no process has
 * this pid. Asking Windows is slow; `startedProgram` avoids it for a program that was just started.
 */
export async function identifyProcess(
  pid: number,
  platform: NodePlatform,
  startedProgram?: string,
): Promise<string | null> {
  if (platform === 'linux') return readStartTime(pid)
  const isWindows = platform === 'win32'
  if (isWindows && startedProgram !== undefined) return `"${path.win32.basename(startedProgram)}","${pid}"`
  const [tool, ...args] = isWindows
    ? ['tasklist', '/fi', `PID eq ${pid}`, '/fo', 'csv', '/nh']
    : ['ps', '-o', 'lstart=,comm=', '-p', String(pid)]
  const told = await runSystemTool(tool!, args, { env: process.env, platform })
  if (isLeft(told)) return null
  const [line = ''] = told.right.trim().split('\n')
  // The first two fields are name and pid. The others change while the program runs.
  return isWindows ? (/^"[^"]*","\d+"/.exec(line)?.[0] ?? null) : line || null
}

/** Whether the process with this pid is still the one that `identifyProcess` described. */
export async function isStillProcess(
  pid: number,
  description: string,
  platform: NodePlatform,
): Promise<boolean> {
  const current = await identifyProcess(pid, platform)
  if (current === null || platform !== 'win32') return current === description
  return isSameOnWindows(current, description)
}

/**
 * Windows prints a program's name with the capitals of its file, not with those of the start command. It prints a
 * question mark or a similar letter for each letter that the console's code page lacks.
 */
function isSameOnWindows(printed: string, description: string): boolean {
  const printedLetters = Array.from(printed.toLowerCase())
  const letters = Array.from(description.toLowerCase())
  return (
    letters.length === printedLetters.length &&
    letters.every((letter, at) => letter === printedLetters[at] || letter > '\x7f')
  )
}

const START_TIME_FIELD = 19

/**
 * The fields follow the program's name in brackets, which may itself contain brackets and blanks. A zombie (ended, but
 * its parent has not read the exit code yet) counts as gone.
 */
async function readStartTime(pid: number): Promise<string | null> {
  const stat = await readFile(`/proc/${pid}/stat`, 'utf8').catch(() => '')
  const [state, ...fields] = stat.slice(stat.lastIndexOf(')') + 2).split(' ')
  return state === 'Z' ? null : (fields[START_TIME_FIELD - 1] ?? null)
}
