import { spawn } from 'node:child_process'

import { sleep, systemClock } from '../../shared/core/clock.ts'
import type { Clock } from '../../shared/core/clock.ts'
import type { NodePlatform } from '../../shared/frame/platforms.ts'
import { isRunning } from './process-facts.ts'

/** How long a game on Windows has to close before it is killed. */
const GRACE_MS = 2000
const LOOK_MS = 100

/** How long a quitting hub waits for a game to end. */
export const GAME_PATIENCE_MS = GRACE_MS + 2000

interface EndOptions {
  signal?: NodeJS.Signals
  /**
   * On Windows, gives the game time to save and to finish its log. Elsewhere the game handles the signal as it likes.
   */
  isGame?: boolean
  clock?: Clock
}

/** Ends a process and everything that it has started. Does nothing when it has already ended. */
export async function endProcessTree(
  pid: number,
  platform: NodePlatform,
  { signal = 'SIGTERM', isGame = false, clock = systemClock }: EndOptions = {},
): Promise<void> {
  if (platform === 'win32') {
    // Only a program with a window can be asked to close. The hub's tools have none.
    if (isGame && (await runTaskkill(pid)) && (await endsByItself(pid, clock))) return
    // Comes before `process.kill`, since the children can be found only while the process still runs.
    await runTaskkill(pid, '/F')
  }
  // A game leads a process group, which gets the signal as a whole. On Windows this ends at least the process itself
  // if `taskkill` is missing.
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
 * Resolves to whether any process of the tree was reached. The exit code does not say so: `taskkill` also fails when a
 * game was asked to close while the small program that started it still waits for the game.
 */
const runTaskkill = (pid: number, ...force: ['/F'] | []): Promise<boolean> =>
  new Promise((resolve) => {
    const tool = spawn('taskkill', ['/PID', String(pid), '/T', ...force], {
      stdio: ['ignore', 'pipe', 'ignore'],
      windowsHide: true,
    })
    // Only successes are written to stdout; failures go to stderr.
    let hasReached = false
    // There is no stdout when the hub cannot open any more files.
    tool.stdout?.once('data', () => (hasReached = true))
    tool.once('error', () => resolve(false))
    tool.once('close', () => resolve(hasReached))
  })
