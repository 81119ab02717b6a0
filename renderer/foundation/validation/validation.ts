/** Validates what members type. A validator takes a text and returns an error key, or null for a valid text. */
export { validateLength } from '../../../shared/text/length.ts'
export { validateBadWords } from './bad-words.ts'
export * from './error-types.ts'
export { Validation } from './form-validation.ts'
export * from './format-validators.ts'
export * from './limits.ts'
export {
  getCommonValidationErrorMessage,
  getPasswordCreationValidationErrorMessage,
  useInputValidation,
} from './messages.ts'
export { validatePassword } from './password-rules.ts'
export { estimatePasswordStrength, loadPasswordEstimator, usePasswordEstimator } from './password-strength.ts'
export type { ValidationRule } from './rules.ts'
export { Validator } from './validator.ts'
export * from './value-validators.ts'
