/**
 * The lock on macOS and Linux, and on Windows for data on a server: a file that is valid for two seconds. The holder
 * renews it every second, so the lock of a hub that died is soon free again.
 */
import { randomUUID } from 'node:crypto'

import { sleep } from '../../../shared/core/clock.ts'
import { left, right } from '../../../shared/core/result.ts'
import { makeLockFile } from './lock-file.ts'
import type { LockFilePlace } from './lock-file.ts'
import { LockHandleEvents } from './lock-handle.ts'
import type { LockHandle } from './lock-handle.ts'

const RENEWAL_PAUSE_MS = 1000

interface Hold {
  release: AbortController
  renewal: Promise<void>
}

export function makeLockHandleTimeBased(place: LockFilePlace): LockHandle {
  const events = new LockHandleEvents()
  const file = makeLockFile(place)
  let held: Hold | null = null

  async function renew(holderId: string, release: AbortSignal): Promise<void> {
    const isReleased = () => release.aborted
    while (!isReleased()) {
      await sleep(RENEWAL_PAUSE_MS, place.clock, release)
      if (isReleased()) return
      const hasLost = await file.isLost(holderId)
      if (isReleased()) return
      if (hasLost) events.emitBreach()
      if (isReleased()) return
      await file.renew(holderId).catch(() => {})
      // The lock was released while the entry was being written.
      if (isReleased()) file.removeNow()
    }
  }

  function hold(holderId: string): Hold {
    const release = new AbortController()
    const renewal = renew(holderId, release.signal).catch((thrown) => {
      console.error(thrown)
      events.emitBreach()
    })
    return { release, renewal }
  }

  return {
    events,
    async initiateLock() {
      const holderId = randomUUID()
      if ((await file.isTaken()) || !(await file.claim(holderId))) return left(null)
      held = hold(holderId)
      return right(null)
    },
    async unlock() {
      held?.release.abort()
      // Removes the file at once, since a quit may leave no time to wait for the renewal.
      file.removeNow()
      await held?.renewal
      held = null
      return right(null)
    },
  }
}
