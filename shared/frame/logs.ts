/** How the page writes to the hub's logs. Only the main process opens the log files. */
import { channelTable, publication } from '../bridge/channels.ts'
import { nameOf, record, text } from '../core/codec.ts'
import type { TypeOf } from '../core/codec.ts'
import { Enum } from '../core/enum.ts'
import type { NameOf } from '../core/enum.ts'

/** Entries whose scope contains one of these names in square brackets go to a separate file. */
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
  /** Only pages send on this channel. */
  entries: publication(LogEntryCodec),
})
