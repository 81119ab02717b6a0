import { Enum, type NameOf } from '../../../shared/core/enum.ts'

export const LOG_FILTER = Enum('warning', 'error')
export type LogFilterKind = NameOf<typeof LOG_FILTER>

/** The category that logged the line stands before, the message after. */
const patterns: Record<LogFilterKind, RegExp> = {
  warning: /(?<class>.?): Warning: (?<msg>.+)/,
  error: /(?<class>.?): Error: (?<msg>.+)/,
}

export const getLogFilterRegex = (kind: LogFilterKind): RegExp => patterns[kind]

/** A frame of the screen is 16 ms: half of it is for this, the rest for the page. */
const SLICE_MS = 8
const LINES_PER_LOOK_AT_THE_CLOCK = 500

const giveWay = () => new Promise<void>((resolve) => void setTimeout(resolve))

interface FilteredLog {
  filteredLogList: string[]
  totalWarning: number
  totalError: number
}

/** Counts the warnings and errors of all lines, and keeps the lines of the chosen kinds. The page stays usable. */
export async function filterLog(
  lines: readonly string[],
  chosen: readonly LogFilterKind[],
): Promise<FilteredLog> {
  const filteredLogList: string[] = []
  const totals = { warning: 0, error: 0 }
  let sliceEndMs = performance.now() + SLICE_MS
  for (const [index, line] of lines.entries()) {
    const isWarning = patterns.warning.test(line)
    const isError = patterns.error.test(line)
    if (isWarning) totals.warning += 1
    if (isError) totals.error += 1
    const isKept = (isWarning && chosen.includes('warning')) || (isError && chosen.includes('error'))
    if (isKept) filteredLogList.push(line)

    if (index % LINES_PER_LOOK_AT_THE_CLOCK === 0 && performance.now() > sliceEndMs) {
      await giveWay()
      sliceEndMs = performance.now() + SLICE_MS
    }
  }
  return { filteredLogList, totalWarning: totals.warning, totalError: totals.error }
}
