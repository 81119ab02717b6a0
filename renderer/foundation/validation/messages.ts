import { capitalizeFirstLetter } from '../../../shared/text/strings.ts'
import { t } from '../../texts/texts.ts'

/** The field's name and limits, for use in the message. */
export interface MessageValues {
  fieldName?: string
  minLength?: number
  maxLength?: number
  min?: number
  max?: number
}

type Message = (values: Record<keyof MessageValues, string | number>) => string

const commonMessages = new Map<string, Message>([
  ['empty', (values) => t('common.validationErrorMessage.empty', values)],
  ['lessThanLengthLimit', (values) => t('common.validationErrorMessage.lessThanLengthLimit', values)],
  ['exceedLengthLimit', (values) => t('common.validationErrorMessage.exceedLengthLimit', values)],
  ['invalidFormat', (values) => t('common.validationErrorMessage.invalidFormat', values)],
  ['lessThanMinimumValue', (values) => t('common.validationErrorMessage.lessThanMinimumValue', values)],
  ['exceedMaximumValue', (values) => t('common.validationErrorMessage.exceedMaximumValue', values)],
  ['invalidValue', (values) => t('common.validationErrorMessage.invalidValue', values)],
])

const noValues = { fieldName: '', minLength: '', maxLength: '', min: '', max: '' }

/** The message for a validator's error key. Null when there is no error. */
export function getCommonValidationErrorMessage(
  error: string | null | undefined,
  values: MessageValues = {},
): string | null {
  if (!error) return null
  const message = commonMessages.get(error)
  if (message) return capitalizeFirstLetter(message({ ...noValues, ...values }))
  return t('common.validationErrorMessage.default')
}

const inputValidation = { getCommonValidationErrorMessage }

export const useInputValidation = () => inputValidation

/**
 * The message for an error of the password rules. Only an empty field has a text, because the guidelines beside the
 * field explain the other errors.
 */
export function getPasswordCreationValidationErrorMessage(
  sign: string | null | undefined,
  { fieldName = '' }: MessageValues = {},
): string | null {
  if (!sign) return null
  return sign === 'isEmpty'
    ? capitalizeFirstLetter(t('passwordCreation.validationErrorMessage.empty', { fieldName }))
    : t('passwordCreation.validationErrorMessage.default')
}
