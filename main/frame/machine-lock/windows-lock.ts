/**
 * The lock on Windows: a command shell that keeps the lock file open for appending, which Windows allows only once.
 * The system closes the file when the hub ends, even after a crash.
 */
import { appendFile, rm } from 'node:fs/promises'
import path from 'node:path'

import { sleep } from '../../../shared/core/clock.ts'
import { left, right } from '../../../shared/core/result.ts'
import { runProgram } from '../../processes/run.ts'
import type { RunningProgram } from '../../processes/run.ts'
import { LockHandleEvents } from './lock-handle.ts'
import type { LockHandle } from './lock-handle.ts'

/** The shell always writes something: its prompt if it could open the file, otherwise an error, after which it ends. */
const LONGEST_START_MS = 2000
const END_AFTER_COMPLAINT_MS = 100

export function makeLockHandleWindowsWithPause({ lockFilePath }: { lockFilePath: string }): LockHandle {
  const events = new LockHandleEvents()
  let holder: RunningProgram | null = null

  /**
   * "pause" waits for a key on its input, a pipe that stays open as long as the hub runs. With a closed input "pause"
   * would end at once, and with the hub's own input it could outlive a crash.
   */
  const startShell = (onWords: () => void) =>
    // Given only the shell's name, Windows would first look for it in the folder of the lock.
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
      // From here on, the end of the shell is no breach.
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
