import { readFile, rm, writeFile } from 'node:fs/promises'

/** Remembers the digest of the installer that the hub has started, even after the hub has ended. */
export interface LastAttempt {
  keep(digest: string): Promise<void>
  /** Returns the digest and forgets it. Null if there is none. */
  take(): Promise<string | null>
}

export const makeLastAttempt = (file: string): LastAttempt => ({
  // A full disk must not prevent an update.
  keep: (digest) => writeFile(file, digest).catch(() => {}),
  async take() {
    const digest = await readFile(file, 'utf8').catch(() => null)
    await rm(file, { force: true }).catch(() => {})
    return digest
  },
})
