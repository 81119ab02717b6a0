import type { MessageChannel, Page } from '../shell.ts'

/** The reply to a page's call: the answer as JSON text, or the error message. */
export type PageReply = { text: string } | { error: string }

/** The main process's side of the message channel, whatever carries the texts to and from the pages. */
export interface MessageDesk {
  readonly channel: MessageChannel
  /** Never rejects. An error is part of the reply. */
  answer(name: string, text: string, from: Page): Promise<PageReply>
  receive(name: string, text: string, from: Page): void
  /** Returns the JSON text of a value that `provideSync` has set. */
  readSync(name: string): PageReply
}

type Handler = (value: unknown, from: Page) => unknown

/** JSON has no `undefined`, so it is sent as null. */
export function toJsonText(value: unknown): string {
  return JSON.stringify(value ?? null) ?? 'null'
}

export function messageOf(thrown: unknown): string {
  return thrown instanceof Error ? thrown.message : String(thrown)
}

const toReply = (value: unknown): PageReply => ({ text: toJsonText(value) })
const toRefusal = (thrown: unknown): PageReply => ({ error: messageOf(thrown) })

export function makeMessageDesk(pages: () => readonly Page[]): MessageDesk {
  const handlers = new Map<string, Handler>()
  const providedTexts = new Map<string, string>()
  const listeners = new Map<string, Set<Handler>>()

  function handle(name: string, handler: Handler): void {
    if (handlers.has(name)) throw new Error(`Second handler for '${name}'`)
    handlers.set(name, handler)
  }

  function listen(name: string, listener: Handler) {
    const ofName = listeners.get(name) ?? new Set()
    listeners.set(name, ofName.add(listener))
    return () => void ofName.delete(listener)
  }

  async function ask(name: string, text: string, from: Page): Promise<unknown> {
    const handler = handlers.get(name)
    if (!handler) throw new Error(`No handler registered for '${name}'`)
    return handler(JSON.parse(text), from)
  }

  function receive(name: string, text: string, from: Page): void {
    const heard = [...(listeners.get(name) ?? [])]
    heard.forEach((listener) => {
      try {
        listener(JSON.parse(text), from)
      } catch (thrown) {
        // A message from a page must never crash the main process.
        console.error(`A listener of '${name}' failed`, thrown)
      }
    })
  }

  function readSync(name: string): PageReply {
    const text = providedTexts.get(name)
    return text === undefined ? { error: `No provider registered for '${name}'` } : { text }
  }

  return {
    channel: {
      handle,
      provideSync: (name, value) => void providedTexts.set(name, toJsonText(value)),
      on: listen,
      pages,
    },
    // An `await` here would keep `text` in memory until the answer is known.
    answer: (name, text, from) => ask(name, text, from).then(toReply).catch(toRefusal),
    receive,
    readSync,
  }
}
