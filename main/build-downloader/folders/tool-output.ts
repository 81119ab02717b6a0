/** Reading the tables that the system's disk tools print. */
import type { DiskUsage } from '../../../shared/installers/installation-directories.ts'
import { diskSpaceLog } from './log.ts'

/** The lines under the header, cut into columns. A blank inside a name does not cut it unless a digit or "/" follows. */
export function parseToolOutput(output: string): string[][] {
  const lines = output
    .split('\n')
    .map((line) => line.trim())
    .filter((line) => line !== '')
  return lines.slice(1).map((line) => line.split(/\s+(?=[\d/])/))
}

export const readWholeNumber = (column: string | undefined): number => Number.parseInt(column ?? '', 10)

// The page sees only an error's message, and looks for these names in it.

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

/** The first of the lines that speak of a folder's disk. An empty optical drive has no size. */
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
