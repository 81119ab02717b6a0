import type { MessageDesk } from '../common/message-channel.ts'
import type { Recorder } from '../common/recorder.ts'
import { makeWindowEvents } from '../common/window-events.ts'
import { makeWindowState } from '../common/window-state.ts'
import type { ListedWindow } from '../common/window-list.ts'
import type { HeaderRule } from '../shell.ts'
import { answerCloseRequests } from './close-requests.ts'
import { type HeaderRules, loadHeaderRules } from './header-rules.ts'
import { PAGE_ORIGIN, PAGE_URL } from './page-address.ts'
import { makePageLink } from './page-link.ts'
import { servePage } from './page-server.ts'
import type { DevToolsPipe } from './pipe.ts'
import { type DevToolsSession, openSession } from './session.ts'
import { attachToPage, loadAddress, waitForTarget } from './targets.ts'

/** The window's browser, once it stands ready to load the page. */
export interface Connection {
  pipe: DevToolsPipe
  session: DevToolsSession
  windowId: number
  headerRules: HeaderRules
}

export interface ChromiumWindow extends ListedWindow {
  readonly connection: Promise<Connection>
  readonly firstLoad: Promise<void>
  /** Resolves once the browser has ended and its profile is free. */
  readonly browserGone: Promise<void>
  crash(): void
}

/** All others are refused. */
const PERMISSIONS = ['clipboardReadWrite' as const, 'clipboardSanitizedWrite' as const]

interface WindowParts {
  id: number
  isShown: boolean
  pageDir: string
  userData: string
  desk: MessageDesk
  recorder: Recorder
  launch(): Promise<DevToolsPipe>
  rules(): readonly HeaderRule[]
  openOutside(url: string): void
}

type WindowBounds = { width: number; height: number } | { windowState: 'normal' | 'minimized' | 'maximized' }

/** Each window has a browser of its own, which starts once the one before has ended. */
export function openChromiumWindow(parts: WindowParts): ChromiumWindow {
  const { note } = parts.recorder
  const { emit, mayClose, on, onCloseRequest } = makeWindowEvents()
  const moves = makeWindowState((event) => {
    emit(event)
    if (event !== 'focus') applyState()
  })
  const link = makePageLink(parts)
  const launched = parts.launch()
  const connection = launched.then((pipe) => Promise.race([connect(pipe), failWhenGone(pipe)]))
  const browserGone = launched.then(
    (pipe) => pipe.gone,
    () => {},
  )
  const { promise: firstLoad, resolve: markFirstLoad } = Promise.withResolvers<void>()
  let isClosed = false

  // Whoever loads the page hears of a browser that doesn't start.
  connection.catch(() => {})
  void browserGone.then(close)
  if (parts.isShown) moves.show()

  async function connect(pipe: DevToolsPipe): Promise<Connection> {
    const { targetId } = await waitForTarget(pipe, ({ type }) => type === 'page')
    const browser = openSession(pipe)
    // Without its page the browser might stay on, invisibly.
    browser.on('Target.targetDestroyed', (destroyed) => {
      if (destroyed.targetId === targetId) destroy()
    })
    const session = await attachToPage(pipe, targetId)
    const [{ windowId }, headerRules] = await Promise.all([
      browser.send('Browser.getWindowForTarget', { targetId }),
      loadHeaderRules(pipe, parts.userData),
    ])
    answerCloseRequests(session, targetId, mayClose)
    await Promise.all([
      browser.send('Browser.grantPermissions', { origin: PAGE_ORIGIN, permissions: PERMISSIONS }),
      headerRules.set(parts.rules()),
      link.connect(session, targetId),
      servePage({ ...parts, session, frameId: targetId, onLeave: parts.openOutside }),
    ])
    session.on('Page.lifecycleEvent', ({ name, frameId }) => {
      if (name === 'load' && frameId === targetId && link.hasDocument()) showLoaded()
    })
    session.on('Inspector.targetCrashed', () => emit('crashed'))
    return { pipe, session, windowId, headerRules }
  }

  /** The empty window is on screen from the start; one that nobody wants to see by now goes away. */
  function showLoaded(): void {
    markFirstLoad()
    emit('loaded')
    if (!moves.state().visible) applyState()
  }

  /** Runs once the browser is ready, and not at all when it goes away before. */
  function whenConnected(work: (connected: Connection) => Promise<unknown>): void {
    connection.then(work).catch(() => {})
  }

  function setBounds(makeBounds: () => WindowBounds): void {
    whenConnected(({ pipe, windowId }) =>
      openSession(pipe).send('Browser.setWindowBounds', { windowId, bounds: makeBounds() }),
    )
  }

  /** The browser cannot hide a window, so a hidden one is minimised. */
  function applyState(): void {
    setBounds(() => {
      const { visible, minimized, maximized } = moves.state()
      if (!visible || minimized) return { windowState: 'minimized' }
      return { windowState: maximized ? 'maximized' : 'normal' }
    })
  }

  function close(): void {
    if (isClosed) return
    isClosed = true
    link.end()
    emit('closed')
  }

  function destroy(): void {
    launched.then((pipe) => openSession(pipe).send('Browser.close')).catch(() => {})
    close()
  }

  return {
    page: link.page,
    connection,
    firstLoad,
    browserGone,
    on,
    onCloseRequest,
    async load() {
      const { pipe, session } = await connection
      await loadAddress(pipe, session, PAGE_URL)
    },
    destroy,
    isClosed: () => isClosed,
    pressClose() {
      if (mayClose()) destroy()
    },
    crash: () => whenConnected(({ session }) => session.send('Page.crash')),
    ...moves,
    focus() {
      moves.focus()
      whenConnected(({ session }) => session.send('Page.bringToFront'))
    },
    center: () => note('center'),
    setSize: (width, height) => setBounds(() => ({ width, height })),
    setMinimumSize: (width, height) => note('minimumSize', { width, height }),
    setMaximumSize: (width, height) => note('maximumSize', { width, height }),
    setResizable: (isResizable) => note('resizable', isResizable),
    openDevTools: (at) => note('devTools', at),
    setContextMenu: (entries) => note('contextMenu', entries),
  }
}

async function failWhenGone(pipe: DevToolsPipe): Promise<never> {
  await pipe.gone
  throw new Error('The window was closed')
}
