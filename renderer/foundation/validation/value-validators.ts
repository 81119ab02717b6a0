import type { NameOf } from '../../../shared/core/enum.ts'
import {
  hasDigit,
  hasLowercase,
  hasOnlyAllowedCharacters,
  hasSpecialCharacter,
  hasThreeInARow,
  hasUppercase,
} from './character-rules.ts'
import { ThrownErrorType } from './error-types.ts'
import type { FormatError, ValidateNumericErrorType } from './error-types.ts'

export const validateNotEmpty = (text: string): 'empty' | null => (text === '' ? 'empty' : null)

const makeValidator =
  (hasFormat: (text: string) => boolean) =>
  (text: string, { isRequired = true }: { isRequired?: boolean } = {}): FormatError | null => {
    if (text === '') return isRequired ? 'empty' : null
    return hasFormat(text) ? null : 'invalidFormat'
  }

function isComplexPassword(text: string): boolean {
  const classes = [hasDigit, hasUppercase, hasLowercase, hasSpecialCharacter]
  return (
    text.length >= 8 &&
    text.length <= 32 &&
    hasOnlyAllowedCharacters(text) &&
    classes.filter((isHeld) => isHeld(text)).length >= 3 &&
    !hasThreeInARow(text)
  )
}

export const validateComplexPassword = makeValidator(isComplexPassword)
export const validateOrderNumber = makeValidator((text) => /^O\d{16}$/.test(text))
export const validateUuidV4WithoutHyphen = makeValidator((text) =>
  /^[0-9a-f]{12}4[0-9a-f]{3}[89ab][0-9a-f]{15}$/.test(text),
)

interface NumericOptions {
  isRequired?: boolean
  min?: number
  max?: number
  excludedNumbers?: readonly number[]
}

export function validateNumeric(
  text: string,
  {
    isRequired = true,
    min = Number.MIN_SAFE_INTEGER,
    max = Number.MAX_SAFE_INTEGER,
    excludedNumbers = [],
  }: NumericOptions = {},
): NameOf<typeof ValidateNumericErrorType> | null {
  if (max < min) throw new Error(ThrownErrorType.invalidOption)
  if (text === '') return isRequired ? 'empty' : null
  const value = Number(text)
  const isDecimal = /^[+-]?(?:\d*\.)?\d+$/.test(text)
  if (!isDecimal || excludedNumbers.includes(value)) return 'invalidValue'
  if (value < min) return 'lessThanMinimumValue'
  return value > max ? 'exceedMaximumValue' : null
}
