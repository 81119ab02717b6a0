/** Checks whether folders are writable. Permissions alone do not show that, so the hub writes a probe file. */
import { randomUUID } from 'node:crypto'
import { existsSync } from 'node:fs'
import { mkdir, readdir, rm, writeFile } from 'node:fs/promises'
import path from 'node:path'

import { sleep, systemClock } from '../../../shared/core/clock.ts'
import type { Clock } from '../../../shared/core/clock.ts'
import { Retry, withRetry } from '../../../shared/core/retry.ts'

const PROBE_ENDING = '.privtest'
const LAST_ATTEMPT = 5
const RETRY_PAUSE_MS = 500

export interface WriteCheck {
  results: { dir: string; success: boolean }[]
  success: boolean
  failure: boolean
}

export async function canWriteInDir(dir: string): Promise<boolean> {
  try {
    await removeOldProbes(dir)
    const probe = path.join(dir, randomUUID() + PROBE_ENDING)
    await writeFile(probe, '')
    // A simultaneous check of the same folder may already have removed the probe as an old one.
    await rm(probe, { force: true })
    return true
  } catch {
    return false
  }
}

/** An interrupted check leaves its probe behind. */
async function removeOldProbes(dir: string): Promise<void> {
  const entries = await readdir(dir, { withFileTypes: true })
  const probes = entries.filter((entry) => entry.isFile() && entry.name.endsWith(PROBE_ENDING))
  await Promise.all(probes.map((probe) => rm(path.join(dir, probe.name), { force: true })))
}

/** Probes each folder only once, even if it is listed several times, and returns a result for every entry. */
export async function canWriteInDirs(dirs: readonly string[]): Promise<WriteCheck> {
  const checks = new Map<string, Promise<boolean>>()
  const check = (dir: string) => {
    const folder = path.resolve(dir)
    const known = checks.get(folder) ?? canWriteInDir(folder)
    checks.set(folder, known)
    return known
  }
  const results = await Promise.all(dirs.map(async (dir) => ({ dir, success: await check(dir) })))
  const success = results.every((result) => result.success)
  return { results, success, failure: !success }
}

/** Creates missing folders. Resolves to true once all folders are writable, and to false after about half a minute. */
export async function ensureAndAddWritePrivilege(
  dirs: readonly string[],
  clock: Clock = systemClock,
): Promise<boolean> {
  if ((await canWriteInDirs(dirs)).success) return true
  const missing = dirs.filter((dir) => !existsSync(dir))
  await Promise.all(missing.map((dir) => mkdir(dir, { recursive: true }).catch(() => {})))
  return withRetry(
    async (attempt) => {
      const { success } = await canWriteInDirs(dirs)
      if (success || attempt >= LAST_ATTEMPT) return success
      await sleep(RETRY_PAUSE_MS, clock)
      throw Retry
    },
    { clock },
  )
}
