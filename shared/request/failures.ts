/** All errors of backend calls. */
import {
  anything,
  describeMismatchPaths,
  dictionary,
  number,
  optional,
  record,
  text,
  union,
} from '../core/codec.ts'
import type { Mismatch, TypeOf } from '../core/codec.ts'
import { makeSerializableErrorCodec, noData } from '../core/errors.ts'
import { hideSignatures, REDACTED } from './signed-addresses.ts'

const otherErrorFields = { detail: optional(text), error: optional(anything), traceId: optional(text) }

export const OtherErrorCodec = record(otherErrorFields, 'OtherError')
export const ResponseErrorCodec = record({ code: number, url: text, ...otherErrorFields }, 'ResponseError')

/** The server responded with a status outside 200 to 299. `detail` is the response body. */
export const FetchErrorWithResponse = makeSerializableErrorCodec('FetchErrorWithResponse', ResponseErrorCodec)
/** The request failed without a complete response. */
export const FetchErrorNetwork = makeSerializableErrorCodec('FetchErrorNetwork', OtherErrorCodec)
/** The request succeeded, but the response body is not what the operation expects. */
export const FetchErrorDecode = makeSerializableErrorCodec('FetchErrorDecode', OtherErrorCodec)
/** Nobody is signed in, so no request was sent. */
export const MissingSessionError = makeSerializableErrorCodec('MissingSessionError', noData)

/** Somebody else has changed the record since the member opened it, so nothing was sent. */
export const ChangedMeanwhileError = makeSerializableErrorCodec(
  'ChangedMeanwhileError',
  /** After an edit: the fields that both people changed, with the other person's values. */
  record({ ...otherErrorFields, now: optional(dictionary(anything)) }, 'ChangedMeanwhile'),
)

export const FetchErrorsCodec = union(
  FetchErrorWithResponse.codec,
  FetchErrorNetwork.codec,
  FetchErrorDecode.codec,
)
export type FetchErrors = TypeOf<typeof FetchErrorsCodec>

export const ExtendedFetchErrorsCodec = union(
  FetchErrorsCodec,
  MissingSessionError.codec,
  ChangedMeanwhileError.codec,
)
export type ExtendedFetchErrors = TypeOf<typeof ExtendedFetchErrorsCodec>

export type HTTPError = TypeOf<typeof FetchErrorWithResponse.codec>

const isHTTPError = (failure: ExtendedFetchErrors): failure is HTTPError =>
  failure.load.sign === 'FetchErrorWithResponse'

const matchHTTPError = (failure: ExtendedFetchErrors, code: number): boolean =>
  isHTTPError(failure) && failure.load.data.code === code

export const ExtendedFetchErrorsHelper = { isHTTPError, matchHTTPError }

/** The request could not be built, so nothing was sent. Retrying is pointless. */
export class NeverSentError extends Error {
  override name = 'NeverSentError'
}

function isCausedBy(failure: ExtendedFetchErrors, name: string): boolean {
  const error = failure.load.data?.error
  return typeof error === 'object' && error !== null && 'name' in error && error.name === name
}

/** Aborted by the caller. It looks like a lost connection except for the error's name. */
export const isAbort = (failure: ExtendedFetchErrors): boolean => isCausedBy(failure, 'AbortError')

/** The server did not respond in time. */
export const isSilence = (failure: ExtendedFetchErrors): boolean => isCausedBy(failure, 'TimeoutError')

/** The request may have taken effect on the server, because the response is missing or incomplete. */
export function isAnswerLost(failure: ExtendedFetchErrors): boolean {
  if (failure.load.sign === 'FetchErrorNetwork') return !wasNeverSent(failure)
  // A complete response with an unexpected body has a list of mismatches here, or nothing.
  const error = failure.load.sign === 'FetchErrorDecode' && failure.load.data.error
  return typeof error === 'object' && error !== null && 'name' in error
}

/** The file is too long for a JavaScript string. */
export const isTooLong = (failure: ExtendedFetchErrors): boolean => isCausedBy(failure, 'TooLongError')

export const wasNeverSent = (failure: ExtendedFetchErrors): boolean => isCausedBy(failure, 'NeverSentError')

/** The query may contain a signature, and logs don't need it. */
const withoutQuery = (url: string): string => {
  const end = url.indexOf('?')
  return end === -1 ? url : `${url.slice(0, end)}?${REDACTED}`
}

/**
 * Returns the error without secrets, for logs. Mismatches keep their places but not their values, and addresses lose
 * their query, even in the server's response.
 */
export function loggableFailure(failure: ExtendedFetchErrors): ExtendedFetchErrors {
  const { sign, data } = failure.load
  if (sign === 'FetchErrorWithResponse') {
    const detail = data.detail === undefined ? {} : { detail: hideSignatures(data.detail) }
    return FetchErrorWithResponse.make({ ...data, ...detail, url: withoutQuery(data.url) })
  }
  if (sign === 'FetchErrorDecode' && Array.isArray(data.error)) {
    return FetchErrorDecode.make({ detail: describeMismatchPaths(data.error as Mismatch[]) })
  }
  return sign === 'ChangedMeanwhileError' ? ChangedMeanwhileError.make({ detail: data.detail }) : failure
}
