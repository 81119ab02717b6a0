/*
 * Names the errors that the validators return, as enum objects with matching types for the
 * compiler. Two shared sets serve the text formats: one joins the length errors with
 * invalidFormat, the other has just empty and invalidFormat. The names per validator are aliases
 * of these same objects, so a key added to a shared set shows up under each of its aliases.
 * ThrownErrorType stands apart, because its value is thrown as an error message and not returned.
 */
import { Enum, ExtendEnum } from '../../../shared/core/enum.ts'
import type { NameOf } from '../../../shared/core/enum.ts'
import { ValidateLengthErrorType } from '../../../shared/text/length.ts'

export { ValidateLengthErrorType }

/** All error keys of the validators. Each has its own message. */
export const CommonValidationErrorType = ExtendEnum(
  ValidateLengthErrorType,
  'invalidFormat',
  'lessThanMinimumValue',
  'exceedMaximumValue',
  'invalidValue',
  'notContainsLetterAndNumber',
  'notContainsUpperCaseAndLowerCase',
  'containsTwoCharactersInArrow',
  'containsBadWords',
)
/**
 * The type may share the constant's name, because TypeScript keeps types and values apart. One
 * import brings both.
 */
export type CommonValidationErrorType = NameOf<typeof CommonValidationErrorType>

/** The message of the error that is thrown for contradicting options. */
export const ThrownErrorType = Enum('invalidOption')

/**
 * Validators typed with this set return empty or invalidFormat themselves and pass on the result
 * of validateLength.
 */
const FormatAndLengthErrorType = ExtendEnum(ValidateLengthErrorType, 'invalidFormat')
export type FormatAndLengthError = NameOf<typeof FormatAndLengthErrorType>

/**
 * Without length errors, a text of the wrong length counts as a wrong format: an order number with
 * 15 digits in place of 16 gives invalidFormat.
 */
const FormatErrorType = Enum('empty', 'invalidFormat')
export type FormatError = NameOf<typeof FormatErrorType>

// Each validator has its own name for its errors, so that a form shows which ones it handles.
export const ValidateAlphaErrorType = FormatAndLengthErrorType
/**
 * The validator itself is spelled validateAlphanumeric, with a small n.
 */
export const ValidateAlphaNumericErrorType = FormatAndLengthErrorType
export const ValidateChannelNameErrorType = FormatAndLengthErrorType
export const ValidateCpuSizeErrorType = FormatAndLengthErrorType
export const ValidateDisplayNameErrorType = FormatAndLengthErrorType
export const ValidateDockerImageErrorType = FormatAndLengthErrorType
export const ValidateEmailErrorType = FormatAndLengthErrorType
export const ValidateKubelessHandlerErrorType = FormatAndLengthErrorType
export const ValidateKubelessNameErrorType = FormatAndLengthErrorType
export const ValidateMemorySizeErrorType = FormatAndLengthErrorType
export const ValidatePathErrorType = FormatAndLengthErrorType
export const ValidatePermissionResourceErrorType = FormatAndLengthErrorType
export const ValidatePersonNameErrorType = FormatAndLengthErrorType
export const ValidateSecretKeyErrorType = FormatAndLengthErrorType
export const ValidateSkuErrorType = FormatAndLengthErrorType
export const ValidateStatisticTagErrorType = FormatAndLengthErrorType
export const ValidateTagErrorType = FormatAndLengthErrorType
export const ValidateTemplateSlugErrorType = FormatAndLengthErrorType
export const ValidateTopicErrorType = FormatAndLengthErrorType
export const ValidateUrlErrorType = FormatAndLengthErrorType

export const ValidateComplexPasswordErrorType = FormatErrorType
export const ValidateOrderNumberErrorType = FormatErrorType
export const ValidateUuidV4WithoutHyphenErrorType = FormatErrorType

export const ValidateNotEmptyErrorType = Enum('empty')
/**
 * There is no invalidFormat here: a text such as '1e3' gives invalidValue, the same key as an
 * excluded number.
 */
export const ValidateNumericErrorType = Enum(
  'empty',
  'lessThanMinimumValue',
  'exceedMaximumValue',
  'invalidValue',
)
export const ValidateBadWordsErrorType = Enum('empty', 'containsBadWords')
