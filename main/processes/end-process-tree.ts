import { spawn } from 'node:child_process'

import { sleep, systemClock } from '../../shared/core/clock.ts'
import type { Clock } from '../../shared/core/clock.ts'
import type { NodePlatform } from '../../shared/frame/platforms.ts'
import { isRunning } from './process-facts.ts'

/** After this, a game on Windows that was asked to end is ended by force. */
const GRACE_MS = 2000
const LOOK_MS = 100

/** How long a hub that quits waits for the end of a game. */
export const GAME_PATIENCE_MS = GRACE_MS + 2000

interface EndOptions {
  signal?: NodeJS.Signals
  /** A game gets the time to save and to finish its log. On systems with signals, it decides that itself. */
  isGame?: boolean
  clock?: Clock
}

/** Ends a process with all that it has started, and resolves once that was done. It may have ended already. */
export async function endProcessTree(
  pid: number,
  platform: NodePlatform,
  { signal = 'SIGTERM', isGame = false, clock = systemClock }: EndOptions = {},
): Promise<void> {
  if (platform === 'win32') {
    // Only a program with a window can be asked. The hub's tools have none.
    if (isGame && (await runTaskkill(pid)) && (await endsByItself(pid, clock))) return
    // Before the process itself ends: what it has started is found only as long as it still runs.
    await runTaskkill(pid, '/F')
  }
  // A game leads a process group, which ends with it. Without "taskkill" at least the process itself ends.
  const targets = platform === 'win32' ? [pid] : [-pid, pid]
  for (const target of targets) {
    try {
      process.kill(target, signal)
      return
    } catch {}
  }
}

async function endsByItself(pid: number, clock: Clock): Promise<boolean> {
  for (let waitedMs = 0; waitedMs < GRACE_MS && isRunning(pid); waitedMs += LOOK_MS)
    await sleep(LOOK_MS, clock)
  return !isRunning(pid)
}

/**
 * Resolves to whether any process of the tree was reached. The exit code does not tell: it is that of a failure, too,
 * when a game was asked to end and the small program that has started it waits for the game.
 */
const runTaskkill = (pid: number, ...force: ['/F'] | []): Promise<boolean> =>
  new Promise((resolve) => {
    const tool = spawn('taskkill', ['/PID', String(pid), '/T', ...force], {
      stdio: ['ignore', 'pipe', 'ignore'],
      windowsHide: true,
    })
    // Failures go to the error output.
    let hasReached = false
    // Missing when no more files can be opened.
    tool.stdout?.once('data', () => (hasReached = true))
    tool.once('error', () => resolve(false))
    tool.once('close', () => resolve(hasReached))
  })
