/** Every way in which a call to a backend can fail. */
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

/** The server answered with a status outside 200 to 299; `detail` is the reply's text. */
export const FetchErrorWithResponse = makeSerializableErrorCodec('FetchErrorWithResponse', ResponseErrorCodec)
/** The request did not complete. */
export const FetchErrorNetwork = makeSerializableErrorCodec('FetchErrorNetwork', OtherErrorCodec)
/** The server accepted the request, and its reply is not what the operation expects. */
export const FetchErrorDecode = makeSerializableErrorCodec('FetchErrorDecode', OtherErrorCodec)
/** Nobody is signed in, so the call was never sent. */
export const MissingSessionError = makeSerializableErrorCodec('MissingSessionError', noData)

/** Nothing was sent: a colleague has changed the record since the member began. */
export const ChangedMeanwhileError = makeSerializableErrorCodec(
  'ChangedMeanwhileError',
  /** `now` after an edit: the fields that both have changed, as the colleague has left them. */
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

/** Thrown before anything is sent, for a request that cannot be built: another attempt would fail alike. */
export class NeverSentError extends Error {
  override name = 'NeverSentError'
}

function isCausedBy(failure: ExtendedFetchErrors, name: string): boolean {
  const error = failure.load.data?.error
  return typeof error === 'object' && error !== null && 'name' in error && error.name === name
}

/** An abort of the caller's signal ends a request like any lost connection; only its name tells them apart. */
export const isAbort = (failure: ExtendedFetchErrors): boolean => isCausedBy(failure, 'AbortError')

/** The server has taken the call, and not answered in time. */
export const isSilence = (failure: ExtendedFetchErrors): boolean => isCausedBy(failure, 'TimeoutError')

/** The server may have done what it was asked for: its answer never came, or only in part. */
export function isAnswerLost(failure: ExtendedFetchErrors): boolean {
  if (failure.load.sign === 'FetchErrorNetwork') return !wasNeverSent(failure)
  // An answer that came and makes no sense has a list of what is wrong, or none.
  const error = failure.load.sign === 'FetchErrorDecode' && failure.load.data.error
  return typeof error === 'object' && error !== null && 'name' in error
}

/** The file exists, but is too long for a string. */
export const isTooLong = (failure: ExtendedFetchErrors): boolean => isCausedBy(failure, 'TooLongError')

export const wasNeverSent = (failure: ExtendedFetchErrors): boolean => isCausedBy(failure, 'NeverSentError')

/** A log has no use for the query of an address, which may sign it. */
const withoutQuery = (url: string): string => {
  const end = url.indexOf('?')
  return end === -1 ? url : `${url.slice(0, end)}?${REDACTED}`
}

/**
 * The failure as it may stand in a log: mismatches tell their places without the values, and addresses lose
 * their query, also those that a server repeats in its refusal.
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
