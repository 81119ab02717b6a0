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

/**
 * Finds what our patterns write differently from Day.js: days as "dd" and years as "yyyy". Literal text in brackets
 * stays as it is.
 */
const OTHER_SIGNS = /\[[^\]]*\]|(?<!d)dd(?!d)|yyyy/g

const toLibraryPattern = (pattern: string): string =>
  pattern.replace(OTHER_SIGNS, (sign) => (sign.startsWith('[') ? sign : sign.toUpperCase()))

/** Formats in local time. Accepts the patterns of both notations. Returns an empty text for an invalid date. */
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
  /** Pattern of the time. Without one, the text ends in a space. */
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

/** A build without a name is called by the start of its id and its date. */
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
