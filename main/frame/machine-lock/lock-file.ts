/** A file that names the holder of the lock and the time when the lock expires. */
import { rmSync } from 'node:fs'
import { link, open, readFile, rename, rm, writeFile } from 'node:fs/promises'

import { sleep } from '../../../shared/core/clock.ts'
import type { Clock } from '../../../shared/core/clock.ts'
import { isFullDisk } from '../../files/no-room.ts'

export const VALIDITY_MS = 2000
const RACE_MS = 50

interface Entry {
  holderId: string
  expiresAt: number
}

/** Returns null for an invalid entry, which locks nothing. */
function readEntry(text: string): Entry | null {
  const [holderId = '', expiry = ''] = text.split(':')
  const expiresAt = Number(expiry)
  return holderId && expiresAt ? { holderId, expiresAt } : null
}

export interface LockFilePlace {
  lockFilePath: string
  clock: Clock
}

export interface LockFile {
  isTaken(): Promise<boolean>
  /** Resolves to true for only one of several hubs that try at the same moment. */
  claim(holderId: string): Promise<boolean>
  renew(holderId: string): Promise<void>
  /** Whether another process has taken or removed the file. */
  isLost(holderId: string): Promise<boolean>
  removeNow(): void
}

export function makeLockFile({ lockFilePath, clock }: LockFilePlace): LockFile {
  let hasWritten = false

  const read = () => readFile(lockFilePath, 'utf8').then(readEntry, () => null)

  async function isTaken(): Promise<boolean> {
    const entry = await read()
    const leftMs = entry ? entry.expiresAt - clock.now() : -1
    // A running holder renews its entry every second. So an expiry that is further ahead was written before the clock
    // was set back, and its holder has ended.
    return leftMs >= 0 && leftMs <= VALIDITY_MS
  }

  const makeEntry = (holderId: string) => `${holderId}:${clock.now() + VALIDITY_MS}`

  /**
   * Writes the entry to a file beside the lock, which then replaces the lock as a whole. Otherwise another hub could
   * find it half written and take it for invalid.
   */
  async function writeBeside(holderId: string): Promise<string> {
    const beside = `${lockFilePath}.${holderId}`
    try {
      await writeFile(beside, makeEntry(holderId))
      hasWritten = true
      return beside
    } catch (error) {
      await rm(beside, { force: true })
      throw error
    }
  }

  async function place(holderId: string): Promise<boolean> {
    const beside = await writeBeside(holderId)
    try {
      // Fails if the file exists, whether its entry is still valid or not.
      await link(beside, lockFilePath)
      return true
    } catch {
      if (await isTaken()) return false
      await rename(beside, lockFilePath)
    } finally {
      await rm(beside, { force: true })
    }
    // Other hubs may have replaced the same outdated file. By now all have written, and the last one has the lock.
    await sleep(RACE_MS)
    return (await read())?.holderId === holderId
  }

  /** Called every second. All entries have the same length, so a single write replaces the previous one. */
  async function writeOver(holderId: string): Promise<void> {
    const handle = await open(lockFilePath, 'r+')
    await handle.write(makeEntry(holderId), 0).finally(() => handle.close())
  }

  /** A full disk has no room for an entry. The hub starts without it, so that the member can remove builds. */
  async function claimOnFullDisk(error: unknown): Promise<boolean> {
    const isFull = isFullDisk(error)
    if (isFull) await rm(lockFilePath, { force: true })
    return isFull
  }

  return {
    isTaken,
    claim: (holderId) => place(holderId).catch(claimOnFullDisk),
    async renew(holderId) {
      try {
        await writeOver(holderId)
      } catch {
        // The disk had no room for the file before, or somebody has removed it.
        await rename(await writeBeside(holderId), lockFilePath)
      }
    },
    async isLost(holderId) {
      try {
        return readEntry(await readFile(lockFilePath, 'utf8'))?.holderId !== holderId
      } catch (error) {
        // Other errors, such as too many open files, say nothing about the holder.
        return hasWritten && (error as NodeJS.ErrnoException).code === 'ENOENT'
      }
    },
    removeNow() {
      try {
        rmSync(lockFilePath, { force: true })
      } catch {
        // The entry expires by itself.
      }
    },
  }
}
