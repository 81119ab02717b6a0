/** What the page asks of the assistant in the main process. */
import { channelTable, endpoint } from '../bridge/channels.ts'

export const aiChannel = channelTable(
  { root: '/module/ai', requests: '' },
  {
    /** Answers once the stored conversation is gone. */
    clearChatHistory: endpoint(),
  },
)
