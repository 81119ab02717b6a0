/** The hub's log entries: who may write them, and the page's road to the files, which only the main process opens. */
import { channelTable, publication } from '../bridge/channels.ts'
import { nameOf, record, text } from '../core/codec.ts'
import type { TypeOf } from '../core/codec.ts'
import { Enum } from '../core/enum.ts'
import type { NameOf } from '../core/enum.ts'

/** An entry whose scope holds one of these names in square brackets goes to a file of its own. */
export const RendererMainScopeEnum = Enum(
  'RENDERER',
  'USER_TRACKER',
  'NETWORK_ERROR',
  'FETCH_LONG',
  'BLANK_CARD',
  'AUTO_UPDATE_BUILD',
  'PLAYING_BUILD',
  'ASSISTANT',
)

export const FileLoggerType = Enum('info', 'error', 'debug')
export type LogLevel = NameOf<typeof FileLoggerType>

export const LogEntryCodec = record({ level: nameOf(FileLoggerType), scope: text, text }, 'LogEntry')
export type LogEntry = TypeOf<typeof LogEntryCodec>

export const LogChannels = channelTable('/module/log', {
  /** Pages send on it; nothing comes back. */
  entries: publication(LogEntryCodec),
})
