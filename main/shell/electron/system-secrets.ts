import { safeStorage } from 'electron'
import type { Shell } from '../shell.ts'

/** Desktops of Linux without a keyring get a key that is the same for everybody. */
const hasOwnKey = () =>
  process.platform !== 'linux' || safeStorage.getSelectedStorageBackend() !== 'basic_text'

async function assertAvailable(): Promise<void> {
  if (!hasOwnKey() || !(await safeStorage.isAsyncEncryptionAvailable())) {
    throw new Error('The system has no protected storage')
  }
}

/** The system protects texts only, so bytes travel as base64. */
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
