/** A file that names its holder and says until when it holds. */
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

/** Null for a broken entry, which holds nothing. */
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
  /** Of several hubs that try at the same moment, one succeeds. */
  claim(holderId: string): Promise<boolean>
  renew(holderId: string): Promise<void>
  /** Whether somebody else has taken or removed the file. */
  isLost(holderId: string): Promise<boolean>
  removeNow(): void
}

export function makeLockFile({ lockFilePath, clock }: LockFilePlace): LockFile {
  let hasWritten = false

  const read = () => readFile(lockFilePath, 'utf8').then(readEntry, () => null)

  async function isTaken(): Promise<boolean> {
    const entry = await read()
    const leftMs = entry ? entry.expiresAt - clock.now() : -1
    // No holder writes a time in the future: the clock was set back since, and that holder is gone.
    return leftMs >= 0 && leftMs <= VALIDITY_MS
  }

  const makeEntry = (holderId: string) => `${holderId}:${clock.now() + VALIDITY_MS}`

  /** The file appears as a whole: another hub must never find it half written and take it for broken. */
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

  /** Every second. An entry has always the same length, so it takes the place of the one before in one piece. */
  async function writeOver(holderId: string): Promise<void> {
    const handle = await open(lockFilePath, 'r+')
    await handle.write(makeEntry(holderId), 0).finally(() => handle.close())
  }

  /** A full disk has no room for an entry. The hub starts all the same, since removing builds makes room. */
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
        // There was no room for it yet, or somebody has removed it.
        await rename(await writeBeside(holderId), lockFilePath)
      }
    },
    async isLost(holderId) {
      try {
        return readEntry(await readFile(lockFilePath, 'utf8'))?.holderId !== holderId
      } catch (error) {
        // Any other failure, such as too many open files, tells nothing about the holder.
        return hasWritten && (error as NodeJS.ErrnoException).code === 'ENOENT'
      }
    },
    removeNow() {
      try {
        rmSync(lockFilePath, { force: true })
      } catch {
        // It runs out by itself.
      }
    },
  }
}
