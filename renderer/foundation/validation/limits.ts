export { MAX_DISPLAY_NAME_LENGTH } from '../../../shared/api/users/display-name.ts'
export { VALIDATE_LENGTH_DEFAULT_MAX_LENGTH } from '../../../shared/text/length.ts'

/** The largest 32-bit signed integer. */
export const MAX_INTEGER = 2_147_483_647

// Lengths are in UTF-16 code units, as in text fields.
export const MAX_LONG_TEXT_LENGTH = 2000
export const MAX_SHORT_TEXT_LENGTH = 256
export const MAX_EMAIL_LENGTH = 254
