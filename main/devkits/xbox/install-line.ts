/** Reads the lines that xbapp prints during an install. */
import { left, right } from '../../../shared/core/result.ts'
import type { Result } from '../../../shared/core/result.ts'
import { XBAppInstallUnknownError } from '../../../shared/devkits/xbox/errors.ts'
import type { XBAppInstallLine } from '../../../shared/devkits/xbox/records.ts'

type PlainMeaning = Exclude<XBAppInstallLine['t'], 'install-percentage'>

const SENTENCES: readonly [beginning: string, t: PlainMeaning][] = [
  ['Path does not point to a URI/ODD or local path to an application package.', 'package-not-found'],
  ['The package was not found. Please check the path or package name.', 'package-not-found'],
  ['The operation completed successfully', 'streaming-success'],
  [
    'This app for a future console is not forward compatible with the current console.',
    'not-forward-compatible',
  ],
  [
    'The package could not be installed because a higher version of this package is already installed.',
    'package-lower-version',
  ],
]

function readPercent(word: string | undefined): number | null {
  const number = word?.endsWith('%') ? word.slice(0, -1) : ''
  return number === '' || Number.isNaN(Number(number)) ? null : Number(number)
}

/** Reads words such as "Launch 12% Package 3%". */
function readPercentages([, launch, , all]: readonly string[]): XBAppInstallLine | null {
  const percentageLaunch = readPercent(launch)
  const percentagePackage = readPercent(all)
  if (percentageLaunch === null || percentagePackage === null) return null
  return { t: 'install-percentage', percentageLaunch, percentagePackage }
}

function readProgress(words: readonly string[]): XBAppInstallLine | null {
  // The tool may print the time before the line.
  const readings = [words.slice(1), words]
  const begins = (beginning: string) =>
    readings.find((reading) => reading.join(' ').startsWith(beginning)) ?? null
  if (begins('Registered for streaming:')) {
    return { t: 'install-percentage', percentageLaunch: 0, percentagePackage: 0 }
  }
  if (begins('Streaming failed')) return { t: 'streaming-failed' }
  const percentages = begins('Launch')
  return percentages && readPercentages(percentages)
}

/** Null for a blank line. */
export function parseLine(
  line: string,
): Result<ReturnType<typeof XBAppInstallUnknownError.make>, XBAppInstallLine | null> {
  const said = line.trim()
  if (said === '') return right(null)
  const sentence = SENTENCES.find(([beginning]) => said.startsWith(beginning))
  const meaning = sentence ? { t: sentence[1] } : readProgress(said.split(/\s+/))
  return meaning ? right(meaning) : left(XBAppInstallUnknownError.make(said.slice(0, 200)))
}
