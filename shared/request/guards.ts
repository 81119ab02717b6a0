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

/**
 * The maximum length of a string in the browser. For a longer body, `text()` reads everything and then returns an
 * empty string.
 */
const LONGEST_TEXT = 2 ** 29 - 24

function tooLong(): FetchErrors {
  const detail = `A file of more than ${LONGEST_TEXT} bytes is too long for a text`
  return FetchErrorDecode.make({ detail, error: { name: 'TooLongError', message: detail } })
}

/** Windows games may write their logs in UTF-16, which is recognised by its byte order mark. */
function encodingOf([first, second]: readonly number[]): string {
  if (first === 0xff && second === 0xfe) return 'utf-16le'
  return first === 0xfe && second === 0xff ? 'utf-16be' : 'utf-8'
}

/** Returns null for a body that is too long, and stops reading it. */
async function readPieces(response: Response): Promise<string[] | null> {
  const pieces: string[] = []
  const waiting: Uint8Array[] = []
  const reader = response.body?.getReader()
  let decoder = new TextDecoder()
  let length = 0
  // Decodes each piece on arrival, because decoding a long log at once would block the page.
  const decode = () => {
    for (const bytes of waiting.splice(0)) pieces.push(decoder.decode(bytes, { stream: true }))
  }
  for (let read = await reader?.read(); read && !read.done; read = await reader?.read()) {
    const isStart = length < 2
    length += read.value.length
    if (length > LONGEST_TEXT) {
      void reader?.cancel()
      return null
    }
    waiting.push(read.value)
    if (length < 2) continue
    if (isStart) decoder = new TextDecoder(encodingOf(waiting.flatMap((bytes) => [...bytes.subarray(0, 2)])))
    decode()
  }
  decode()
  return [...pieces, decoder.decode()]
}

async function readFileText(response: Response): Promise<Fetched<string>> {
  if (Number(response.headers.get('content-length')) > LONGEST_TEXT) {
    void response.body?.cancel()
    return left(tooLong())
  }
  try {
    // For a compressed file, the "Content-Length" is smaller than the text, so count while reading.
    const pieces = await readPieces(response)
    return pieces ? right(pieces.join('')) : left(tooLong())
  } catch (thrown) {
    return left(unreadableBody(thrown))
  }
}

/** Returns the body of a successful response as text. */
export async function fetchFileGuard(doFetch: DoFetch): Promise<Fetched<string>> {
  const sent = await fetchGuardNonJSONImpl(doFetch)
  const result = isLeft(sent) ? sent : await readFileText(sent.right)
  if (isLeft(result)) console.error(JSON.stringify(loggableFailure(result.left)))
  return result
}
