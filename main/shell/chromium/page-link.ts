import { type MessageDesk, messageOf, toJsonText } from '../common/message-channel.ts'
import { makeOpenPage, type OpenPage } from '../common/open-page.ts'
import { PAGE_ORIGIN, PROVIDERS_PATH } from './page-address.ts'
import { type MainMessage, type PageMessage, pageScript, type SharedNames } from './page-script.ts'
import type { DevToolsSession, ExecutionContext } from './session.ts'

const NAMES: SharedNames = {
  origin: PAGE_ORIGIN,
  binding: '__hubTell',
  receive: '__hubReceive',
  file: '__hubFile',
  providers: PROVIDERS_PATH,
}

/** One loaded document. Messages for it never reach the next one. */
interface PageDocument {
  context: ExecutionContext
  outbox: MainMessage[]
}

interface LinkParts {
  id: number
  desk: MessageDesk
  /** Called when the page wants to show an address outside the hub. */
  openOutside(url: string): void
}

export interface PageLink extends Pick<OpenPage, 'page' | 'end'> {
  /** Connects to the page of a browser that has just started. */
  connect(session: DevToolsSession, frameId: string): Promise<void>
  hasDocument(): boolean
}

/** Carries messages between the main process and the document that the window shows. */
export function makePageLink({ id, desk, openOutside }: LinkParts): PageLink {
  let session: DevToolsSession | null = null
  let shown: PageDocument | null = null

  const { page, begin, end } = makeOpenPage(id, (name, text) => {
    if (shown) push(shown, { name, text })
  })

  /** Messages of the same turn of the event loop are sent together, in order. */
  function push(document: PageDocument, message: MainMessage): void {
    document.outbox.push(message)
    if (document.outbox.length === 1) setImmediate(() => deliver(document))
  }

  function deliver(document: PageDocument): void {
    const messages = document.outbox
    document.outbox = []
    const expression = `${NAMES.receive}(${JSON.stringify(messages)})`
    evaluate(document, expression).catch(() => {
      // The document is gone, and nothing waits for the answer any more.
    })
  }

  async function evaluate(document: PageDocument, expression: string, userGesture = false) {
    if (!session) throw new Error('The page is not connected')
    const { uniqueId } = document.context
    return session.send('Runtime.evaluate', { expression, uniqueContextId: uniqueId, userGesture })
  }

  async function pathOf(document: PageDocument, file: number): Promise<string> {
    const { result } = await evaluate(document, `${NAMES.file}(${file})`)
    if (!session || !result.objectId) return ''
    return (await session.send('DOM.getFileInfo', { objectId: result.objectId })).path
  }

  async function answerPath(document: PageDocument, call: number, file: number): Promise<void> {
    try {
      push(document, { call, text: toJsonText(await pathOf(document, file)) })
    } catch (thrown) {
      push(document, { call, error: messageOf(thrown) })
    }
  }

  function receive(document: PageDocument, message: PageMessage): void {
    switch (message.kind) {
      case 'call': {
        const { call, name, text } = message
        void desk.answer(name, text, page).then((reply) => push(document, { call, ...reply }))
        return
      }
      case 'path':
        return void answerPath(document, message.call, message.file)
      case 'send':
        return desk.receive(message.name, message.text, page)
      case 'open':
        return openOutside(message.url)
    }
  }

  function endDocument(): void {
    shown = null
    end()
  }

  async function connect(connected: DevToolsSession, frameId: string): Promise<void> {
    session = connected
    connected.on('Runtime.executionContextCreated', ({ context }) => {
      const isOwnTopPage = context.auxData?.isDefault && context.auxData.frameId === frameId
      if (!isOwnTopPage || context.origin !== PAGE_ORIGIN) return
      shown = { context, outbox: [] }
      begin()
      // Until the page has seen a user gesture, the browser would close the window without asking.
      void evaluate(shown, '0', true).catch(() => {})
    })
    connected.on('Runtime.executionContextsCleared', endDocument)
    connected.on('Runtime.executionContextDestroyed', ({ executionContextId }) => {
      if (executionContextId === shown?.context.id) endDocument()
    })
    connected.on('Inspector.targetCrashed', endDocument)
    connected.on('Runtime.bindingCalled', ({ payload, executionContextId }) => {
      if (executionContextId === shown?.context.id) receive(shown, JSON.parse(payload) as PageMessage)
    })
    await Promise.all([
      connected.send('Runtime.addBinding', { name: NAMES.binding }),
      connected.send('Page.addScriptToEvaluateOnNewDocument', { source: pageScript(NAMES) }),
      connected.send('Runtime.enable'),
    ])
  }

  return { page, end: endDocument, connect, hasDocument: () => shown !== null }
}
