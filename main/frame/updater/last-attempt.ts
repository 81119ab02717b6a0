import { readFile, rm, writeFile } from 'node:fs/promises'

/** Knows over the end of the hub which installer it has started, by its digest. */
export interface LastAttempt {
  keep(digest: string): Promise<void>
  /** Null without one. Reading it also removes it. */
  take(): Promise<string | null>
}

export const makeLastAttempt = (file: string): LastAttempt => ({
  // A full disk must not keep an update away.
  keep: (digest) => writeFile(file, digest).catch(() => {}),
  async take() {
    const digest = await readFile(file, 'utf8').catch(() => null)
    await rm(file, { force: true }).catch(() => {})
    return digest
  },
})
