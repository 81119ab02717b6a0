/**
 * One validator for each kind of name, address or id. The format is checked before the length.
 *
 * Validators run on every key press, and on texts of any length. So no pattern may nest one repeated group in another
 * over the same characters: its time would double with every letter.
 */
import { validateLength } from '../../../shared/text/length.ts'
import { ThrownErrorType } from './error-types.ts'
import type { FormatAndLengthError } from './error-types.ts'
import { MAX_DISPLAY_NAME_LENGTH, MAX_EMAIL_LENGTH, MAX_LONG_TEXT_LENGTH } from './limits.ts'

interface Required {
  isRequired?: boolean
}
interface Bounded extends Required {
  maxLength?: number
}
interface Bounds {
  min?: number
  max?: number
}

function validateFormat(
  text: string,
  hasFormat: (text: string) => boolean,
  { isRequired = true, ...bounds }: Required & Bounds,
): FormatAndLengthError | null {
  if (text === '') return isRequired ? 'empty' : null
  return hasFormat(text) ? validateLength(text, bounds) : 'invalidFormat'
}

const makeValidator =
  (format: RegExp, bounds: Bounds = {}) =>
  (text: string, { isRequired }: Required = {}): FormatAndLengthError | null =>
    validateFormat(text, (value) => format.test(value), { isRequired, ...bounds })

const makeBoundedValidator =
  (format: RegExp) =>
  (text: string, { isRequired, maxLength }: Bounded = {}): FormatAndLengthError | null =>
    validateFormat(text, (value) => format.test(value), { isRequired, max: maxLength })

export const validateSecretKey = makeBoundedValidator(/^[^*\s]+$/)
export const validateAlphanumeric = makeBoundedValidator(/^[A-Za-z0-9]+$/)

export const validateCpuSize = makeValidator(/^\d+m$/, { max: 8 })
export const validateMemorySize = makeValidator(/^\d+Mi$/, { max: 9 })
export const validateDockerImage = makeValidator(
  /^[a-z0-9]+(?:[./_-][a-z0-9]+)*(?::[a-z0-9]+(?:[.-][a-z0-9]+)*)?$/,
)
export const validateChannelName = makeValidator(/^[a-z0-9]+(?:-[a-z0-9]+)*$/, { max: 64 })
export const validateEmail = makeValidator(/^[\w+&*-]+(?:\.[\w+&*-]+)*@(?:[A-Za-z0-9-]+\.)+[A-Za-z]{2,7}$/, {
  max: MAX_EMAIL_LENGTH,
})
export const validatePath = makeValidator(/^(?:\/[A-Za-z0-9]+)+$/)
export const validatePermissionResource = makeValidator(/^[A-Z]+(?::(?:[A-Za-z0-9]+|\{[A-Za-z]+\}|\*))*$/)
export const validatePersonName = makeValidator(/^[A-Za-z]+(?:[',. -][A-Za-z]+)*$/, {
  min: 2,
  max: MAX_DISPLAY_NAME_LENGTH,
})
export const validateTag = makeValidator(/^[A-Za-z]+(?:[_:-][A-Za-z]+)*$/, { max: 30 })
export const validateStatisticTag = makeValidator(/^[A-Za-z0-9]+(?:_[A-Za-z0-9]+)*$/, { max: 36 })
export const validateSku = makeValidator(/^[A-Za-z0-9]+(?:[_:-][A-Za-z0-9]+)*$/, { max: 30 })
export const validateTemplateSlug = makeValidator(/^[A-Za-z]+(?:-[A-Za-z]+)*$/)
export const validateTopic = makeValidator(/^[A-Z]+(?:_[A-Z]+)*$/)
export const validateUrl = makeValidator(
  /^(?:(?:https?|ftps?|gopher|telnet|nntp):\/\/|(?:mailto|news|orbis):)(?:%[0-9A-Fa-f]{2}|[A-Za-z0-9()_.!~*';/?:@&=+$,-])+(?:[).!';/?:,][ \t])?$/,
  { max: MAX_LONG_TEXT_LENGTH },
)

/** Only the end of a function name is checked. */
export const validateKubelessHandler = makeValidator(/\w$/)

/**
 * Either only letters, or at least three characters. Of the parts between dashes, only the last one may be a single
 * character.
 */
export const validateKubelessName = makeValidator(
  /^(?:[A-Za-z]+|[A-Za-z][A-Za-z0-9]{2,}|[A-Za-z][A-Za-z0-9]+(?:-+[A-Za-z0-9]{2,})*-+[A-Za-z0-9]+)$/,
  { max: 64 },
)

export function validateAlpha(
  text: string,
  {
    isRequired,
    maxLength,
    isUppercaseOnly = false,
    isLowercaseOnly = false,
  }: Bounded & { isUppercaseOnly?: boolean; isLowercaseOnly?: boolean } = {},
): FormatAndLengthError | null {
  if (isUppercaseOnly && isLowercaseOnly) throw new Error(ThrownErrorType.invalidOption)
  const letters = isUppercaseOnly ? /^[A-Z]+$/ : isLowercaseOnly ? /^[a-z]+$/ : /^[A-Za-z]+$/
  return validateFormat(text, (value) => letters.test(value), { isRequired, max: maxLength })
}

function chooseDisplayNameFormat(allowUnicode: boolean, allowSeparators: boolean): RegExp {
  if (allowUnicode) {
    return allowSeparators ? /^[\p{L}\p{N}\p{M}]+(?:[',. -][\p{L}\p{N}]+)*$/u : /^[\p{L}\p{N}\p{M}]+$/u
  }
  return allowSeparators ? /^\w+(?:[',. -]\w+)*$/ : /^\w+$/
}

interface DisplayNameOptions extends Bounded {
  allowUnicode?: boolean
  /** Allows single apostrophes, commas, full stops, spaces and hyphens between words. */
  strictlyAllowSpecialCharacters?: boolean
}

export function validateDisplayName(
  text: string,
  {
    isRequired,
    allowUnicode = false,
    strictlyAllowSpecialCharacters = true,
    maxLength = MAX_DISPLAY_NAME_LENGTH,
  }: DisplayNameOptions = {},
): FormatAndLengthError | null {
  const format = chooseDisplayNameFormat(allowUnicode, strictlyAllowSpecialCharacters)
  return validateFormat(text, (value) => format.test(value), { isRequired, max: maxLength })
}
