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

/** A shell writes something in any case: its prompt when it has the file, else a complaint, after which it ends. */
const LONGEST_START_MS = 2000
const END_AFTER_COMPLAINT_MS = 100

export function makeLockHandleWindowsWithPause({ lockFilePath }: { lockFilePath: string }): LockHandle {
  const events = new LockHandleEvents()
  let holder: RunningProgram | null = null

  /**
   * "pause" waits for a key on its input. The runner gives it a pipe that stays open as long as the hub lives:
   * a closed input would end it at once, and the hub's own could outlive a crash.
   */
  const startShell = (onWords: () => void) =>
    // By its name alone, Windows would first look for it in the folder of the lock.
    runProgram(process.env['ComSpec'] ?? 'cmd', ['/c', `( >&2 pause ) >> ${path.basename(lockFilePath)}`], {
      cwd: path.dirname(lockFilePath),
      onError(text) {
        console.error('LockError:', text)
        onWords()
      },
    })

  return {
    events,
    async initiateLock() {
      if (holder) return right(null)
      await appendFile(lockFilePath, '')
      const firstWords = Promise.withResolvers<void>()
      const shell = await startShell(firstWords.resolve)
      if (shell._tag === 'Left') {
        console.error('LockError:', shell.left.message)
        events.emitBreach()
        return right(null)
      }
      const refused = shell.right.ended.then(({ code }) => {
        if (code !== 0) events.emitBreach()
        return code !== 0
      })
      await Promise.race([refused, firstWords.promise, sleep(LONGEST_START_MS)])
      const isRefused = await Promise.race([refused, sleep(END_AFTER_COMPLAINT_MS)])
      if (isRefused) return left(null)
      holder = shell.right
      return right(null)
    },
    async unlock() {
      // The shell's end is no breach now.
      events.clear('breached')
      const released = holder
      holder = null
      void released?.kill()
      await released?.ended
      return rm(lockFilePath).then(
        () => right(null),
        () => left(null),
      )
    },
  }
}
