import { Enum } from '../core/enum.ts'
import type { NameOf } from '../core/enum.ts'

export const ValidateLengthErrorType = Enum('empty', 'lessThanLengthLimit', 'exceedLengthLimit')
export const VALIDATE_LENGTH_DEFAULT_MAX_LENGTH = 256

/** Null for an acceptable text. Throws "invalidOption" for limits that contradict each other. */
export function validateLength(
  text: string,
  {
    min = 1,
    max = VALIDATE_LENGTH_DEFAULT_MAX_LENGTH,
    isRequired = true,
  }: { min?: number; max?: number; isRequired?: boolean } = {},
): NameOf<typeof ValidateLengthErrorType> | null {
  if (min < 0 || max < 0 || max < min) throw new Error('invalidOption')
  if (text.length === 0) return isRequired ? 'empty' : null
  if (text.length < min) return 'lessThanLengthLimit'
  return text.length > max ? 'exceedLengthLimit' : null
}
