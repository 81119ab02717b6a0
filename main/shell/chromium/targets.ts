import type { DevToolsPipe } from './pipe.ts'
import { attachTo, type DevToolsSession, openSession } from './session.ts'

export interface BrowserTarget {
  targetId: string
  type: string
  url: string
}

/** Resolves with the first matching target, which may exist already or appear later. */
export async function waitForTarget(
  pipe: DevToolsPipe,
  fits: (target: BrowserTarget) => boolean,
): Promise<BrowserTarget> {
  const browser = openSession(pipe)
  const found = Promise.withResolvers<BrowserTarget>()
  const stop = browser.on('Target.targetCreated', ({ targetInfo }) => {
    if (fits(targetInfo)) found.resolve(targetInfo)
  })
  void pipe.gone.then(() => found.reject(new Error('The browser has ended')))
  try {
    const { targetInfos } = await browser.send('Target.getTargets')
    const present = targetInfos.find(fits)
    if (present) found.resolve(present)
    await browser.send('Target.setDiscoverTargets', { discover: true })
    return await found.promise
  } finally {
    stop()
    found.promise.catch(() => {})
  }
}

/** Loads an address in a page and resolves after the page's "load" event. */
export async function loadAddress(pipe: DevToolsPipe, session: DevToolsSession, url: string): Promise<void> {
  const loaded = Promise.withResolvers<void>()
  const loadedIds = new Set<string>()
  let awaitedId: string | undefined
  // The event may arrive before the answer that names its loader.
  const stop = session.on('Page.lifecycleEvent', ({ name, loaderId }) => {
    if (name !== 'load') return
    loadedIds.add(loaderId)
    if (loaderId === awaitedId) loaded.resolve()
  })
  void pipe.gone.then(() => loaded.reject(new Error('The window was closed')))
  try {
    const { errorText, loaderId } = await session.send('Page.navigate', { url })
    if (errorText) throw new Error(`${url} did not load: ${errorText}`)
    awaitedId = loaderId
    if (loaderId && loadedIds.has(loaderId)) loaded.resolve()
    await loaded.promise
  } finally {
    stop()
    loaded.promise.catch(() => {})
  }
}

export async function attachToPage(pipe: DevToolsPipe, targetId: string): Promise<DevToolsSession> {
  const session = await attachTo(pipe, targetId)
  await Promise.all([
    session.send('Page.enable'),
    session.send('Inspector.enable'),
    session.send('Page.setLifecycleEventsEnabled', { enabled: true }),
  ])
  return session
}
