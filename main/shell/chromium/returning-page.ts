import type { DevToolsPipe } from './pipe.ts'
import { openSession } from './session.ts'
import { attachToPage } from './targets.ts'

/** The scheme with which an outside page, such as a sign-in, is asked to call the hub back. */
export function schemeOfReturn(url: string, ownSchemes: readonly string[]): string | undefined {
  const returnsTo = new URL(url).searchParams.get('redirect_uri') ?? ''
  return ownSchemes.find((scheme) => returnsTo.startsWith(`${scheme}:`))
}

interface ReturningPage {
  url: string
  scheme: string
  onLink(link: string): void
}

/**
 * The system's browser hands links to the installed hub, and a hub in development is none. So a page that calls back
 * gets a window of the hub's own browser, which closes with the answer.
 */
export async function openReturningPage(
  pipe: DevToolsPipe,
  { url, scheme, onLink }: ReturningPage,
): Promise<void> {
  const browser = openSession(pipe)
  const { targetId } = await browser.send('Target.createTarget', { url: 'about:blank', newWindow: true })
  const session = await attachToPage(pipe, targetId)

  function takeLink(link: string | undefined): boolean {
    if (!link?.startsWith(`${scheme}:`)) return false
    onLink(link)
    browser.send('Target.closeTarget', { targetId }).catch(() => {})
    return true
  }

  session.on('Page.frameRequestedNavigation', (navigation) => void takeLink(navigation.url))
  session.on('Fetch.requestPaused', ({ requestId, responseHeaders = [] }) => {
    const location = responseHeaders.find(({ name }) => name.toLowerCase() === 'location')
    if (!takeLink(location?.value)) session.send('Fetch.continueRequest', { requestId }).catch(() => {})
  })
  await session.send('Fetch.enable', {
    patterns: [{ urlPattern: '*', resourceType: 'Document', requestStage: 'Response' }],
  })
  await session.send('Page.navigate', { url })
}
