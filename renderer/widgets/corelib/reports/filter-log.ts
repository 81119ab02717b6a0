import { Enum, type NameOf } from '../../../../shared/core/enum.ts'
import { visitInSlices } from '../../../foundation/helpers/helpers.ts'

export const LOG_FILTER = Enum('warning', 'error')
export type LogFilterKind = NameOf<typeof LOG_FILTER>

/** The logging category comes first, and the message last. */
const patterns: Record<LogFilterKind, RegExp> = {
  warning: /(?<class>.?): Warning: (?<msg>.+)/,
  error: /(?<class>.?): Error: (?<msg>.+)/,
}

export const getLogFilterRegex = (kind: LogFilterKind): RegExp => patterns[kind]

interface FilteredLog {
  filteredLogList: string[]
  totalWarning: number
  totalError: number
}

/**
 * Counts the warnings and errors of all lines, and returns the lines of the selected kinds. Works in short slices, so
 * that the page stays responsive.
 */
export async function filterLog(
  lines: readonly string[],
  chosen: readonly LogFilterKind[],
): Promise<FilteredLog> {
  const filteredLogList: string[] = []
  const totals = { warning: 0, error: 0 }
  await visitInSlices(lines, (line) => {
    const isWarning = patterns.warning.test(line)
    const isError = patterns.error.test(line)
    if (isWarning) totals.warning += 1
    if (isError) totals.error += 1
    const isKept = (isWarning && chosen.includes('warning')) || (isError && chosen.includes('error'))
    if (isKept) filteredLogList.push(line)
  })
  return { filteredLogList, totalWarning: totals.warning, totalError: totals.error }
}
