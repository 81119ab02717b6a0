/** Every way in which a call to a backend can fail. */
import { anything, describeMismatchPaths, number, optional, record, text, union } from '../core/codec.ts'
import type { Mismatch, TypeOf } from '../core/codec.ts'
import { makeSerializableErrorCodec, noData } from '../core/errors.ts'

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

export const FetchErrorsCodec = union(
  FetchErrorWithResponse.codec,
  FetchErrorNetwork.codec,
  FetchErrorDecode.codec,
)
export type FetchErrors = TypeOf<typeof FetchErrorsCodec>

export const ExtendedFetchErrorsCodec = union(FetchErrorsCodec, MissingSessionError.codec)
export type ExtendedFetchErrors = TypeOf<typeof ExtendedFetchErrorsCodec>

export type HTTPError = TypeOf<typeof FetchErrorWithResponse.codec>

const isHTTPError = (failure: ExtendedFetchErrors): failure is HTTPError =>
  failure.load.sign === 'FetchErrorWithResponse'

const matchHTTPError = (failure: ExtendedFetchErrors, code: number): boolean =>
  isHTTPError(failure) && failure.load.data.code === code

export const ExtendedFetchErrorsHelper = { isHTTPError, matchHTTPError }

/** An abort of the caller's signal ends a request like any lost connection; only its name tells them apart. */
export function isAbort(failure: ExtendedFetchErrors): boolean {
  const error = failure.load.data?.error
  return typeof error === 'object' && error !== null && 'name' in error && error.name === 'AbortError'
}

/** Signed addresses open what they name to whoever reads them, so logs never show a query. */
export const withoutQuery = (url: string): string => {
  const end = url.indexOf('?')
  return end === -1 ? url : `${url.slice(0, end)}?[Redacted]`
}

/**
 * The failure as it may stand in a log: mismatches tell their places without the values, and addresses lose
 * their query.
 */
export function loggableFailure(failure: ExtendedFetchErrors): ExtendedFetchErrors {
  const { sign, data } = failure.load
  if (sign === 'FetchErrorWithResponse') {
    return FetchErrorWithResponse.make({ ...data, url: withoutQuery(data.url) })
  }
  if (sign === 'FetchErrorDecode' && Array.isArray(data.error)) {
    return FetchErrorDecode.make({ detail: describeMismatchPaths(data.error as Mismatch[]) })
  }
  return failure
}
