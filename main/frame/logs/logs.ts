/** The hub's logs: the scoped log that all code writes to, and separate text files for single operations. */
import { LogChannels, LogEntryCodec } from '../../../shared/frame/logs.ts'
import type { MainBridge } from '../../bridge/bridge.ts'
import { writeLogEntry } from './scoped-log.ts'

export { FileLogger } from './file-logger.ts'
export { checkFirstLaunch, findCutOff, keepLogsShort } from './outdated.ts'
export { redact } from './redact.ts'
export {
  assistantLogger,
  fileLoggerMain,
  openScopedLog,
  partLog,
  playingLogger,
  scopedLogSettled,
} from './scoped-log.ts'
export { makeTimeString } from './time-string.ts'

/** Writes the log entries that pages send. */
export function acceptPageEntries(bridge: MainBridge): void {
  bridge.makePublisher(LogChannels.entries).events.subscribe('message', ({ message }) => {
    if (LogEntryCodec.is(message)) writeLogEntry(message)
  })
}
