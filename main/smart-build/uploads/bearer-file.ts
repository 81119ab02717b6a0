/** Passes the access token to the maker's tool in a file that only the member can read. */
import { readdir, rm, writeFile } from 'node:fs/promises'
import path from 'node:path'

import { left, right } from '../../../shared/core/result.ts'
import type { Result } from '../../../shared/core/result.ts'
import { FailedToWriteError } from '../../../shared/installers/upload-records.ts'

const ENDING = '.bearer'

export interface BearerTokenFile {
  filePath: string
  remove(): Promise<Result<null, null>>
}

export async function populateBearerTokenFile(
  folder: string,
  uploadId: string,
  accessToken: string,
): Promise<Result<ReturnType<typeof FailedToWriteError.make>, BearerTokenFile>> {
  const filePath = path.join(folder, uploadId + ENDING)
  const remove = () =>
    rm(filePath, { force: true }).then(
      () => right(null),
      () => left(null),
    )
  try {
    await writeFile(filePath, accessToken, { mode: 0o600, flag: 'wx' })
    return right({ filePath, remove })
  } catch {
    // On a full disk, a part of the token may have been written.
    await remove()
    return left(FailedToWriteError.make(null))
  }
}

/** Removes the files that are left if the hub was killed. */
export async function removeBearerTokenFiles(folder: string): Promise<void> {
  const names = await readdir(folder).catch(() => [])
  const tokens = names.filter(
    (name) => /^[\da-f-]{36}$/.test(path.basename(name, ENDING)) && name.endsWith(ENDING),
  )
  await Promise.all(tokens.map((name) => rm(path.join(folder, name), { force: true }).catch(() => {})))
}
