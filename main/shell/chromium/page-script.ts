/** Messages from the page to the main process, through a binding that only the hub's own page can use. */
export type PageMessage =
  | { kind: 'call'; call: number; name: string; text: string }
  | { kind: 'path'; call: number; file: number }
  | { kind: 'send'; name: string; text: string }
  | { kind: 'open'; url: string }

/** Messages from the main process to the page: the answer to a call, or a push on a channel. */
export type MainMessage = { call: number; text: string } | { call: number; error: string } | PushedMessage

interface PushedMessage {
  name: string
  text: string
}

/** The names that the main process and this script share; nothing else in the page uses them. */
export interface SharedNames {
  origin: string
  binding: string
  receive: string
  file: string
  providers: string
}

/** The parts of a browser's `window` that the script needs, since this code is compiled without the DOM's types. */
interface PageWindow {
  [name: string]: unknown
  top: unknown
  location: { origin: string; href: string }
  addEventListener(type: string, listener: (event: PageEvent) => void): void
  reportError(error: unknown): void
  XMLHttpRequest: new () => {
    open(method: string, url: string, isAsync: boolean): void
    send(): void
    status: number
    responseText: string
  }
}

interface PageEvent {
  defaultPrevented: boolean
  button: number
  ctrlKey: boolean
  metaKey: boolean
  shiftKey: boolean
  preventDefault(): void
  composedPath(): { tagName?: string; href?: string; target?: string }[]
}

/** Returns the script that runs first in every new document. */
export function pageScript(names: SharedNames): string {
  return `(${installHubShell.toString()})(window, ${JSON.stringify(names)})`
}

/** Sent to the page as source text, so it must not use anything from outside its body. */
function installHubShell(page: PageWindow, names: SharedNames): void {
  const binding = page[names.binding] as (text: string) => void
  // Frames get the binding too, so it has to go before any of their own scripts run.
  delete page[names.binding]
  if (page.top !== page || page.location.origin !== names.origin) return

  type Answer = (message: { text: string } | { error: string }) => void
  const calls = new Map<number, Answer>()
  const files = new Map<number, unknown>()
  const listeners = new Map<string, Set<(value: unknown) => void>>()
  let lastNumber = 0

  const toText = (value: unknown) => JSON.stringify(value ?? null) ?? 'null'
  const tell = (message: PageMessage) => binding(JSON.stringify(message))

  function call(makeMessage: (number: number) => PageMessage): Promise<unknown> {
    const number = ++lastNumber
    return new Promise((resolve, reject) => {
      calls.set(number, (message) => {
        if ('error' in message) reject(new Error(message.error))
        else resolve(JSON.parse(message.text))
      })
      tell(makeMessage(number))
    })
  }

  function hear({ name, text }: PushedMessage): void {
    for (const listener of Array.from(listeners.get(name) ?? [])) {
      try {
        listener(JSON.parse(text))
      } catch (error) {
        page.reportError(error)
      }
    }
  }

  function receive(messages: MainMessage[]): void {
    for (const message of messages) {
      if (!('call' in message)) {
        hear(message)
        continue
      }
      const answer = calls.get(message.call)
      calls.delete(message.call)
      answer?.(message)
    }
  }

  function readSync(name: string): unknown {
    const request = new page.XMLHttpRequest()
    request.open('GET', names.providers + encodeURIComponent(name), false)
    request.send()
    if (request.status !== 200) throw new Error(`No provider registered for '${name}'`)
    return JSON.parse(request.responseText)
  }

  async function pathForFile(file: unknown): Promise<unknown> {
    const number = ++lastNumber
    files.set(number, file)
    try {
      return await call((callNumber) => ({ kind: 'path', call: callNumber, file: number }))
    } finally {
      files.delete(number)
    }
  }

  /** Asks the main process to open a link that would open another window. */
  function handOverLink(event: PageEvent): void {
    const link = event.composedPath().find((element) => element.tagName === 'A' && element.href)
    const opensWindow = event.button === 1 || event.ctrlKey || event.metaKey || event.shiftKey
    if (!link?.href || event.defaultPrevented || !(opensWindow || link.target === '_blank')) return
    event.preventDefault()
    tell({ kind: 'open', url: link.href })
  }

  page.open = (url: unknown) => {
    tell({ kind: 'open', url: new URL(String(url), page.location.href).href })
    return null
  }
  page.addEventListener('click', handOverLink)
  page.addEventListener('auxclick', handOverLink)
  // Makes the browser ask before it closes the window. The main process answers.
  page.addEventListener('beforeunload', (event) => event.preventDefault())

  Object.defineProperty(page, names.receive, { value: receive })
  Object.defineProperty(page, names.file, { value: (number: number) => files.get(number) })
  page.hubShell = Object.freeze({
    invoke: (name: string, value: unknown) =>
      call((number) => ({ kind: 'call', call: number, name, text: toText(value) })),
    readSync,
    send: (name: string, value: unknown) => tell({ kind: 'send', name, text: toText(value) }),
    on(name: string, listener: (value: unknown) => void) {
      const ofName = listeners.get(name) ?? new Set()
      listeners.set(name, ofName.add(listener))
      return () => void ofName.delete(listener)
    },
    pathForFile,
  })
}
