/*
 * Extends Day.js at load with the `Do` pattern and `fromNow`, which the formatting code needs.
 */
import dayjs from 'dayjs'
import advancedFormat from 'dayjs/plugin/advancedFormat.js'
import relativeTime from 'dayjs/plugin/relativeTime.js'

dayjs.extend(advancedFormat)
dayjs.extend(relativeTime)

export { dayjs }
export type { ConfigType as DateInput, Dayjs } from 'dayjs'
