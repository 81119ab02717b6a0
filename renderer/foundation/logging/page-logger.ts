/** The page's road into the hub's log files, which the main process owns. Logging never fails its caller. */
import type { NameOf } from '../../../shared/core/enum.ts'
import { LogChannels, RendererMainScopeEnum } from '../../../shared/frame/logs.ts'
import type { LogEntry, LogLevel } from '../../../shared/frame/logs.ts'
import { makeSubscriber } from '../bridge/bridge.ts'

export { errorDecoder } from '../../../shared/request/backend-error.ts'

export interface PageLogEntry {
  /** Names the caller and its step: "ActionApi / doExecute". */
  scope: string
  type?: LogLevel
  message: unknown
  /** Off: the scope itself says to which file the entry goes. */
  isRendererLog?: boolean
}

type ScopeName = NameOf<typeof RendererMainScopeEnum>

const { RENDERER, USER_TRACKER, NETWORK_ERROR, FETCH_LONG, BLANK_CARD, AUTO_UPDATE_BUILD } =
  RendererMainScopeEnum
const tag = (name: ScopeName) => `[${name}]`

/** Pages outside the hub, such as the gallery, have nobody to tell. */
function writeEntry(entry: LogEntry): void {
  if (window.hubShell) makeSubscriber(LogChannels.entries).send(entry)
}

/** JSON shows nothing of an error by itself. */
const describeError = (_key: string, value: unknown): unknown =>
  value instanceof Error ? { name: value.name, message: value.message, stack: value.stack } : value

/** Throws for what cannot be written as JSON, such as a record that holds itself. */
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
 * For whatever fails without anybody to tell: `take().catch(reportTo('[links] / take'))`. The page's console is in
 * no support bundle. The main process takes tokens and signed addresses out of every entry.
 */
export const reportTo =
  (scope: string) =>
  (failure: unknown): void =>
    fileLogger({ scope, type: 'error', message: failure })

const makeWriter = (name: ScopeName, type: LogLevel) => (message: unknown) =>
  fileLogger({ scope: tag(name), type, message, isRendererLog: false })

/** What the member clicks and in which fields they type, never what they type. */
export const userTrackLogger = makeWriter(USER_TRACKER, 'debug')
export const networkErrorLogger = makeWriter(NETWORK_ERROR, 'error')
export const fetchLongLogger = makeWriter(FETCH_LONG, 'debug')
export const blankCardLogger = makeWriter(BLANK_CARD, 'debug')

/** One file for each track. */
export function buildAutoUpdateLogger({ trackId, message }: { trackId: string; message: unknown }): void {
  const scope = tag(AUTO_UPDATE_BUILD) + (trackId ? `_${trackId}` : '')
  fileLogger({ scope, message, isRendererLog: false })
}
