import { protocol, type Session } from 'electron'
import { readPageFile } from '../common/page-files.ts'
import { policyOf } from '../common/page-policy.ts'
import { ELECTRON_PAGE_HOST, PAGE_SCHEME } from './page-address.ts'

// Electron accepts this only before it is ready, so it runs as soon as the module loads.
protocol.registerSchemesAsPrivileged([
  {
    scheme: PAGE_SCHEME,
    privileges: {
      standard: true,
      secure: true,
      supportFetchAPI: true,
      corsEnabled: true,
      stream: true,
      codeCache: true,
    },
  },
])

/** Serves the page under its own scheme, since a local file would have more rights than the page needs. */
export function servePageScheme(session: Session, pageDir: string): void {
  session.protocol.handle(PAGE_SCHEME, async (request) => {
    const url = new URL(request.url)
    if (url.host !== ELECTRON_PAGE_HOST) return new Response('', { status: 404 })
    const { status, type, body } = await readPageFile(pageDir, url)
    const headers = { 'Content-Type': type, 'Content-Security-Policy': policyOf(url) }
    return new Response(body, { status, headers })
  })
}
