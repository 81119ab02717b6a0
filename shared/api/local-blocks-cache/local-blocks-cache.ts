/**
 * A local blocks cache is a server in the studio's network. Builds are downloaded from it instead of from the
 * backend's storage.
 */
import { buildSettings } from '../../build-settings.ts'
import { makeSerializableErrorCodec, noData } from '../../core/errors.ts'
import type { ErrorRecord } from '../../core/errors.ts'
import { isLeft, left, right, tryCatchAsync } from '../../core/result.ts'
import type { Result } from '../../core/result.ts'
import type { FetchErrors } from '../../request/failures.ts'
import { fetchGuardNonJSONImpl } from '../../request/guards.ts'
import { combineURLPaths } from '../../text/urls.ts'

export const LocalBlocksCacheErrors = {
  addressFormatError: makeSerializableErrorCodec('LocalBlocksCacheFormatError', noData),
  signatureError: makeSerializableErrorCodec('LocalBlocksCacheSignatureError', noData),
  responseBodyError: makeSerializableErrorCodec('LocalBlocksCacheResponseBodyError', noData),
}

export type LocalBlocksCacheError = ErrorRecord<
  (typeof LocalBlocksCacheErrors)[keyof typeof LocalBlocksCacheErrors]['signature'],
  null
>

export const LOCAL_BLOCKS_CACHE_SIGNATURE = buildSettings.localBlocksCacheSignature

export const LocalBlocksCache = {
  signatureIsValid: (text: string): boolean => text === LOCAL_BLOCKS_CACHE_SIGNATURE,
}

/** The protocol must be checked, because `host:8080` also parses as a URL (with the protocol "host:"). */
function parseAddress(address: string): string | null {
  const url = URL.parse(address)
  return url && ['http:', 'https:'].includes(url.protocol) ? url.href : null
}

/** Checks that the address that the member typed belongs to a running blocks cache. */
export async function verifyAddress({
  address,
  signal = null,
}: {
  address: string
  signal?: AbortSignal | null
}): Promise<Result<LocalBlocksCacheError | FetchErrors, null>> {
  const url = parseAddress(address)
  if (!url) return left(LocalBlocksCacheErrors.addressFormatError.make(null))
  const reply = await fetchGuardNonJSONImpl(() => fetch(combineURLPaths(url, 'healthz'), { signal }))
  if (isLeft(reply)) return reply
  const body = await tryCatchAsync(
    () => reply.right.text(),
    () => LocalBlocksCacheErrors.responseBodyError.make(null),
  )
  if (isLeft(body)) return body
  return LocalBlocksCache.signatureIsValid(body.right)
    ? right(null)
    : left(LocalBlocksCacheErrors.signatureError.make(null))
}
