/*
 * Sorts errors into a few kinds and maps each kind to the key of a translated text. Codec checks
 * separate network, decoding and response failures; for a response, the status code then decides.
 * Every kind has a title, but `messageKeys` leaves out two, which callers must handle before they
 * look up a message.
 */
import {
  FetchErrorDecode,
  FetchErrorNetwork,
  FetchErrorWithResponse,
} from '../../../../shared/request/failures.ts'
import { is5xx, StatusCodes } from '../../../../shared/request/status-codes.ts'
import { t } from '../../../texts/texts.ts'

export type FailureKind =
  | 'network'
  | 'decode'
  | 'server'
  | 'invalidRequest'
  | 'accessDenied'
  | 'notFound'
  | 'unknown'

/**
 * `Partial` makes a lookup possibly undefined, so the compiler knows that an unlisted status needs
 * the fallback.
 */
const kindsOfStatus: Partial<Record<number, FailureKind>> = {
  [StatusCodes.INVALID_REQUEST]: 'invalidRequest',
  [StatusCodes.ACCESS_FORBIDDEN]: 'accessDenied',
  [StatusCodes.NOT_FOUND]: 'notFound',
}

/** Sorts failed backend calls and all other errors by the message that members see. */
export function getFailureKind(error: unknown): FailureKind {
  if (FetchErrorNetwork.codec.is(error)) return 'network'
  if (FetchErrorDecode.codec.is(error)) return 'decode'
  if (!FetchErrorWithResponse.codec.is(error)) return 'unknown'
  const { code } = error.load.data
  // The server range is tested before the table: 503 gives `server`, 404 gives `notFound`, and an
  // unlisted code such as 418 gives `unknown`.
  return is5xx(code) ? 'server' : (kindsOfStatus[code] ?? 'unknown')
}

/**
 * Must have an entry for every kind, or the lookup in `getCommonErrorTitle` does not compile.
 */
const titleKeys = {
  network: 'common.networkError',
  decode: 'common.decodeResponseFailed',
  server: 'common.serverError',
  invalidRequest: 'common.invalidRequest',
  accessDenied: 'common.accessDenied',
  notFound: 'common.dataNotFound',
  unknown: 'common.unknownError',
} as const

export const getCommonErrorTitle = (error: unknown): string => t(titleKeys[getFailureKind(error)])

/** Only the kinds whose message is the same in both kits. */
export const messageKeys = {
  network: 'common.networkErrorMessage',
  server: 'common.serverErrorMessage',
  invalidRequest: 'common.invalidRequestMessage',
  accessDenied: 'common.accessDeniedMessage',
  unknown: 'common.unknownErrorMessage',
} as const
