import { spawn } from 'node:child_process'

import type { NodePlatform } from '../../shared/frame/platforms.ts'

/** Ends a process with all that it has started, and resolves once that was done. It may have ended already. */
export async function endProcessTree(
  pid: number,
  platform: NodePlatform,
  signal: NodeJS.Signals = 'SIGTERM',
): Promise<void> {
  // First of all: what a program has started is found only as long as that program still runs.
  if (platform === 'win32') await runTaskkill(pid)
  // Whoever leads a group, as games do, takes it along. Without "taskkill" at least the process itself ends.
  const targets = platform === 'win32' ? [pid] : [-pid, pid]
  for (const target of targets) {
    try {
      process.kill(target, signal)
      return
    } catch {}
  }
}

const runTaskkill = (pid: number): Promise<void> =>
  new Promise((resolve) => {
    const tool = spawn('taskkill', ['/PID', String(pid), '/T', '/F'], { stdio: 'ignore', windowsHide: true })
    tool.once('error', () => resolve())
    tool.once('exit', () => resolve())
  })
