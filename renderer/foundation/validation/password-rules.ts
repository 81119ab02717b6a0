/*
 * Judges a new password in two ways that share the same character checks and strength estimate.
 * PasswordCreationRules offers separate rules that return null or an error record, so that a
 * builder can collect the failures in order. validatePassword runs the checks at once and returns
 * a checklist for display. Both depend on the estimator: until it has loaded, the score is 0 and
 * the strength rule fails, so callers must load it first or judge again afterwards.
 */
import { makeSerializableErrorCodec, noData } from '../../../shared/core/errors.ts'
import {
  hasDigit,
  hasLowercase,
  hasOnlyAllowedCharacters,
  hasSpecialCharacter,
  hasThreeInARow,
  hasUppercase,
  REGEX_SPECIAL_CHARACTER,
  REGEX_VALID_SPECIAL_CHAR_WITH_LETTERS_AND_NUMBERS,
} from './character-rules.ts'
import { estimatePasswordStrength, STRONG_ENOUGH } from './password-strength.ts'
import { LengthBoundsCodec, makeLengthRule, makeRule } from './rules.ts'

/** A repeated text, and the text that it must match. */
export interface RepeatedText {
  /**
   * The emptiness rule looks at this text alone, not at the second one.
   */
  str: string
  secondStr: string
}

const makeError = (sign: string) => makeSerializableErrorCodec(sign, noData)

/**
 * getPasswordCreationValidationErrorMessage compares with this exact sign. If it changes, an empty
 * field loses its message.
 */
const StringIsNotEmptyError = makeError('isEmpty')
/**
 * Carries the bounds that the rule was made with, such as min 10 and max 32.
 */
const StringLengthConstrainedError = makeSerializableErrorCodec('lengthIsNotMatched', LengthBoundsCodec)
const StringIsIncludeUppercaseError = makeError('isNotIncludeUppercase')
const StringIsIncludeLowercaseError = makeError('isNotIncludeLowercase')
const StringIsIncludeNumberError = makeError('isNotIncludeNumber')
const StringIsIncludeSpecialCharactersError = makeError('isNotIncludeSpecialCharacters')
/**
 * Reported when the rule is broken, so 'aaa' gets this sign.
 */
const StringIsNoMoreThan2SameCharactersError = makeError('isNoMoreThan2SameCharacters')
const StringIsStrongPasswordError = makeError('isNotStrongPassword')
const StringIsMatchedError = makeError('isNotMatched')

/**
 * Both checks are needed: 'Ábcdefgh1!' has a special character, but fails because Á is not
 * allowed. The rule then reports the same sign as for a missing special character.
 */
const holdsSpecialCharacters = (text: string) => hasOnlyAllowedCharacters(text) && hasSpecialCharacter(text)

/**
 * The rules do not depend on each other, and 'aaa' can break five of them at once.
 * StringLengthConstrained is the exception in use: it must be called with bounds first, and that
 * call returns the rule.
 */
export const PasswordCreationRules = {
  REGEX_SPECIAL_CHARACTER,
  REGEX_VALID_SPECIAL_CHAR_WITH_LETTERS_AND_NUMBERS,

  StringIsNotEmpty: makeRule<string | RepeatedText>(
    StringIsNotEmptyError,
    (value) => (typeof value === 'string' ? value : value.str) !== '',
  ),
  StringIsNotEmptyError,
  StringLengthConstrained: makeLengthRule(StringLengthConstrainedError),
  StringLengthConstrainedError,
  StringIsIncludeUppercase: makeRule(StringIsIncludeUppercaseError, hasUppercase),
  StringIsIncludeUppercaseError,
  StringIsIncludeLowercase: makeRule(StringIsIncludeLowercaseError, hasLowercase),
  StringIsIncludeLowercaseError,
  StringIsIncludeNumber: makeRule(StringIsIncludeNumberError, hasDigit),
  StringIsIncludeNumberError,
  StringIsIncludeSpecialCharacters: makeRule(StringIsIncludeSpecialCharactersError, holdsSpecialCharacters),
  StringIsIncludeSpecialCharactersError,
  StringIsNoMoreThan2SameCharacters: makeRule<string>(
    StringIsNoMoreThan2SameCharactersError,
    (text) => !hasThreeInARow(text),
  ),
  StringIsNoMoreThan2SameCharactersError,
  StringIsStrongPassword: makeRule<string>(
    StringIsStrongPasswordError,
    (text) => estimatePasswordStrength(text) >= STRONG_ENOUGH,
  ),
  StringIsStrongPasswordError,
  /** A plain text always fails, because there is nothing to match it with. */
  StringIsMatched: makeRule<string | RepeatedText>(
    StringIsMatchedError,
    (value) => typeof value !== 'string' && value.secondStr !== '' && value.secondStr === value.str,
  ),
  StringIsMatchedError,
}

/** The guidelines beside a password field, and whether the password follows each of them. */
export interface PasswordChecklist {
  /**
   * Both ends are included: 10 and 32 characters pass, 9 and 33 do not.
   */
  containValidLength: boolean
  /**
   * Accented capitals do not count, so 'Ábcdefgh1!' gets false.
   */
  containUppercase: boolean
  containLowercase: boolean
  containNumber: boolean
  /**
   * Also false when the password holds a character that is not allowed.
   */
  containSpecialCharacter: boolean
  /** True for a password with the same character three times in a row, and for an empty one. */
  contain2SameCharacterInARow: boolean
  /** From 0 (weakest) to 4. */
  passwordStrengthScore: number
}

/**
 * The length limits are written here and are separate from the bounds passed to
 * StringLengthConstrained, so a change to one must be made to the other as well.
 */
export const validatePassword = (text: string): PasswordChecklist => ({
  containValidLength: text.length >= 10 && text.length <= 32,
  containUppercase: hasUppercase(text),
  containLowercase: hasLowercase(text),
  containNumber: hasDigit(text),
  containSpecialCharacter: holdsSpecialCharacters(text),
  contain2SameCharacterInARow: text === '' || hasThreeInARow(text),
  passwordStrengthScore: estimatePasswordStrength(text),
})
