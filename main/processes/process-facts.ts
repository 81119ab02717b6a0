/** Telling a process that still runs from another one that has been given its number. */
import { readFile } from 'node:fs/promises'
import path from 'node:path'

import { isLeft } from '../../shared/core/result.ts'
import type { NodePlatform } from '../../shared/frame/platforms.ts'
import { runToEnd } from './run.ts'

/** Costs nothing, but takes a later process of the same number for this one. */
export function isRunning(pid: number): boolean {
  try {
    return process.kill(pid, 0)
  } catch (error) {
    return (error as NodeJS.ErrnoException).code === 'EPERM'
  }
}

/**
 * A text that no later process of the same number has, as far as the system tells. Null when there is none. Windows
 * takes its time, and need not be asked of a program that has just been started.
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
  const ended = await runToEnd(tool!, args)
  if (isLeft(ended)) return null
  const [line = ''] = ended.right.output.trim().split('\n')
  // The first fields of the list are name and number; those that follow change while the program runs.
  return isWindows ? (/^"[^"]*","\d+"/.exec(line)?.[0] ?? null) : line || null
}

const START_TIME_FIELD = 19

/** The fields follow the program's name in brackets, which may hold anything. A process that has only not been buried is gone. */
async function readStartTime(pid: number): Promise<string | null> {
  const stat = await readFile(`/proc/${pid}/stat`, 'utf8').catch(() => '')
  const [state, ...fields] = stat.slice(stat.lastIndexOf(')') + 2).split(' ')
  return state === 'Z' ? null : (fields[START_TIME_FIELD - 1] ?? null)
}
