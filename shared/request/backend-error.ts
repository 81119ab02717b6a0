/** The body of the backend's error responses. */
import { decodeJson, isRecord, list, number, optional, record, text } from '../core/codec.ts'
import type { TypeOf } from '../core/codec.ts'
import type { ExtendedFetchErrors } from './failures.ts'

export const NimbrelThirdPartyErrorCodec = record({ field: text, message: text }, 'NimbrelThirdPartyError')

const codec = record(
  {
    errorCode: number,
    errorMessage: text,
    thirdPartyErrors: optional(list(NimbrelThirdPartyErrorCodec)),
    additionalField: optional(record({ failedEmail: optional(list(text)) })),
  },
  'NimbrelBackendError',
)
export type NimbrelBackendError = TypeOf<typeof codec>

export const NimbrelBackendError = {
  codec,
  fromJSONString: (body: string): NimbrelBackendError | null => decodeJson(codec, body),
}

/** Returns the backend's error code, which decides about the message for the member. Null without a code. */
export function extractServiceErrorCode({ load }: ExtendedFetchErrors): number | null {
  if (load.sign !== 'FetchErrorWithResponse') return null
  return NimbrelBackendError.fromJSONString(load.data.detail ?? '')?.errorCode ?? null
}

/** Gateways and proxies reply with a web page, for example while the backend is down. Members must not see its code. */
export const isWebPage = (body: string): boolean => /^\s*</.test(body)

/** Returns a short message for an error response, whatever its body contains. */
export function errorDecoder(body: string | null | undefined, fallback?: string): string {
  const message = fallback || 'An error occurred'
  if (!body) return message
  try {
    const refusal: unknown = JSON.parse(body)
    const stated = isRecord(refusal) ? refusal['errorMessage'] : undefined
    return typeof stated === 'string' && stated !== '' ? stated : message
  } catch {
    return isWebPage(body) ? message : body
  }
}
