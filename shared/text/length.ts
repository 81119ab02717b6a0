import { Enum } from '../core/enum.ts'
import type { NameOf } from '../core/enum.ts'

export const ValidateLengthErrorType = Enum('empty', 'lessThanLengthLimit', 'exceedLengthLimit')
export const VALIDATE_LENGTH_DEFAULT_MAX_LENGTH = 256

/** Returns null if the length is fine. Throws "invalidOption" if the limits contradict each other. */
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
