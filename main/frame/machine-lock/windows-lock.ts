/**
 * The lock of Windows: a command shell that keeps the lock file open for appending, which Windows allows only
 * once. The system closes the file when the hub dies, however that happens.
 */
import { appendFile, rm } from 'node:fs/promises'
import path from 'node:path'

import { sleep } from '../../../shared/core/clock.ts'
import { left, right } from '../../../shared/core/result.ts'
import { runProgram } from '../../processes/run.ts'
import type { RunningProgram } from '../../processes/run.ts'
import { LockHandleEvents } from './lock-handle.ts'
import type { LockHandle } from './lock-handle.ts'

/** A shell that finds the file open elsewhere ends within this time. */
const WATCH_MS = 10

export function makeLockHandleWindowsWithPause({ lockFilePath }: { lockFilePath: string }): LockHandle {
  const events = new LockHandleEvents()
  let holder: RunningProgram | null = null

  /**
   * "pause" waits for a key on its input. The runner gives it a pipe that stays open as long as the hub lives:
   * a closed input would end it at once, and the hub's own could outlive a crash.
   */
  const startShell = () =>
    runProgram('cmd', ['/c', `( >&2 pause ) >> ${path.basename(lockFilePath)}`], {
      cwd: path.dirname(lockFilePath),
      onError: (text) => console.error('LockError:', text),
    })

  return {
    events,
    async initiateLock() {
      if (holder) return right(null)
      await appendFile(lockFilePath, '')
      const shell = await startShell()
      let isRefused = false
      if (shell._tag === 'Left') {
        console.error('LockError:', shell.left.message)
        events.emitBreach()
      } else {
        void shell.right.ended.then(({ code }) => {
          if (code === 0) return
          isRefused = true
          events.emitBreach()
        })
      }
      await sleep(WATCH_MS)
      if (isRefused) return left(null)
      if (shell._tag === 'Right') holder = shell.right
      return right(null)
    },
    async unlock() {
      // The shell's end is no breach now.
      events.clear('breached')
      const released = holder
      holder = null
      released?.kill()
      await released?.ended
      return rm(lockFilePath).then(
        () => right(null),
        () => left(null),
      )
    },
  }
}
