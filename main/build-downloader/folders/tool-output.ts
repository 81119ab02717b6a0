/** Reads the tables that the system's disk tools print. */
import type { DiskUsage } from '../../../shared/installers/installation-directories.ts'
import { diskSpaceLog } from './log.ts'

/**
 * Splits the lines below the header into columns. Only a space before a digit or "/" separates columns, since names
 * may contain spaces.
 */
export function parseToolOutput(output: string): string[][] {
  const lines = output
    .split('\n')
    .map((line) => line.trim())
    .filter((line) => line !== '')
  return lines.slice(1).map((line) => line.split(/\s+(?=[\d/])/))
}

export const readWholeNumber = (column: string | undefined): number => Number.parseInt(column ?? '', 10)

// The page only gets an error's message, and looks for these names in it.

export class NoMatchError extends Error {
  override name = 'NoMatchError'
  constructor() {
    super('NoMatchError')
  }
}

export class EmptySizeError extends Error {
  override name = 'EmptySizeError'
  constructor() {
    super('EmptySizeError')
  }
}

export class InvalidPathError extends Error {
  override name = 'InvalidPathError'
}

/**
 * Returns the first disk that matches a folder. Throws if there is none, or if it has no size, like an empty optical
 * drive.
 */
export function assertUsage(matching: DiskUsage[]): DiskUsage {
  const [usage] = matching
  if (!usage) {
    const message = { info: 'NoMatchError', filtered: matching }
    diskSpaceLog.error('mapOutput', message)
    throw new NoMatchError()
  }
  if (!usage.size) throw new EmptySizeError()
  return usage
}
