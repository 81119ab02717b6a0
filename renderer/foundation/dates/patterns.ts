/** Examples are for Wednesday 13 April 2022, 14:05:09, at UTC+7. */

/** Wed, 13 Apr 2022 14:05:09 */
export const COMMON_FORMAT_DAY_TIMESTAMP = 'ddd, DD MMM YYYY HH:mm:ss'
/** 13 Apr 2022, 14:05:09 */
export const COMMON_FORMAT_TIMESTAMP = 'DD MMM YYYY, HH:mm:ss'
/** 13 Apr 2022, 02:05:09 PM */
export const COMMON_FORMAT_TIMESTAMP_AM_PM = 'DD MMM YYYY, hh:mm:ss A'
/** 13 Apr 2022, 02:05 PM */
export const COMMON_FORMAT_TIMESTAMP_NO_SECOND_AM_PM = 'DD MMM YYYY, hh:mm A'
/** 13 Apr 2022 */
export const COMMON_FORMAT_DATE = 'DD MMM YYYY'
/** 13/04/2022 */
export const COMMON_FORMAT_DATE_WITH_SLASH = 'DD/MM/YYYY'
/** 14:05:09 */
export const COMMON_FORMAT_TIME = 'HH:mm:ss'
/** 02:05:09 PM */
export const COMMON_FORMAT_TIME_AM_PM = 'hh:mm:ss A'
/** 2022-04-13T14:05:09Z: the local time, with the letter as a text. */
export const RFC3339_DATE_FORMAT = 'YYYY-MM-DDTHH:mm:ss[Z]'
/** April 13th, 2022 at 02:05 PM UTC+07:00 */
export const COMMON_FORMAT_DATE_TIME_WITH_TIMEZONE = 'MMMM Do, YYYY [at] hh:mm A [UTC]Z'

// The member's preferred format. These patterns write days and years in lower case.

/** 13 Apr 2022 14:05 */
export const FULL_DATE_FORMAT = 'dd MMM yyyy HH:mm'
/** 13 Apr 2022 14:05:09 */
export const FULL_DATETIME_FORMAT = 'dd MMM yyyy HH:mm:ss'
/** 13 Apr 2022: the setting "US" writes the day first. */
export const FULL_US_DATE_FORMAT = 'dd MMM yyyy'
/** Apr 13 2022: the setting "UK" writes the month first. */
export const FULL_UK_DATE_FORMAT = 'MMM dd yyyy'
/** 14:05:09 */
export const TIME_WITH_SECOND_FORMAT = 'HH:mm:ss'
/** 14:05 */
export const TIME_NO_SECOND_FORMAT = 'HH:mm'
