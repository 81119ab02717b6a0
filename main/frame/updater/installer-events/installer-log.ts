/**
 * The log of installs and uninstalls. It is kept outside the hub's folders, which an uninstall removes, and is written
 * synchronously, since the process ends a moment later.
 */
import { appendFileSync, mkdirSync, renameSync, rmSync, statSync } from 'node:fs'
import path from 'node:path'

import type { Clock } from '../../../../shared/core/clock.ts'
import { getCurrentTimestamp } from '../../../../shared/text/local-time.ts'
import { describeThrown } from '../describe-thrown.ts'

const LARGEST_FILE_BYTES = 1_000_000

interface SquirrelEventFileLoggerOptions {
  logFilePath: string
  clock: Clock
  includeTimestamp?: boolean
  maxLogSizeInBytes?: number
}

/** Accepts any value and never throws. */
export type SquirrelEventFileLogger = Record<'info' | 'warn' | 'error', (value: unknown) => void>

function rollOver(file: string, maxBytes: number): void {
  try {
    const facts = statSync(file, { throwIfNoEntry: false })
    if (!facts || facts.size < maxBytes) return
    rmSync(`${file}.backup`, { force: true })
    renameSync(file, `${file}.backup`)
  } catch (error) {
    console.error('Failed to check log file size: ', error)
  }
}

export function makeSquirrelEventFileLogger({
  logFilePath,
  clock,
  includeTimestamp = true,
  maxLogSizeInBytes = LARGEST_FILE_BYTES,
}: SquirrelEventFileLoggerOptions): SquirrelEventFileLogger {
  const write = (level: string) => (value: unknown) => {
    const time = includeTimestamp ? getCurrentTimestamp(clock.now()) : ''
    const text = JSON.stringify(
      value,
      (_key, part) => (part instanceof Error ? describeThrown(part) : part),
      2,
    )
    rollOver(logFilePath, maxLogSizeInBytes)
    try {
      appendFileSync(logFilePath, `${time} [${level}]: ${text}\n`)
    } catch (error) {
      console.error('Failed to write log: ', error)
    }
  }
  try {
    mkdirSync(path.dirname(logFilePath), { recursive: true })
  } catch (error) {
    console.error('Failed to write log: ', error)
  }
  return { info: write('INFO'), warn: write('WARN'), error: write('ERROR') }
}
