import { validateLength } from '../../text/length.ts'

export const MAX_DISPLAY_NAME_LENGTH = 48

export type DisplayNameError = 'empty' | 'invalidFormat' | 'exceedLengthLimit'

export interface DisplayNameOptions {
  allowUnicode?: boolean
  isRequired?: boolean
  strictlyAllowSpecialCharacters?: boolean
  maxLength?: number
}

const defaults: DisplayNameOptions = {
  isRequired: true,
  strictlyAllowSpecialCharacters: true,
  maxLength: MAX_DISPLAY_NAME_LENGTH,
}

function chooseFormat({ allowUnicode, strictlyAllowSpecialCharacters }: DisplayNameOptions): RegExp {
  if (!strictlyAllowSpecialCharacters) return allowUnicode ? /^[\p{L}\p{N}\p{M}]+$/u : /^[A-Za-z0-9_]+$/
  return allowUnicode
    ? /^[\p{L}\p{N}\p{M}]+(?:[',. -][\p{L}\p{N}]+)*$/u
    : /^[\p{L}\p{N}]+(?:[',. -]+[\p{L}\p{N}]+)*$/u
}

/**
 * Returns null for a valid name. If you pass options, missing ones don't get the defaults above: switches are off, and
 * the limit is 256 characters.
 */
function validateDisplayName(text: string, options = defaults): DisplayNameError | null {
  if (text === '') return options.isRequired ? 'empty' : null
  if (!chooseFormat(options).test(text)) return 'invalidFormat'
  const { maxLength } = options
  const isTooLong = validateLength(text, maxLength === undefined ? {} : { max: maxLength }) !== null
  return isTooLong ? 'exceedLengthLimit' : null
}

export const UserInputValidatorHelper = { validateDisplayName }
