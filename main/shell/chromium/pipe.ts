import type { ChildProcess } from 'node:child_process'
import type { Readable, Writable } from 'node:stream'

/** A message of the DevTools protocol, in either direction. */
export interface PipeMessage {
  id?: number
  sessionId?: string
  method?: string
  params?: object
  result?: unknown
  error?: { message: string; code?: number }
}

export interface DevToolsPipe {
  /**
   * Calls `onAnswer` in order with the events around the answer. With a promise, events that come after the answer
   * could overtake it.
   */
  post(request: PipeMessage, onAnswer: (answer: PipeMessage) => void): void
  onEvent(listener: (event: PipeMessage) => void): () => void
  /** Resolves once the browser has ended, for whatever reason. */
  readonly gone: Promise<void>
}

const KEPT_ERROR_OUTPUT = 4000

/**
 * Speaks the DevTools protocol with a browser over two inherited pipes: file descriptor 3 to the browser and 4 back,
 * each message followed by a zero byte. No port is opened, so no other program can connect.
 */
export function openPipe(browser: ChildProcess): DevToolsPipe {
  const [, , errorOutput, towards, back] = browser.stdio as [null, null, Readable, Writable, Readable]
  const waiting = new Map<number, (answer: PipeMessage) => void>()
  const listeners = new Set<(event: PipeMessage) => void>()
  const { promise: gone, resolve: resolveGone } = Promise.withResolvers<void>()
  let lastId = 0
  let lastErrors = ''

  function receive(message: PipeMessage): void {
    if (message.id === undefined) return [...listeners].forEach((listener) => listener(message))
    const onAnswer = waiting.get(message.id)
    waiting.delete(message.id)
    onAnswer?.(message)
  }

  function end(): void {
    const unanswered = [...waiting.values()]
    waiting.clear()
    const error = { message: `The browser has ended. ${lastErrors}`.trim() }
    unanswered.forEach((onAnswer) => onAnswer({ error }))
    resolveGone()
  }

  errorOutput.on('data', (chunk: Buffer) => {
    lastErrors = (lastErrors + chunk.toString()).slice(-KEPT_ERROR_OUTPUT)
  })
  back.on(
    'data',
    splitAtZeroBytes((text) => receive(JSON.parse(text) as PipeMessage)),
  )
  // Both pipes break when the browser ends, which its exit event reports anyway.
  towards.on('error', () => {})
  back.on('error', () => {})
  browser.once('error', (error) => {
    lastErrors = error.message
    end()
  })
  browser.once('exit', end)

  return {
    gone,
    post(request, onAnswer) {
      if (browser.exitCode !== null || browser.signalCode !== null) {
        return onAnswer({ error: { message: 'The browser has ended' } })
      }
      const id = ++lastId
      waiting.set(id, onAnswer)
      towards.write(`${JSON.stringify({ ...request, id })}\0`)
    },
    onEvent(listener) {
      listeners.add(listener)
      return () => void listeners.delete(listener)
    },
  }
}

function splitAtZeroBytes(onText: (text: string) => void): (chunk: Buffer) => void {
  let parts: Buffer[] = []
  return (chunk) => {
    let start = 0
    for (let end = chunk.indexOf(0); end >= 0; end = chunk.indexOf(0, start)) {
      const text = Buffer.concat([...parts, chunk.subarray(start, end)]).toString()
      parts = []
      start = end + 1
      onText(text)
    }
    if (start < chunk.length) parts.push(chunk.subarray(start))
  }
}
