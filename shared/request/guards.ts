/**
 * Guards run a request and return a `Result`. Everything that is thrown becomes an error record. Build the URL inside
 * `doFetch`, so that this includes errors for invalid URLs.
 */
import { systemClock } from '../core/clock.ts'
import type { Clock } from '../core/clock.ts'
import { decode, describeMismatches } from '../core/codec.ts'
import type { Codec } from '../core/codec.ts'
import { BaseAppEvent } from '../core/events.ts'
import { isLargeText, parseLargeJson } from '../core/parse-json.ts'
import { isLeft, left, right } from '../core/result.ts'
import type { Result } from '../core/result.ts'
import {
  FetchErrorDecode,
  FetchErrorNetwork,
  FetchErrorWithResponse,
  isAbort,
  loggableFailure,
} from './failures.ts'
import type { FetchErrors } from './failures.ts'
import { LONGEST_TEXT, readFileText } from './file-text.ts'
import { hideSignatures } from './signed-addresses.ts'
import { is2xx } from './status-codes.ts'

export type DoFetch = () => Promise<Response>
export type Fetched<T> = Result<FetchErrors, T>

type SlowCallError = 'FetchErrorDecode' | 'maybeJSONFetchErrorDecode' | 'FetchErrorWithResponse'

export interface SlowCall {
  url: string
  errorType?: SlowCallError
  /** In seconds. */
  fetchDuration: number
}

/** Shared by all calls of the process. */
export const fetchGuardEvents = new BaseAppEvent<{ error: FetchErrors; fetchLong: SlowCall }>()

const SLOW_CALL_SECONDS = 15
const NO_CONTENT = new Set([202, 204])

/**
 * Converts an exception into a plain record, which can be sent to another process. Signatures are removed, because the
 * message for an invalid URL contains that URL.
 */
function describeException(thrown: unknown): { name: string; message: string; cause?: string } {
  if (!(thrown instanceof Error)) return { name: 'Error', message: hideSignatures(String(thrown)) }
  const { name, cause } = thrown
  const message = hideSignatures(thrown.message)
  const code = cause instanceof Error && 'code' in cause ? cause.code : undefined
  return typeof code === 'string' ? { name, message, cause: code } : { name, message }
}

function networkError(thrown: unknown): FetchErrors {
  const error = describeException(thrown)
  return FetchErrorNetwork.make({ detail: error.message, error })
}

async function send(doFetch: DoFetch): Promise<Fetched<Response>> {
  try {
    return right(await doFetch())
  } catch (thrown) {
    return left(networkError(thrown))
  }
}

async function readRefusal(response: Response): Promise<FetchErrors> {
  try {
    return FetchErrorWithResponse.make({
      code: response.status,
      url: response.url,
      traceId: response.headers.get('x-tx-traceid') ?? '',
      detail: await response.text(),
    })
  } catch (thrown) {
    return networkError(thrown)
  }
}

function unreadableBody(thrown: unknown): FetchErrors {
  const error = describeException(thrown)
  return FetchErrorDecode.make({ detail: error.message, error })
}

async function readText(response: Response): Promise<Fetched<string>> {
  try {
    return right(await response.text())
  } catch (thrown) {
    return left(unreadableBody(thrown))
  }
}

/** The original message contains a part of the text, which may be a token. */
async function readJSON(text: string): Promise<Fetched<unknown>> {
  try {
    return right(isLargeText(text) ? await parseLargeJson(text) : JSON.parse(text))
  } catch {
    const detail = text === '' ? 'Unexpected end of JSON input' : 'The reply is not JSON'
    return left(FetchErrorDecode.make({ detail }))
  }
}

function check<T>(codec: Codec<T>, value: unknown): Fetched<T> {
  const decoded = decode(codec, value)
  if (!isLeft(decoded)) return decoded
  return left(FetchErrorDecode.make({ detail: describeMismatches(decoded.left), error: decoded.left }))
}

/** Like `fetchGuard`, but doesn't log errors or emit events for them. */
export async function fetchGuardImpl<T>(
  doFetch: DoFetch,
  codec: Codec<T>,
  clock: Clock = systemClock,
): Promise<Fetched<T>> {
  const startedAt = clock.now()
  const sent = await send(doFetch)
  if (isLeft(sent)) return sent
  const response = sent.right

  const reportSlowCall = (errorType?: SlowCallError) => {
    const fetchDuration = (clock.now() - startedAt) / 1000
    if (fetchDuration <= SLOW_CALL_SECONDS) return
    fetchGuardEvents.emit('fetchLong', { url: response.url, ...(errorType && { errorType }), fetchDuration })
  }

  if (!is2xx(response.status)) {
    reportSlowCall('FetchErrorWithResponse')
    return left(await readRefusal(response))
  }
  let value: unknown = null
  if (!NO_CONTENT.has(response.status)) {
    const body = await readText(response)
    const read = isLeft(body) ? body : await readJSON(body.right)
    if (isLeft(read)) {
      reportSlowCall('maybeJSONFetchErrorDecode')
      return read
    }
    value = read.right
  }
  const checked = check(codec, value)
  reportSlowCall(isLeft(checked) ? 'FetchErrorDecode' : undefined)
  return checked
}

/** For responses with a JSON body. The body of a 202 or 204 is not read and counts as null. */
export async function fetchGuard<T>(doFetch: DoFetch, codec: Codec<T>, clock?: Clock): Promise<Fetched<T>> {
  const result = await fetchGuardImpl(doFetch, codec, clock)
  if (!isLeft(result)) return result
  const failure = result.left
  fetchGuardEvents.emit('error', failure)
  if (!isAbort(failure)) {
    const { sign, data } = loggableFailure(failure).load
    console.error(`${failure.kind}\n${sign}\n${JSON.stringify(data?.error)}\n${data?.detail}\n`)
  }
  return result
}

/** Like `fetchGuardNonJSON`, but doesn't log errors or emit events for them. */
export async function fetchGuardNonJSONImpl(doFetch: DoFetch): Promise<Fetched<Response>> {
  const sent = await send(doFetch)
  if (isLeft(sent) || is2xx(sent.right.status)) return sent
  return left(await readRefusal(sent.right))
}

/** Returns the `Response` of a successful request without reading its body. */
export async function fetchGuardNonJSON(doFetch: DoFetch): Promise<Fetched<Response>> {
  const result = await fetchGuardNonJSONImpl(doFetch)
  if (isLeft(result)) {
    fetchGuardEvents.emit('error', result.left)
    console.error(JSON.stringify(loggableFailure(result.left)))
  }
  return result
}

function tooLong(): FetchErrors {
  const detail = `A file of more than ${LONGEST_TEXT} bytes is too long for a text`
  return FetchErrorDecode.make({ detail, error: { name: 'TooLongError', message: detail } })
}

async function readFile(response: Response): Promise<Fetched<string>> {
  try {
    const text = await readFileText(response)
    return text === null ? left(tooLong()) : right(text)
  } catch (thrown) {
    return left(unreadableBody(thrown))
  }
}

/** Returns the body of a successful response as text. */
export async function fetchFileGuard(doFetch: DoFetch): Promise<Fetched<string>> {
  const sent = await fetchGuardNonJSONImpl(doFetch)
  const result = isLeft(sent) ? sent : await readFile(sent.right)
  if (isLeft(result)) console.error(JSON.stringify(loggableFailure(result.left)))
  return result
}
