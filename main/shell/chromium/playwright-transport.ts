import type { ConnectOverCDPTransport } from 'playwright-core'
import type { DevToolsPipe, PipeMessage } from './pipe.ts'
import { openSession } from './session.ts'

/** Lets Playwright use the same pipe: `chromium.connectOverCDP(await playwrightTransport(pipe))`. */
export async function playwrightTransport(pipe: DevToolsPipe): Promise<ConnectOverCDPTransport> {
  const browser = openSession(pipe)
  const { sessionId: rootId } = await browser.send('Target.attachToBrowserTarget')
  const sessionIds = new Set<string | undefined>([rootId])

  const transport: ConnectOverCDPTransport = {
    send(message) {
      const { id, method, params, sessionId = rootId } = message as PipeMessage
      pipe.post({ method, params, sessionId }, (answer) => deliver({ ...answer, id, sessionId }))
    },
    close() {
      stop()
      void browser.send('Target.detachFromTarget', { sessionId: rootId }).catch(() => {})
      transport.onclose?.()
    },
  }

  /** Playwright has to settle its promises between two messages, so each message gets its own task. */
  function deliver(message: PipeMessage): void {
    const isRoot = message.sessionId === rootId
    setImmediate(() => transport.onmessage?.(isRoot ? { ...message, sessionId: undefined } : message))
  }

  const stop = pipe.onEvent((event) => {
    if (!sessionIds.has(event.sessionId) || isCloseQuestion(event)) return
    const attached = event.method === 'Target.attachedToTarget' && event.params
    if (attached && 'sessionId' in attached) sessionIds.add(attached.sessionId as string)
    deliver(event)
  })
  void pipe.gone.then(() => transport.onclose?.())
  return transport
}

/** The hub decides whether a window closes; Playwright would always allow it. */
function isCloseQuestion({ method, params }: PipeMessage): boolean {
  return (
    method === 'Page.javascriptDialogOpening' &&
    !!params &&
    'type' in params &&
    params.type === 'beforeunload'
  )
}
