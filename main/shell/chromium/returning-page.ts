import type { DevToolsPipe } from './pipe.ts'
import { openSession } from './session.ts'
import { attachToPage } from './targets.ts'

/** Returns the hub's own URL scheme if an outside page, such as a sign-in, will redirect to it. */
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
 * The system's browser opens the hub's links in the installed hub, never in one under development. So a page that will
 * redirect to such a link opens in a window of the hub's own browser, which closes when the link arrives.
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
