/** Reads what xbapp prints about the apps on a devkit. */
import { left, right } from '../../../shared/core/result.ts'
import type { Result } from '../../../shared/core/result.ts'
import type { XBAppPackage } from '../../../shared/devkits/xbox/records.ts'

const SUCCESS = 'The operation completed successfully.'

/** An app is identified by its package family and its id: "Comet_8wekyb3d8bbwe!Game". */
const AUMID_SIGN = '!'

export const getAumid = ({ packageFamilyName, applicationId }: XBAppPackage): string =>
  packageFamilyName + AUMID_SIGN + applicationId

/** Each package is followed by its apps. */
function readApps(lines: readonly string[]): XBAppPackage[] {
  const apps: XBAppPackage[] = []
  let packageFullName: string | null = null
  for (const line of lines) {
    if (!line.includes(AUMID_SIGN)) {
      packageFullName = line
      continue
    }
    const [packageFamilyName, applicationId, ...rest] = line.split(AUMID_SIGN)
    if (packageFullName === null || !packageFamilyName || !applicationId || rest.length > 0) continue
    apps.push({ packageFullName, packageFamilyName, applicationId })
  }
  return apps
}

/** Left says what is wrong with the output. */
export function parseList(output: string): Result<string, XBAppPackage[]> {
  const [heading = '', ...lines] = output.trim().split('\n')
  if (!heading.startsWith('Registered Applications by Package Full Name:')) {
    return left(`lines 0: ${heading}`)
  }
  const end = lines.findIndex((line) => line.startsWith(SUCCESS))
  if (end === -1) return left('entries not closed with success message')
  const entries = lines.slice(0, end).map((line) => line.trim())
  return right(readApps(entries.filter((line) => line !== '')))
}

const trimLines = (output: string): string[] => output.split('\n').map((line) => line.trim())

/** Whether the app runs. */
export function parseQuery(output: string): boolean {
  const state = trimLines(output).find((line) =>
    /^Package execution state: (1 \(running\)|0 \(unknown\))/.test(line),
  )
  return state?.includes('(running)') ?? false
}

/** Null when the output says neither. */
export function parseOutcome(output: string): 'success' | 'param-invalid' | null {
  const lines = trimLines(output)
  if (lines.some((line) => line.startsWith(SUCCESS))) return 'success'
  const isInvalid = lines.some((line) => line.startsWith('The application parameter is missing or invalid.'))
  return isInvalid ? 'param-invalid' : null
}
