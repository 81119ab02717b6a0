import type { Recorder } from '../common/recorder.ts'
import { makeWindowEvents } from '../common/window-events.ts'
import type { ListedWindow } from '../common/window-list.ts'
import { makeWindowState } from '../common/window-state.ts'
import type { ShellWindow } from '../shell.ts'
import { type Connection, connectToBrowser, type ConnectionParts } from './connection.ts'
import { PAGE_URL } from './page-address.ts'
import { makePageLink } from './page-link.ts'
import type { DevToolsPipe } from './pipe.ts'
import { openSession } from './session.ts'
import { loadAddress } from './targets.ts'
import { makeWindowControl } from './window-control.ts'

export interface ChromiumWindow extends ListedWindow {
  readonly connection: Promise<Connection>
  readonly firstLoad: Promise<void>
  /** Resolves once the browser has ended and its profile is free. */
  readonly browserGone: Promise<void>
  crash(): void
}

interface WindowParts extends Pick<
  ConnectionParts,
  'desk' | 'openOutside' | 'pageDir' | 'rules' | 'userData'
> {
  id: number
  isShown: boolean
  recorder: Recorder
  launch(): Promise<DevToolsPipe>
}

/** Each window has its own browser, which starts once the previous one has ended. */
export function openChromiumWindow(parts: WindowParts): ChromiumWindow {
  const { emit, mayClose, on, onCloseRequest } = makeWindowEvents()
  const link = makePageLink(parts)
  const firstLoad = Promise.withResolvers<void>()
  const { browserGone, connection, launched } = launch(parts, {
    ...parts,
    link,
    mayClose,
    onLoaded: showLoaded,
    onCrashed: () => emit('crashed'),
    // Without its page the browser might keep running invisibly.
    onPageClosed: destroy,
  })
  const control = makeWindowControl(connection)
  const moves = makeWindowState((event) => {
    emit(event)
    if (event !== 'focus') control.apply(moves.state)
  })
  let isClosed = false

  void browserGone.then(() => {
    // Nobody closed the window: the browser was killed or did not start.
    if (!isClosed) emit('crashed')
    close()
  })
  if (parts.isShown) moves.show()

  /** The browser shows the empty window from the start. If the hub has hidden the window by now, this minimises it. */
  function showLoaded(): void {
    firstLoad.resolve()
    emit('loaded')
    if (!moves.state().visible) control.apply(moves.state)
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
    ...moves,
    ...recordTheRest(parts.recorder),
    page: link.page,
    connection,
    firstLoad: firstLoad.promise,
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
    crash: control.crash,
    focus() {
      moves.focus()
      control.bringToFront()
    },
    setSize: control.resize,
  }
}

function launch(parts: WindowParts, connecting: ConnectionParts) {
  const launched = parts.launch()
  const connection = launched.then((pipe) =>
    Promise.race([connectToBrowser(pipe, connecting), failWhenGone(pipe)]),
  )
  // When the browser does not start, `load` rejects. This avoids a second, unhandled rejection.
  connection.catch(() => {})
  const browserGone = launched.then(
    (pipe) => pipe.gone,
    () => {},
  )
  return { browserGone, connection, launched }
}

async function failWhenGone(pipe: DevToolsPipe): Promise<never> {
  await pipe.gone
  throw new Error('The window was closed')
}

/** A browser window cannot do these things, so the calls are only recorded. */
function recordTheRest({ note }: Recorder) {
  return {
    center: () => note('center'),
    setMinimumSize: (width, height) => note('minimumSize', { width, height }),
    setMaximumSize: (width, height) => note('maximumSize', { width, height }),
    setResizable: (isResizable) => note('resizable', isResizable),
    openDevTools: (at) => note('devTools', at),
    setContextMenu: (entries) => note('contextMenu', entries),
  } satisfies Partial<ShellWindow>
}
