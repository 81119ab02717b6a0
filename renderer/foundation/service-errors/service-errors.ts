/** Translates the backend's numeric error codes into texts. */
import { buildSettings } from '../../../shared/build-settings.ts'
import { errorDecoder } from '../../../shared/request/backend-error.ts'
import type { ExtendedFetchErrors } from '../../../shared/request/failures.ts'
import { t } from '../../texts/texts.ts'
import { administratorTexts } from './administrator-texts.ts'
import { memberTexts } from './member-texts.ts'
import type { ErrorTexts } from './member-texts.ts'

const byCode = (texts: ErrorTexts): ReadonlyMap<unknown, string> =>
  new Map(texts.flatMap(([codes, text]) => codes.map((code) => [code, text])))

const textsForMembers = byCode(memberTexts)
const textsForAdministrators = byCode(administratorTexts)

const supportEmail = buildSettings.support.email

const unknownError = () => t('serviceError.unknown', { defaultValue: 'Failed to complete the request' })

function findTextForMember(code: unknown): string | undefined {
  const defaultValue = textsForMembers.get(code)
  return defaultValue && t(`serviceError.${Number(code)}`, { defaultValue, supportEmail })
}

/** The code must be a number: the same digits as a text are unknown. */
export const translateServiceError = (code: unknown): string => findTextForMember(code) ?? unknownError()

export function translateServiceErrorForAdmin(code: unknown): string {
  const defaultValue = textsForAdministrators.get(code)
  return defaultValue ? t(`adminServiceError.${Number(code)}`, { defaultValue }) : unknownError()
}

/** Undefined for codes without a text, so that the caller can show its own. */
export const ServiceErrorTranslator = ({ errorCode }: { errorCode: unknown }): string | undefined =>
  findTextForMember(errorCode)

/**
 * The backend's own message, or `otherwise`. For a reply that could not be decoded, the detail lists its fields and
 * belongs only in the log.
 */
export const readMessage = ({ load }: ExtendedFetchErrors, otherwise?: string): string =>
  load.sign === 'FetchErrorDecode'
    ? (otherwise ?? t('common.decodeResponseFailed'))
    : errorDecoder(load.data?.detail, otherwise)
