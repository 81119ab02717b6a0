/** Sends log entries to the main process, which writes the hub's log files. Logging never throws. */
import type { NameOf } from '../../../shared/core/enum.ts'
import { LogChannels, RendererMainScopeEnum } from '../../../shared/frame/logs.ts'
import type { LogEntry, LogLevel } from '../../../shared/frame/logs.ts'
import { makeSubscriber } from '../bridge/bridge.ts'

export { errorDecoder } from '../../../shared/request/backend-error.ts'

export interface PageLogEntry {
  /** The caller and its step: "ActionApi / doExecute". */
  scope: string
  type?: LogLevel
  message: unknown
  /** False when the scope itself determines the log file. */
  isRendererLog?: boolean
}

type ScopeName = NameOf<typeof RendererMainScopeEnum>

const { RENDERER, USER_TRACKER, NETWORK_ERROR, FETCH_LONG, BLANK_CARD, AUTO_UPDATE_BUILD } =
  RendererMainScopeEnum
const tag = (name: ScopeName) => `[${name}]`

/** Pages outside the hub, such as the gallery, have no log. */
function writeEntry(entry: LogEntry): void {
  if (window.hubShell) makeSubscriber(LogChannels.entries).send(entry)
}

/** JSON.stringify would turn an error into "{}". */
const describeError = (_key: string, value: unknown): unknown =>
  value instanceof Error ? { name: value.name, message: value.message, stack: value.stack } : value

/** Throws for values that JSON cannot hold, such as circular records. */
export const toReadableJson = (value: unknown): string => JSON.stringify(value, describeError, 2) ?? ''

export function fileLogger({ scope, type = 'debug', message, isRendererLog = true }: PageLogEntry): void {
  const fullScope = isRendererLog ? `${tag(RENDERER)} ${scope}` : scope
  let text = ''
  try {
    text = toReadableJson(message)
  } catch (error) {
    writeEntry({ level: 'error', scope: fullScope, text: `stringifyMessage error ${String(error)}` })
  }
  writeEntry({ level: type, scope: fullScope, text: text || String(message) })
}

/**
 * Logs failures that have no other handler: `take().catch(reportTo('[links] / take'))`. Use it instead of the console,
 * whose output is missing from support bundles. The main process removes tokens and signed addresses from every entry.
 */
export const reportTo =
  (scope: string) =>
  (failure: unknown): void =>
    fileLogger({ scope, type: 'error', message: failure })

const makeWriter = (name: ScopeName, type: LogLevel) => (message: unknown) =>
  fileLogger({ scope: tag(name), type, message, isRendererLog: false })

/** What the member clicks and which fields they type in, but never what they type. */
export const userTrackLogger = makeWriter(USER_TRACKER, 'debug')
export const networkErrorLogger = makeWriter(NETWORK_ERROR, 'error')
export const fetchLongLogger = makeWriter(FETCH_LONG, 'debug')
export const blankCardLogger = makeWriter(BLANK_CARD, 'debug')

/** Each track has its own log file. */
export function buildAutoUpdateLogger({ trackId, message }: { trackId: string; message: unknown }): void {
  const scope = tag(AUTO_UPDATE_BUILD) + (trackId ? `_${trackId}` : '')
  fileLogger({ scope, message, isRendererLog: false })
}
