/** Text files for single operations, and a copy of the console's output for as long as the hub runs. */
import { mkdir, writeFile } from 'node:fs/promises'
import path from 'node:path'
import { inspect } from 'node:util'

import { systemClock } from '../../../shared/core/clock.ts'
import type { Clock } from '../../../shared/core/clock.ts'
import { anything } from '../../../shared/core/codec.ts'
import type { TypeOf } from '../../../shared/core/codec.ts'
import { makeSerializableErrorCodec } from '../../../shared/core/errors.ts'
import { BaseAppEvent } from '../../../shared/core/events.ts'
import type { Unsubscribe } from '../../../shared/core/events.ts'
import { left, right } from '../../../shared/core/result.ts'
import type { Result } from '../../../shared/core/result.ts'
import { makeLineFile } from './line-file.ts'
import { redact } from './redact.ts'
import { isPlainFileName } from './scope-file.ts'
import { makeTimeString } from './time-string.ts'

export const FileLoggerInitError = makeSerializableErrorCodec('FileLoggerInitError', anything)

type Print = (...values: unknown[]) => void
const PRINTERS = ['log', 'info', 'warn', 'error'] as const
export type LogConsole = Record<(typeof PRINTERS)[number], Print>

export interface FileLogger {
  readonly events: BaseAppEvent<{ close: null }>
  readonly filePath: string
  readonly console: LogConsole
  /** Resolves once everything printed so far is in the file. */
  close(): Promise<void>
}

interface FileLoggerOptions {
  dir: string
  /** A plain name without ".txt", which is added. */
  fileName?: string
  clock?: Clock
  showSignedUrls?: boolean
}

/** Empties an existing file of the same name. */
async function make({
  dir,
  clock = systemClock,
  fileName = `generic_${makeTimeString(clock.now())}`,
  showSignedUrls = false,
}: FileLoggerOptions): Promise<Result<TypeOf<typeof FileLoggerInitError.codec>, FileLogger>> {
  const filePath = path.join(dir, `${fileName}.txt`)
  try {
    if (!isPlainFileName(fileName)) throw new Error('The name of a log must be a plain file name')
    await mkdir(dir, { recursive: true })
    await writeFile(filePath, '')
  } catch (thrown) {
    const { code, message } = thrown as NodeJS.ErrnoException
    return left(FileLoggerInitError.make({ code, message }))
  }
  const file = makeLineFile(filePath)
  const events: FileLogger['events'] = new BaseAppEvent()
  const print: Print = (...values) => file.write(redact(values.map(toText).join(' '), { showSignedUrls }))
  return right({
    events,
    filePath,
    console: { log: print, info: print, warn: print, error: print },
    close() {
      events.emit('close', null)
      return file.settled()
    },
  })
}

const toText = (value: unknown) => (typeof value === 'string' ? value : inspect(value))

/**
 * Copies everything that is printed to the console into the file, until the logger is closed or the returned function
 * is called.
 */
function bindToGlobalConsole(logger: FileLogger, clock: Clock = systemClock): Unsubscribe {
  let isBound = true
  const replaced = PRINTERS.map((name) => {
    const original = console[name]
    const print: Print = (...values) => {
      original.apply(console, values)
      if (isBound) logger.console[name](`[${makeTimeString(clock.now())}]`, ...values)
    }
    console[name] = print
    return { name, original, print }
  })
  const unbind = () => {
    isBound = false
    for (const { name, original, print } of replaced) if (console[name] === print) console[name] = original
  }
  logger.events.subscribe('close', unbind)
  return unbind
}

export const FileLogger = { make, bindToGlobalConsole }
