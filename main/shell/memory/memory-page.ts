import type { PageShell } from '../../../shared/bridge/page-shell.ts'
import { type MessageDesk, toJsonText } from '../common/message-channel.ts'
import { makeOpenPage, type OpenPage } from '../common/open-page.ts'

type PageListener = (value: unknown) => void

/** One loaded document, which a reload throws away. */
interface PageDocument {
  isOpen: boolean
  listeners: Map<string, Set<PageListener>>
}

export interface MemoryPage extends OpenPage {
  /** Returns the `window.hubShell` of the loaded document, or null when none is loaded. */
  connect(): PageShell | null
}

export function makeMemoryPage(id: number, desk: MessageDesk): MemoryPage {
  let shown: PageDocument | null = null

  const openPage = makeOpenPage(id, (channel, text) => {
    const document = shown
    if (document) queueMicrotask(() => deliver(document, channel, text))
  })

  function end(): void {
    if (shown) shown.isOpen = false
    shown = null
    openPage.end()
  }

  return {
    page: openPage.page,
    begin() {
      end()
      shown = { isOpen: true, listeners: new Map() }
      openPage.begin()
    },
    end,
    connect: () => shown && connectDocument(shown, openPage, desk),
  }
}

function deliver(document: PageDocument, channel: string, text: string): void {
  const heard = [...(document.listeners.get(channel) ?? [])]
  heard.forEach((listener) => {
    if (!document.isOpen) return
    try {
      listener(JSON.parse(text))
    } catch (thrown) {
      // As in a browser, the error is reported and the other listeners still run.
      queueMicrotask(() => {
        throw thrown
      })
    }
  })
}

function connectDocument(document: PageDocument, { page }: OpenPage, desk: MessageDesk): PageShell {
  function assertOpen(): void {
    if (!document.isOpen) throw new Error('This page was reloaded or closed: connect to the new one')
  }

  function invoke(name: string, value: unknown): Promise<unknown> {
    assertOpen()
    const text = toJsonText(value)
    // As in a browser, a call never settles when its page goes away first.
    return new Promise((resolve, reject) => {
      queueMicrotask(async () => {
        if (!document.isOpen) return
        const reply = await desk.answer(name, text, page)
        if (!document.isOpen) return
        if ('error' in reply) reject(new Error(reply.error))
        else resolve(JSON.parse(reply.text))
      })
    })
  }

  return {
    invoke: async (name, value) => invoke(name, value),
    readSync(name) {
      assertOpen()
      const reply = desk.readSync(name)
      if ('error' in reply) throw new Error(reply.error)
      return JSON.parse(reply.text)
    },
    send(name, value) {
      assertOpen()
      const text = toJsonText(value)
      queueMicrotask(() => {
        if (document.isOpen) desk.receive(name, text, page)
      })
    },
    on(name, listener) {
      assertOpen()
      const ofName = document.listeners.get(name) ?? new Set()
      document.listeners.set(name, ofName.add(listener))
      return () => void ofName.delete(listener)
    },
    pathForFile: async (file) => pathOf(file),
  }
}

/** Tests drop `{ path: '/some/folder' }` in place of a real file. */
function pathOf(file: unknown): string {
  const hasPath = typeof file === 'object' && file !== null && 'path' in file
  return hasPath && typeof file.path === 'string' ? file.path : ''
}
