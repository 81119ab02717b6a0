import { dayjs } from './dayjs.ts'
import type { DateInput } from './dayjs.ts'
import {
  COMMON_FORMAT_TIMESTAMP,
  FULL_DATE_FORMAT,
  FULL_DATETIME_FORMAT,
  FULL_UK_DATE_FORMAT,
  FULL_US_DATE_FORMAT,
  TIME_WITH_SECOND_FORMAT,
} from './patterns.ts'

/** Literal texts in brackets, and the two signs that the pattern languages write differently. */
const OTHER_SIGNS = /\[[^\]]*\]|(?<!d)dd(?!d)|yyyy/g

const toLibraryPattern = (pattern: string): string =>
  pattern.replace(OTHER_SIGNS, (sign) => (sign.startsWith('[') ? sign : sign.toUpperCase()))

/** Takes the patterns of both languages, in local time. Returns an empty text for a date that cannot be read. */
export function formatDate(date: DateInput, pattern = FULL_DATE_FORMAT): string {
  const time = dayjs(date)
  return time.isValid() ? time.format(toLibraryPattern(pattern)) : ''
}

export const formatDatetime = (date: DateInput): string => formatDate(date, FULL_DATETIME_FORMAT)

/** "2 days ago", "in 3 hours" */
export const formatDateFromNow = (date: DateInput): string => dayjs(date).fromNow()

interface PreferredFormat {
  date: DateInput
  isUKFormat?: boolean
  /** The time's pattern. Without one the text ends in a blank. */
  extraFormat?: string
  hasCommaSeparator?: boolean
}

export function formatPrefferedDateFormat({
  date,
  isUKFormat = false,
  extraFormat = '',
  hasCommaSeparator = false,
}: PreferredFormat): string {
  const day = isUKFormat ? FULL_UK_DATE_FORMAT : FULL_US_DATE_FORMAT
  return formatDate(date, `${day}${hasCommaSeparator ? ',' : ''} ${extraFormat}`)
}

interface NamedBuild {
  id: string
  build_name: string
  created_at: string
}

/** A build without a name goes by the beginning of its id and its date. */
export function buildName(build: NamedBuild | null | undefined, isUK = false): string {
  if (!build) return ''
  if (build.build_name) return build.build_name
  const date = build.created_at
  const created = isUK
    ? formatPrefferedDateFormat({
        date,
        isUKFormat: true,
        extraFormat: TIME_WITH_SECOND_FORMAT,
        hasCommaSeparator: true,
      })
    : formatDate(date, COMMON_FORMAT_TIMESTAMP)
  return `${build.id.split('-')[0]}${created && ` (${created})`}`
}

/** "GMT+7", "GMT-5", "GMT+5.5" */
export function getLocalTimeZone(): string {
  const eastMinutes = dayjs().utcOffset()
  return `GMT${eastMinutes < 0 ? '-' : '+'}${Math.abs(eastMinutes) / 60}`
}
