/** Judges what members type. A validator takes a text and returns an error key, or null for a valid text. */
export { validateLength } from '../../../shared/text/length.ts'
export * from './error-types.ts'
export { Validation } from './form-validation.ts'
export * from './format-validators.ts'
export * from './limits.ts'
export * from './value-validators.ts'
