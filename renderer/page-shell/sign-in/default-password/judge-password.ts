import {
  getPasswordCreationValidationErrorMessage,
  Validator,
} from '../../../foundation/validation/validation.ts'
import { t } from '../../../texts/texts.ts'

const rules = Validator.PasswordCreationRules

const newPassword = Validator.makeBuilder()
  .addRule(rules.StringIsNotEmpty)
  .addRule(rules.StringLengthConstrained({ min: 10, max: 64 }))
  .addRule(rules.StringIsIncludeLowercase)
  .addRule(rules.StringIsIncludeUppercase)
  .addRule(rules.StringIsIncludeNumber)
  .addRule(rules.StringIsIncludeSpecialCharacters)
  .addRule(rules.StringIsNoMoreThan2SameCharacters)
  .addRule(rules.StringIsStrongPassword)
  .build()

/** Returns a message about the first problem, or null. The guidelines beside the field have the details. */
export function judgeNewPassword(password: string): string | null {
  const [first] = newPassword.validate(password)
  if (!first) return null
  if (password === '') {
    const fieldName = t('changePasswordPage.input.newPassword').toLowerCase()
    return getPasswordCreationValidationErrorMessage(first.load.sign, { fieldName })
  }
  return rules.REGEX_VALID_SPECIAL_CHAR_WITH_LETTERS_AND_NUMBERS.test(password)
    ? t('passwordCreation.validationErrorMessage.invalidFormat')
    : t('passwordCreation.validationErrorMessage.invalidSpecialCharacter')
}

export const judgeRepeatedPassword = (password: string, repeated: string): string | null =>
  rules.StringIsMatched({ str: repeated, secondStr: password })
    ? t('passwordCreation.validationErrorMessage.passwordMismatch')
    : null
