/** The signed-in session on disk, readable for the signed-in system user only. */
import { readdir, readFile, rm } from 'node:fs/promises'
import path from 'node:path'
import { deserialize, serialize } from 'node:v8'

import { sleep } from '../../../shared/core/clock.ts'
import type { Clock } from '../../../shared/core/clock.ts'
import { Retry, withRetry } from '../../../shared/core/retry.ts'
import { SessionWithClientIdCodec } from '../../../shared/session/session.ts'
import type { SessionWithClientId } from '../../../shared/session/session.ts'
import { writeFileSafely } from '../../files/write-file.ts'
import type { Shell } from '../../shell/shell.ts'
import type { DataDirPaths } from '../data-folders/data-dir-paths.ts'
import { fileLoggerMain } from '../logs/logs.ts'

const WRITE_ATTEMPTS = 4

export const SessionPersistPathsHelper = {
  getPersistUserSessionDataDir: (dirs: Pick<DataDirPaths, 'getUserDataDir'>): string =>
    path.join(dirs.getUserDataDir(), 'persist', 'user-session'),
}

export interface SessionFile {
  /** Null for every file that holds no session that can be read. */
  loadUserSessionFromFile(): Promise<SessionWithClientId | null>
  /** Resolves once the session is on disk, was given up or is past. Never rejects. */
  syncUserSessionToFile(session: SessionWithClientId): Promise<void>
  clearUserSessionFromFile(): Promise<void>
  settled(): Promise<void>
}

interface SessionFileOptions {
  file: string
  secrets: Shell['secrets']
  clock: Clock
}

const log = (step: string, error: unknown) =>
  fileLoggerMain({ scope: `[SessionManager] / ${step}`, type: 'error', message: { error } })

export function makeSessionFile({ file, secrets, clock }: SessionFileOptions): SessionFile {
  // One piece of work after the other, and a write that is not the newest work any more is dropped: otherwise
  // a slow or repeated write could bring the tokens back after the member has signed out.
  let queue = Promise.resolve()
  let newest = new AbortController()

  function enqueue(work: (past: AbortSignal) => Promise<void>): Promise<void> {
    newest.abort()
    const { signal } = (newest = new AbortController())
    queue = queue.then(() => work(signal))
    return queue
  }

  async function write(session: SessionWithClientId, past: AbortSignal): Promise<void> {
    const sealed = await secrets.protect(serialize(session)).catch((error: unknown) => {
      // Without protected storage the session lives in memory only.
      log('protect', error)
      return null
    })
    if (!sealed) return
    await withRetry(
      async (attempt) => {
        if (past.aborted) return
        try {
          await writeFileSafely(file, sealed, { mode: 0o600, clock })
        } catch (error) {
          log('write', error)
          if (attempt + 1 === WRITE_ATTEMPTS) return
          await sleep(1000, clock, past)
          throw Retry
        }
      },
      { clock, signal: past },
    )
  }

  /** With what a crash in the middle of a write has left. */
  async function remove(): Promise<void> {
    const { dir, base } = path.parse(file)
    const names = await readdir(dir).catch(() => [])
    const ours = names.filter(
      (name) => name === base || (name.startsWith(`${base}.`) && name.endsWith('.tmp')),
    )
    for (const name of ours) await rm(path.join(dir, name), { force: true }).catch(() => {})
  }

  return {
    async loadUserSessionFromFile() {
      try {
        const session: unknown = deserialize(await secrets.unprotect(await readFile(file)))
        if (SessionWithClientIdCodec.is(session)) return session
        log('load', 'The file holds no session')
      } catch (error) {
        if ((error as NodeJS.ErrnoException).code !== 'ENOENT') log('load', error)
      }
      return null
    },
    syncUserSessionToFile: (session) => enqueue((past) => write(session, past)),
    clearUserSessionFromFile: () => enqueue(remove),
    settled: () => queue,
  }
}
