/** HTTP replies: JSON, text, and file content with ranges. */
import type { ServerResponse } from 'node:http'

import { sleep, systemClock } from '../../shared/core/clock.ts'
import type { Clock } from '../../shared/core/clock.ts'
import { chunksOf } from '../content/content.ts'
import type { Content } from '../content/content.ts'
import type { Fault } from './faults.ts'

export interface HttpReply {
  isReply: true
  status: number
  headers: Record<string, string>
  /** Null if the length is not known in advance. */
  bytes: number | null
  /** Called only when the body is sent. A HEAD request needs only the length. */
  chunks(): Iterable<Uint8Array> | AsyncIterable<Uint8Array>
}

/** A reply that is not JSON with status 200. */
export function reply(
  status: number,
  body: string | Uint8Array = '',
  headers: Record<string, string> = {},
): HttpReply {
  const bytes = typeof body === 'string' ? Buffer.from(body) : body
  return { isReply: true, status, headers, bytes: bytes.length, chunks: () => (bytes.length ? [bytes] : []) }
}

/** A reply that is sent while it is still being produced, such as a stream of events. */
export const streamReply = (type: string, pieces: AsyncIterable<string>): HttpReply => ({
  ...reply(200, '', { 'content-type': type }),
  bytes: null,
  async *chunks() {
    for await (const piece of pieces) yield Buffer.from(piece)
  },
})

export function jsonReply(value: unknown, status = 200): HttpReply {
  if (value === undefined) return reply(204)
  return reply(status, JSON.stringify(value), { 'content-type': 'application/json' })
}

const isReply = (value: unknown): value is HttpReply =>
  typeof value === 'object' && value !== null && 'isReply' in value

export const intoReply = (value: unknown): HttpReply => (isReply(value) ? value : jsonReply(value))

/** Serves a file as object stores do: the whole file, or a single range. */
export function contentReply(
  content: Content,
  range: string | undefined,
  type = 'application/octet-stream',
): HttpReply {
  const headers = { 'content-type': type, 'accept-ranges': 'bytes' }
  const asked = range === undefined ? null : /^bytes=(\d*)-(\d*)$/.exec(range)
  if (!asked || (asked[1] === '' && asked[2] === '')) {
    return { ...reply(200, '', headers), bytes: content.bytes, chunks: () => chunksOf(content) }
  }
  const isSuffix = asked[1] === ''
  const start = isSuffix ? Math.max(0, content.bytes - Number(asked[2])) : Number(asked[1])
  const end = Math.min(isSuffix || asked[2] === '' ? Infinity : Number(asked[2]), content.bytes - 1)
  if (start > end) return reply(416, '', { ...headers, 'content-range': `bytes */${content.bytes}` })
  return {
    ...reply(206, '', { ...headers, 'content-range': `bytes ${start}-${end}/${content.bytes}` }),
    bytes: end - start + 1,
    chunks: () => chunksOf(content, start, end + 1),
  }
}

interface SendOptions {
  isHead?: boolean
  fault?: Fault | undefined
  clock?: Clock
}

export async function send(
  response: ServerResponse,
  { status, headers, bytes, chunks }: HttpReply,
  { isHead = false, fault = {}, clock = systemClock }: SendOptions = {},
): Promise<void> {
  const { bytesPerSecond, cutAfterBytes = Infinity, surplusBytes = 0, corrupt = false } = fault
  const length = status === 204 || bytes === null ? {} : { 'content-length': String(bytes + surplusBytes) }
  response.writeHead(status, { ...length, ...headers })
  if (isHead) return void response.end()
  let sent = 0
  for await (const chunk of bytesPerSecond ? slowly(chunks(), bytesPerSecond, clock) : chunks()) {
    if (response.destroyed) return
    const whole = corrupt && sent === 0 ? withFirstByteChanged(chunk) : chunk
    const part = whole.subarray(0, cutAfterBytes - sent)
    sent += part.length
    if (!response.write(part)) await waitForDrain(response)
    // Closes the connection after these bytes, so the rest that was announced never arrives.
    if (sent >= cutAfterBytes) return void response.socket?.end()
  }
  response.end(Buffer.alloc(surplusBytes, 'surplus '))
}

const SLOW_PARTS_PER_SECOND = 20

async function* slowly(chunks: ReturnType<HttpReply['chunks']>, bytesPerSecond: number, clock: Clock) {
  const partBytes = Math.ceil(bytesPerSecond / SLOW_PARTS_PER_SECOND)
  for await (const chunk of chunks) {
    for (let at = 0; at < chunk.length; at += partBytes) {
      await sleep(1000 / SLOW_PARTS_PER_SECOND, clock)
      yield chunk.subarray(at, at + partBytes)
    }
  }
}

function waitForDrain(response: ServerResponse): Promise<void> {
  return new Promise((resolve) => {
    const goOn = () => {
      response.off('drain', goOn).off('close', goOn)
      resolve()
    }
    response.on('drain', goOn).on('close', goOn)
  })
}

function withFirstByteChanged(chunk: Uint8Array): Uint8Array {
  const copy = Uint8Array.from(chunk)
  copy[0] = copy[0]! ^ 0xff
  return copy
}
