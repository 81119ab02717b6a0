/** Protection of short texts by the signed-in system user, for secrets that the page keeps in named states. */
import { channelTable, endpoint } from '../bridge/channels.ts'
import { nullable, text } from '../core/codec.ts'

export const SecretChannels = channelTable('/module/secrets', {
  /** Replies null where the system offers no protection: the text must then stay in memory. */
  protect: endpoint(text, nullable(text)),
  /** A text that was never protected comes back as it is. Replies null for one of another system user. */
  unprotect: endpoint(text, nullable(text)),
})
