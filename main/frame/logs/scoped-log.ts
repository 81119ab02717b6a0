/**
 * The log of the whole hub: one line for each entry, in a file chosen by the entry's scope. Any code of the main
 * process may write to it. Entries are dropped until the start has opened the log.
 */
import path from 'node:path'

import type { Clock } from '../../../shared/core/clock.ts'
import { FileLoggerType, RendererMainScopeEnum } from '../../../shared/frame/logs.ts'
import type { LogEntry, LogLevel } from '../../../shared/frame/logs.ts'
import { getCurrentTimestamp } from '../../../shared/text/local-time.ts'
import { makeLineFile } from './line-file.ts'
import type { LineFile } from './line-file.ts'
import { redact } from './redact.ts'
import { chooseLogFile } from './scope-file.ts'

interface ScopedLogOptions {
  folder: string
  clock: Clock
  /** Keeps the signatures of addresses in the log, for looking into failed downloads. */
  showSignedUrls: boolean
}

let open: (ScopedLogOptions & { files: Map<string, LineFile> }) | null = null

export function openScopedLog(options: ScopedLogOptions): void {
  open = { ...options, files: new Map() }
}

export function writeLogEntry({ level, scope, text }: LogEntry): void {
  if (!open || !Object.hasOwn(FileLoggerType, level)) return
  const { folder, clock, files, showSignedUrls } = open
  const name = chooseLogFile(scope)
  let file = files.get(name)
  if (!file) files.set(name, (file = makeLineFile(path.join(folder, name))))
  const line = `[${getCurrentTimestamp(clock.now())}] [${level}] ${scope} ${text}`
  file.write(redact(line, { showSignedUrls }))
}

/** Resolves once all entries so far are in their files. */
export async function scopedLogSettled(): Promise<void> {
  await Promise.all([...(open?.files.values() ?? [])].map((file) => file.settled()))
}

/** Returns a string as it is, and anything else as JSON that includes the details of errors. */
function toText(message: unknown): string {
  if (typeof message === 'string') return message
  try {
    return JSON.stringify(message, describeError) ?? String(message)
  } catch {
    return String(message)
  }
}

/** Copies only chosen fields, since the error of a failed program also contains its arguments. */
function describeError(_key: string, value: unknown): unknown {
  if (!(value instanceof Error)) return value
  const { name, message, stack, cause } = value
  return { name, message, stack, cause }
}

export interface MainLogEntry {
  /** The operation and its step, such as "[main.application] / onFocus". */
  scope: string
  type?: LogLevel
  message: unknown
}

export function fileLoggerMain({ scope, type = 'debug', message }: MainLogEntry): void {
  writeLogEntry({ level: type, scope: `[MAIN] ${scope}`, text: toText(message) })
}

/**
 * The log of one part of the hub: `const log = partLog('StateManager')`, then `log.error('save', { key, error })`
 * for an entry under "[StateManager] / save".
 */
export function partLog(part: string) {
  const writer = (type: LogLevel) => (step: string, message: unknown) =>
    fileLoggerMain({ scope: step ? `[${part}] / ${step}` : `[${part}]`, type, message })
  return { debug: writer('debug'), error: writer('error') }
}

/** Logs the output of a running game, in a separate file for each control. */
export function playingLogger({ controlId, message }: { controlId?: string; message: unknown }): void {
  const tag = `[${RendererMainScopeEnum.PLAYING_BUILD}]`
  writeLogEntry({
    level: 'debug',
    scope: controlId ? `${tag}_${controlId}` : tag,
    text: toText(message),
  })
}

export function assistantLogger({ scope, message }: { scope: string; message: unknown }): void {
  const tag = `[${RendererMainScopeEnum.ASSISTANT}]`
  writeLogEntry({ level: 'debug', scope: `${tag} ${scope}`, text: toText(message) })
}
