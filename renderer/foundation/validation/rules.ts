/*
 * Turns plain checks into rules, which are functions that return null or an error record. makeRule
 * joins a yes-or-no check with an error that has no data, while makeLengthRule takes the bounds
 * first and puts them into its error. CommonRules keeps its rules next to their error kinds, so
 * that callers can compare a result with the kind that made it.
 */
import { number, optional, record } from '../../../shared/core/codec.ts'
import type { TypeOf } from '../../../shared/core/codec.ts'
import { makeSerializableErrorCodec, noData } from '../../../shared/core/errors.ts'
import type { ErrorKind, ErrorRecord } from '../../../shared/core/errors.ts'

/** Null when the value passes. */
export type ValidationRule<Value> = (value: Value) => ErrorRecord | null

export const LengthBoundsCodec = record({ max: optional(number), min: optional(number) })
export type LengthBounds = TypeOf<typeof LengthBoundsCodec>

export const makeRule =
  <Value>(error: ErrorKind<string, null>, isPassed: (value: Value) => boolean): ValidationRule<Value> =>
  (value) =>
    isPassed(value) ? null : error.make(null)

export const makeLengthRule =
  (error: ErrorKind<string, LengthBounds>) =>
  (bounds: LengthBounds): ValidationRule<string> =>
  ({ length }) => {
    // A missing bound sets no limit. Both bounds are inclusive: with a max of 2, 'ab' passes and
    // 'abc' fails.
    const { min = 0, max = Infinity } = bounds
    return length < min || length > max ? error.make(bounds) : null
  }

const makeError = (name: string) =>
  makeSerializableErrorCodec(`Nimbrel.Validation.CommonRules.${name}`, noData)

const StringIsURLError = makeError('StringIsURLError')
const StringIsNotEmptyError = makeError('StringIsNotEmptyError')
const StringLengthConstrainedError = makeSerializableErrorCodec(
  'Nimbrel.Validation.CommonRules.StringLengthConstrained',
  LengthBoundsCodec,
)

export const CommonRules = {
  StringIsURL: makeRule<string>(StringIsURLError, (text) => URL.canParse(text)),
  StringIsURLError,
  StringIsNotEmpty: makeRule<string>(StringIsNotEmptyError, (text) => text !== ''),
  StringIsNotEmptyError,
  StringLengthConstrained: makeLengthRule(StringLengthConstrainedError),
  StringLengthConstrainedError,
}
