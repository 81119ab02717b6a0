import { createCipheriv, createDecipheriv, randomBytes } from 'node:crypto'
import { link, mkdir, readFile, unlink, writeFile } from 'node:fs/promises'
import { join } from 'node:path'
import type { Shell } from '../shell.ts'

const NONCE_BYTES = 12
const TAG_BYTES = 16

/**
 * Replaces the system's protected storage during development and tests. The key is stored beside the data, readable
 * only for the user. That keeps secrets out of logs and of backups of single files, but no more.
 */
export function makeDevelopmentSecrets(folder: () => string): Shell['secrets'] {
  return {
    async protect(plain) {
      const nonce = randomBytes(NONCE_BYTES)
      const cipher = createCipheriv('aes-256-gcm', await developmentKey(folder()), nonce)
      const sealed = [cipher.update(plain), cipher.final()]
      return Buffer.concat([nonce, cipher.getAuthTag(), ...sealed])
    },
    async unprotect(sealed) {
      const key = await developmentKey(folder())
      const decipher = createDecipheriv('aes-256-gcm', key, sealed.subarray(0, NONCE_BYTES), {
        authTagLength: TAG_BYTES,
      })
      decipher.setAuthTag(sealed.subarray(NONCE_BYTES, NONCE_BYTES + TAG_BYTES))
      return Buffer.concat([decipher.update(sealed.subarray(NONCE_BYTES + TAG_BYTES)), decipher.final()])
    },
  }
}

async function developmentKey(folder: string): Promise<Buffer> {
  const file = join(folder, 'development-key')
  return (await readKey(file)) ?? (await makeKey(folder, file))
}

async function readKey(file: string): Promise<Buffer | null> {
  try {
    return await readFile(file)
  } catch (error) {
    if (isErrorCode(error, 'ENOENT')) return null
    throw error
  }
}

/** Only the first of two simultaneous calls can create the link, so both end up with the same, complete key. */
async function makeKey(folder: string, file: string): Promise<Buffer> {
  const draft = `${file}-${randomBytes(6).toString('hex')}`
  await mkdir(folder, { recursive: true })
  await writeFile(draft, randomBytes(32), { mode: 0o600, flag: 'wx' })
  try {
    await link(draft, file)
  } catch (error) {
    if (!isErrorCode(error, 'EEXIST')) throw error
  } finally {
    await unlink(draft)
  }
  return readFile(file)
}

function isErrorCode(error: unknown, code: string): boolean {
  return error instanceof Error && 'code' in error && error.code === code
}
