import type { MessageDesk } from '../common/message-channel.ts'
import type { HeaderRule } from '../shell.ts'
import { answerCloseRequests } from './close-requests.ts'
import { type HeaderRules, loadHeaderRules } from './header-rules.ts'
import { PAGE_ORIGIN } from './page-address.ts'
import type { PageLink } from './page-link.ts'
import { servePage } from './page-server.ts'
import type { DevToolsPipe } from './pipe.ts'
import { type DevToolsSession, openSession } from './session.ts'
import { attachToPage, waitForTarget } from './targets.ts'

/** The window's browser, ready to load the page. */
export interface Connection {
  pipe: DevToolsPipe
  session: DevToolsSession
  windowId: number
  headerRules: HeaderRules
}

/** The browser refuses all other permissions. */
const PERMISSIONS = ['clipboardReadWrite' as const, 'clipboardSanitizedWrite' as const]

export interface ConnectionParts {
  pageDir: string
  userData: string
  desk: MessageDesk
  link: PageLink
  rules(): readonly HeaderRule[]
  openOutside(url: string): void
  /** Asked when the user or the system wants to close the window. */
  mayClose(): boolean
  onLoaded(): void
  onCrashed(): void
  onPageClosed(): void
}

export async function connectToBrowser(pipe: DevToolsPipe, parts: ConnectionParts): Promise<Connection> {
  const { link, mayClose, openOutside, rules, userData } = parts
  const { targetId } = await waitForTarget(pipe, ({ type }) => type === 'page')
  const browser = openSession(pipe)
  browser.on('Target.targetDestroyed', (destroyed) => {
    if (destroyed.targetId === targetId) parts.onPageClosed()
  })
  const session = await attachToPage(pipe, targetId)
  const [{ windowId }, headerRules] = await Promise.all([
    browser.send('Browser.getWindowForTarget', { targetId }),
    loadHeaderRules(pipe, userData),
  ])
  answerCloseRequests(session, targetId, mayClose)
  await Promise.all([
    browser.send('Browser.grantPermissions', { origin: PAGE_ORIGIN, permissions: PERMISSIONS }),
    browser.send('Browser.setDownloadBehavior', { behavior: 'deny' }),
    headerRules.set(rules()),
    link.connect(session, targetId),
    servePage({ ...parts, session, frameId: targetId, onLeave: openOutside }),
  ])
  session.on('Page.lifecycleEvent', ({ name, frameId }) => {
    if (name === 'load' && frameId === targetId && link.hasDocument()) parts.onLoaded()
  })
  session.on('Inspector.targetCrashed', parts.onCrashed)
  return { pipe, session, windowId, headerRules }
}
