/** What the page asks of the assistant in the main process. */
import { endpoint } from '../bridge/channels.ts'
import { nothing } from '../core/codec.ts'

const name = (operation: string) => `/module/ai/${operation}`

export const aiChannel = {
  /** Answers once the stored conversation is gone. */
  clearChatHistory: endpoint(name('clearChatHistory'), nothing, nothing),
}
