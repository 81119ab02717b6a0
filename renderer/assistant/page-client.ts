import { aiChannel } from '../../shared/assistant/channels.ts'
import { makeBridgeOperations } from '../foundation/bridge/operations.ts'

/** The page's one way to the assistant of the main process. */
export const AIRendererIPC = { common: { bridge: makeBridgeOperations(aiChannel) } }
