import { safeStorage } from 'electron'
import type { Shell } from '../shell.ts'

/** On a Linux desktop without a keyring, Electron uses the same key for everybody. */
const hasOwnKey = () =>
  process.platform !== 'linux' || safeStorage.getSelectedStorageBackend() !== 'basic_text'

async function assertAvailable(): Promise<void> {
  if (!hasOwnKey() || !(await safeStorage.isAsyncEncryptionAvailable())) {
    throw new Error('The system has no protected storage')
  }
}

/** The system encrypts only text, so bytes are stored as base64. */
export const systemSecrets: Shell['secrets'] = {
  async protect(plain) {
    await assertAvailable()
    return safeStorage.encryptStringAsync(Buffer.from(plain).toString('base64'))
  },
  async unprotect(sealed) {
    await assertAvailable()
    const { result } = await safeStorage.decryptStringAsync(Buffer.from(sealed))
    return Buffer.from(result, 'base64')
  },
}
