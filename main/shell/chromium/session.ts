import type { CDPSession } from 'playwright-core'
import type { DevToolsPipe } from './pipe.ts'

/** The events of the DevTools protocol that this shell listens to, with the fields it reads. */
export interface DevToolsEvents {
  'Target.targetCreated': { targetInfo: { targetId: string; type: string; url: string } }
  'Target.targetDestroyed': { targetId: string }
  'Runtime.executionContextCreated': { context: ExecutionContext }
  'Runtime.executionContextDestroyed': { executionContextId: number }
  'Runtime.executionContextsCleared': object
  'Runtime.consoleAPICalled': object
  'Runtime.bindingCalled': { payload: string; executionContextId: number }
  'Page.javascriptDialogOpening': { type: string }
  'Page.lifecycleEvent': { name: string; frameId: string; loaderId: string }
  'Page.frameStartedNavigating': { frameId: string; navigationType: string }
  'Page.frameRequestedNavigation': { frameId: string; url: string }
  'Page.frameStoppedLoading': { frameId: string }
  'Fetch.requestPaused': {
    requestId: string
    frameId: string
    request: { url: string }
    responseHeaders?: { name: string; value: string }[]
  }
  'Inspector.targetCrashed': object
}

export interface ExecutionContext {
  uniqueId: string
  id: number
  origin: string
  auxData?: { isDefault?: boolean; frameId?: string }
}

/** A DevTools session with one target: a page, a worker, or the browser itself. */
export interface DevToolsSession {
  send: CDPSession['send']
  on<Name extends keyof DevToolsEvents>(
    name: Name,
    listener: (params: DevToolsEvents[Name]) => void,
  ): () => void
}

/** Without `sessionId`, the session is with the browser itself. */
export function openSession(pipe: DevToolsPipe, sessionId?: string): DevToolsSession {
  function send(method: string, params: object = {}): Promise<unknown> {
    return new Promise((resolve, reject) => {
      pipe.post({ method, params, sessionId }, ({ result, error }) => {
        if (error) reject(new Error(`${method}: ${error.message}`))
        else resolve(result)
      })
    })
  }

  return {
    send: send as CDPSession['send'],
    on: (name, listener) =>
      pipe.onEvent((event) => {
        if (event.method === name && event.sessionId === sessionId) listener(event.params as never)
      }),
  }
}

export async function attachTo(pipe: DevToolsPipe, targetId: string): Promise<DevToolsSession> {
  const { sessionId } = await openSession(pipe).send('Target.attachToTarget', { targetId, flatten: true })
  return openSession(pipe, sessionId)
}
