/** Encrypts short texts so that only the signed-in system user can read them. */
import { SecretChannels } from '../../../shared/frame/secrets.ts'
import type { Shell } from '../../shell/shell.ts'
import type { Feature } from '../hub.ts'

const MARK = 'protected:'

export const isProtected = (text: string): boolean => text.startsWith(MARK)

/** Null where the system offers no protection. */
export async function protectText(secrets: Shell['secrets'], plain: string): Promise<string | null> {
  try {
    const sealed = await secrets.protect(new TextEncoder().encode(plain))
    return MARK + Buffer.from(sealed).toString('base64')
  } catch {
    return null
  }
}

/**
 * Null when the text cannot be decrypted, as when another user's account has protected it. An unprotected text is
 * returned as it is.
 */
export async function unprotectText(secrets: Shell['secrets'], text: string): Promise<string | null> {
  if (!isProtected(text)) return text
  try {
    const plain = await secrets.unprotect(Buffer.from(text.slice(MARK.length), 'base64'))
    return new TextDecoder().decode(plain)
  } catch {
    return null
  }
}

export const secretsFeature: Feature = {
  name: 'secrets',
  channels: [SecretChannels],
  start({ bridge, shell: { secrets } }) {
    bridge.bindEndpoints(SecretChannels, {
      protect: (plain) => protectText(secrets, plain),
      unprotect: (text) => unprotectText(secrets, text),
    })
  },
}
