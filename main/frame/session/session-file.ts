/** Stores the signed-in session on disk, readable only for the signed-in system user. */
import { readdir, readFile, rm } from 'node:fs/promises'
import path from 'node:path'
import { deserialize, serialize } from 'node:v8'

import type { Clock } from '../../../shared/core/clock.ts'
import { Retry, withRetry } from '../../../shared/core/retry.ts'
import { SessionHelper, SessionWithClientIdCodec } from '../../../shared/session/session.ts'
import type { SessionWithClientId, SessionWithClientIdDestructured } from '../../../shared/session/session.ts'
import { writeFileSafely } from '../../files/write-file.ts'
import type { Shell } from '../../shell/shell.ts'
import type { DataDirPaths } from '../data-folders/data-dir-paths.ts'
import { partLog } from '../logs/logs.ts'

const log = partLog('SessionManager')

const LONGEST_PAUSE_MS = 5000
/** Further attempts fail in the same way, so they are not logged. */
const LOGGED_ATTEMPTS = 4

export const SessionPersistPathsHelper = {
  getPersistUserSessionDataDir: (dirs: Pick<DataDirPaths, 'getUserDataDir'>): string =>
    path.join(dirs.getUserDataDir(), 'persist', 'user-session'),
}

export interface SessionFile {
  /**
   * Null when there is no readable session. A file without a session is removed. A file that cannot be opened now, for
   * example because the system's protected storage is not ready yet, is kept for the next start.
   */
  loadUserSessionFromFile(): Promise<SessionWithClientIdDestructured | null>
  /**
   * Resolves once the session is stored or outdated, but also when the disk refuses it at first, so that a member with
   * a full disk need not wait. The write is then retried until there is room. Never rejects.
   */
  syncUserSessionToFile(session: SessionWithClientId): Promise<void>
  clearUserSessionFromFile(): Promise<void>
  /** For the end of the hub: immediately retries a write that the disk has refused, and only once. */
  close(): Promise<void>
}

interface SessionFileOptions {
  file: string
  secrets: Shell['secrets']
  clock: Clock
}

/** Reads the times from the token, since those in the file are not trusted. */
function unpack(content: Uint8Array): SessionWithClientIdDestructured | null {
  try {
    const session: unknown = deserialize(content)
    if (SessionWithClientIdCodec.is(session)) return SessionHelper.intoDestructured(session)
  } catch {
    // The error is not logged, since it could repeat a part of the content.
  }
  log.error('load', 'The file holds no session')
  return null
}

export function makeSessionFile({ file, secrets, clock }: SessionFileOptions): SessionFile {
  // Operations run one after the other, and a write is dropped as soon as there is a newer operation. Otherwise a slow
  // or repeated write could bring the tokens back after the member has signed out.
  let queue = Promise.resolve()
  let newest = new AbortController()
  const closing = new AbortController()

  function enqueue(work: (past: AbortSignal) => Promise<void>): Promise<void> {
    newest.abort()
    const { signal } = (newest = new AbortController())
    queue = queue.then(() => work(signal))
    return queue
  }

  async function write(
    session: SessionWithClientId,
    past: AbortSignal,
    onRefusal: () => void,
  ): Promise<void> {
    const sealed = await secrets.protect(serialize(session)).catch((error: unknown) => {
      log.error('protect', { error })
      return null
    })
    // Without protected storage the session is kept only in memory. The file is removed, so that an earlier member is
    // not signed in again.
    if (!sealed) return remove()
    await withRetry(
      async (attempt) => {
        if (past.aborted) return
        const isLast = closing.signal.aborted
        try {
          await writeFileSafely(file, sealed, { mode: 0o600, clock })
        } catch (error) {
          if (attempt < LOGGED_ATTEMPTS) log.error('write', { error })
          onRefusal()
          if (!isLast) throw Retry
        }
      },
      {
        backoff: (attempt) => Math.min(attempt * 1000, LONGEST_PAUSE_MS),
        clock,
        signal: AbortSignal.any([past, closing.signal]),
      },
    )
  }

  /** Also removes what a crash during a write has left behind. */
  async function remove(): Promise<void> {
    const { dir, base } = path.parse(file)
    const names = await readdir(dir).catch(() => [])
    const ours = names.filter(
      (name) => name === base || (name.startsWith(`${base}.`) && name.endsWith('.tmp')),
    )
    for (const name of ours) await rm(path.join(dir, name), { force: true }).catch(() => {})
  }

  async function read(): Promise<Uint8Array | 'not now' | null> {
    let sealed: Uint8Array
    try {
      sealed = await readFile(file)
    } catch (error) {
      if ((error as NodeJS.ErrnoException).code === 'ENOENT') return null
      log.error('load', { error })
      return 'not now'
    }
    try {
      return await secrets.unprotect(sealed)
    } catch (error) {
      log.error('load', { error })
      return (await isStorageReady()) ? null : 'not now'
    }
  }

  /** If new secrets can be protected, a file that cannot be opened was never a session of this system user. */
  const isStorageReady = () =>
    secrets.protect(new Uint8Array(1)).then(
      () => true,
      () => false,
    )

  return {
    async loadUserSessionFromFile() {
      const content = await read()
      if (content === 'not now') return null
      const session = content && unpack(content)
      if (!session) void enqueue(remove)
      return session
    },
    syncUserSessionToFile: (session) =>
      new Promise((resolve) => void enqueue((past) => write(session, past, resolve)).then(resolve)),
    clearUserSessionFromFile: () => enqueue(remove),
    async close() {
      closing.abort()
      await queue
    },
  }
}
