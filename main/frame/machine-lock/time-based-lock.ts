/**
 * The lock of all systems but Windows: a file that names its holder and says until when it holds. The holder
 * renews it every second, so the lock of a hub that died is free again after two.
 */
import { randomUUID } from 'node:crypto'
import { rmSync } from 'node:fs'
import { link, readFile, rename, rm, writeFile } from 'node:fs/promises'

import { sleep } from '../../../shared/core/clock.ts'
import type { Clock } from '../../../shared/core/clock.ts'
import { left, right } from '../../../shared/core/result.ts'
import { LockHandleEvents } from './lock-handle.ts'
import type { LockHandle } from './lock-handle.ts'

const RENEWAL_PAUSE_MS = 1000
export const VALIDITY_MS = 2000
const RACE_MS = 50

interface Hold {
  release: AbortController
  renewal: Promise<void>
}

interface Entry {
  holderId: string
  expiresAt: number
}

/** Null for a broken entry, which holds nothing. */
export function readEntry(text: string): Entry | null {
  const [holderId = '', expiry = ''] = text.split(':')
  const expiresAt = Number(expiry)
  return holderId && expiresAt ? { holderId, expiresAt } : null
}

const codeOf = (error: unknown) => (error as NodeJS.ErrnoException).code

export function makeLockHandleTimeBased({
  lockFilePath,
  clock,
}: {
  lockFilePath: string
  clock: Clock
}): LockHandle {
  const events = new LockHandleEvents()
  let held: Hold | null = null
  let hasWritten = false

  const read = () => readFile(lockFilePath, 'utf8').then(readEntry, () => null)

  function removeNow(): void {
    try {
      rmSync(lockFilePath, { force: true })
    } catch {
      // It runs out by itself.
    }
  }

  async function isTaken(): Promise<boolean> {
    const entry = await read()
    const leftMs = entry ? entry.expiresAt - clock.now() : -1
    // No holder writes a later time: the clock was set back since, and whoever wrote this is gone.
    return leftMs >= 0 && leftMs <= VALIDITY_MS
  }

  /** The file changes as a whole: another hub must never find it half written and take it for broken. */
  async function writeBeside(holderId: string): Promise<string> {
    const beside = `${lockFilePath}.${holderId}`
    try {
      await writeFile(beside, `${holderId}:${clock.now() + VALIDITY_MS}`)
      hasWritten = true
      return beside
    } catch (error) {
      await rm(beside, { force: true })
      throw error
    }
  }

  const write = async (holderId: string) => rename(await writeBeside(holderId), lockFilePath)

  /** Of several hubs that try at the same moment, one succeeds. */
  async function claim(holderId: string): Promise<boolean> {
    const beside = await writeBeside(holderId)
    try {
      // Fails when there is a file, be it a new holder's or an outdated one.
      await link(beside, lockFilePath)
      return true
    } catch {
      if (await isTaken()) return false
      await rename(beside, lockFilePath)
    } finally {
      await rm(beside, { force: true })
    }
    // Others may have replaced the same outdated file. All have written by now, and the last one has it.
    await sleep(RACE_MS)
    return (await read())?.holderId === holderId
  }

  /** A full disk has no room for an entry. The hub starts all the same, since removing builds makes room. */
  async function claimOnFullDisk(error: unknown): Promise<boolean> {
    const isFull = codeOf(error) === 'ENOSPC' || codeOf(error) === 'EDQUOT'
    if (isFull) await rm(lockFilePath, { force: true })
    return isFull
  }

  async function isLost(holderId: string): Promise<boolean> {
    try {
      return readEntry(await readFile(lockFilePath, 'utf8'))?.holderId !== holderId
    } catch (error) {
      // Any other failure, such as too many open files, tells nothing about the holder.
      return hasWritten && codeOf(error) === 'ENOENT'
    }
  }

  async function renew(holderId: string, isReleased: () => boolean, signal: AbortSignal): Promise<void> {
    while (!isReleased()) {
      await sleep(RENEWAL_PAUSE_MS, clock, signal)
      if (isReleased()) return
      const hasLost = await isLost(holderId)
      if (isReleased()) return
      if (hasLost) events.emitBreach()
      if (isReleased()) return
      await write(holderId).catch(() => {})
      // The release came while this was being written.
      if (isReleased()) removeNow()
    }
  }

  function hold(holderId: string): Hold {
    const release = new AbortController()
    const renewal = renew(holderId, () => release.signal.aborted, release.signal).catch((thrown) => {
      console.error(thrown)
      events.emitBreach()
    })
    return { release, renewal }
  }

  return {
    events,
    async initiateLock() {
      const holderId = randomUUID()
      if (await isTaken()) return left(null)
      const isMine = await claim(holderId).catch(claimOnFullDisk)
      if (!isMine) return left(null)
      held = hold(holderId)
      return right(null)
    },
    async unlock() {
      held?.release.abort()
      // At once, since a quit may leave no time for more.
      removeNow()
      await held?.renewal
      held = null
      return right(null)
    },
  }
}
