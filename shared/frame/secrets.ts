/** Encrypts short texts for the current system user. The page uses it for secrets in named states. */
import { channelTable, endpoint } from '../bridge/channels.ts'
import { nullable, text } from '../core/codec.ts'

export const SecretChannels = channelTable('/module/secrets', {
  /** Returns null if the system can't encrypt. Don't save the text in that case. */
  protect: endpoint(text, nullable(text)),
  /** Returns an unencrypted text unchanged, and null for one that another system user encrypted. */
  unprotect: endpoint(text, nullable(text)),
})
