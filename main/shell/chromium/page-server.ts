import type { MessageDesk } from '../common/message-channel.ts'
import { emptyResponse, type PageResponse, readPageFile } from '../common/page-files.ts'
import { policyOf } from '../common/page-policy.ts'
import { PAGE_ORIGIN, PROVIDERS_PATH } from './page-address.ts'
import type { DevToolsEvents, DevToolsSession } from './session.ts'

interface ServerParts {
  session: DevToolsSession
  /** The page's own top frame. */
  frameId: string
  pageDir: string
  desk: MessageDesk
  /** Called when the page tries to leave the hub for another address. The page stays where it is. */
  onLeave(url: string): void
}

type PausedRequest = DevToolsEvents['Fetch.requestPaused']

/**
 * Answers the browser's requests to the page's address. So the hub opens no port, and the page has none of the rights
 * of a local file.
 */
export async function servePage({ session, frameId, pageDir, desk, onLeave }: ServerParts): Promise<void> {
  async function answer({ requestId, frameId: from, request }: PausedRequest): Promise<unknown> {
    const url = new URL(request.url)
    if (url.origin === PAGE_ORIGIN) return respond(requestId, policyOf(url), await responseTo(url))
    if (from !== frameId) return session.send('Fetch.continueRequest', { requestId })
    onLeave(request.url)
    return session.send('Fetch.failRequest', { requestId, errorReason: 'Aborted' })
  }

  async function responseTo(url: URL): Promise<PageResponse> {
    if (!url.pathname.startsWith(PROVIDERS_PATH)) return readPageFile(pageDir, url)
    const reply = desk.readSync(decodeURIComponent(url.pathname.slice(PROVIDERS_PATH.length)))
    return 'error' in reply ? emptyResponse(404) : { status: 200, type: 'application/json', body: reply.text }
  }

  function respond(
    requestId: string,
    policy: string,
    { status, type, body }: PageResponse,
  ): Promise<unknown> {
    return session.send('Fetch.fulfillRequest', {
      requestId,
      responseCode: status,
      responseHeaders: [
        { name: 'Content-Type', value: type },
        { name: 'Cache-Control', value: 'no-store' },
        { name: 'Content-Security-Policy', value: policy },
      ],
      body: Buffer.from(body).toString('base64'),
    })
  }

  session.on('Fetch.requestPaused', (paused) => {
    answer(paused).catch(() => {
      // The request was cancelled, as happens at every reload.
    })
  })
  await session.send('Fetch.enable', {
    patterns: [{ urlPattern: `${PAGE_ORIGIN}/*` }, { urlPattern: '*', resourceType: 'Document' }],
  })
}
