import { BrowserWindow, Menu, screen, shell } from 'electron'
import type { Unsubscribe } from '../../../shared/core/events.ts'
import { isOutsideAddress } from '../common/outside-address.ts'
import type { ShellWindow, WindowEvent, WindowState } from '../shell.ts'
import { watchGestures } from './gestures.ts'
import type { PageRegistry } from './page-registry.ts'
import { ELECTRON_PAGE_ORIGIN, ELECTRON_PAGE_URL } from './page-address.ts'

interface WindowParts {
  registry: PageRegistry
  preload: string
  isShown: boolean
  background: string
}

const CLOSED: WindowState = {
  visible: false,
  minimized: false,
  maximized: false,
  minimizable: false,
  maximizable: false,
}

export function openElectronWindow({ registry, preload, isShown, background }: WindowParts): ShellWindow {
  const window = new BrowserWindow({
    show: isShown,
    backgroundColor: background,
    frame: false,
    webPreferences: {
      preload,
      contextIsolation: true,
      sandbox: true,
      nodeIntegration: false,
      // The page keeps working while the window is hidden in the tray.
      backgroundThrottling: false,
    },
  })
  const page = registry.add(window)
  keepOnPage(window)

  /** Ignores calls to a closed window, for which Electron would throw. */
  function whileOpen<Args extends unknown[]>(work: (...args: Args) => void): (...args: Args) => void {
    return (...args) => {
      if (!window.isDestroyed()) work(...args)
    }
  }

  /** Limits the size to the screen, since the buttons of a frameless window would otherwise end up outside it. */
  const withinScreen = (resize: (width: number, height: number) => void) =>
    whileOpen((width: number, height: number) => {
      const { workAreaSize } = screen.getDisplayMatching(window.getBounds())
      resize(Math.min(width, workAreaSize.width), Math.min(height, workAreaSize.height))
    })

  function restoreIfMinimized(): void {
    if (window.isMinimized()) window.restore()
  }

  return {
    page,
    on: (event, listener) => subscribe(window, event, listener),
    onCloseRequest(decide) {
      const listener = (event: Electron.Event) => {
        if (decide() === 'keep') event.preventDefault()
      }
      window.on('close', listener)
      return () => void window.off('close', listener)
    },
    load: () => window.loadURL(ELECTRON_PAGE_URL),
    show: whileOpen(() => {
      restoreIfMinimized()
      window.show()
    }),
    focus: whileOpen(() => {
      restoreIfMinimized()
      window.moveTop()
      window.focus()
      window.webContents.focus()
    }),
    hide: whileOpen(() => window.hide()),
    minimize: whileOpen(() => window.minimize()),
    maximize: whileOpen(() => window.maximize()),
    unmaximize: whileOpen(() => window.unmaximize()),
    center: whileOpen(() => window.center()),
    destroy: whileOpen(() => window.destroy()),
    setSize: withinScreen((width, height) => window.setSize(width, height)),
    // The window never gets smaller than its minimum size, so that has to fit the screen as well.
    setMinimumSize: withinScreen((width, height) => window.setMinimumSize(width, height)),
    setMaximumSize: whileOpen((width, height) => window.setMaximumSize(width, height)),
    setResizable: whileOpen((isResizable) => window.setResizable(isResizable)),
    state: () => (window.isDestroyed() ? CLOSED : stateOf(window)),
    openDevTools: whileOpen((at) => {
      if (at) window.webContents.inspectElement(at.x, at.y)
      else window.webContents.openDevTools()
    }),
    setContextMenu: whileOpen((entries) => {
      window.webContents.on('context-menu', (_event, { x, y }) => {
        const template = entries.map(({ label, click }) => ({ label, click: () => click({ x, y }) }))
        Menu.buildFromTemplate(template).popup({ window })
      })
    }),
  }
}

/** Opens web links that the member clicks in the system's browser. The window never shows anything but the hub. */
function keepOnPage({ webContents }: BrowserWindow): void {
  const hasJustActed = watchGestures(webContents)
  const openOutside = (url: string) => {
    if (isOutsideAddress(url) && hasJustActed()) void shell.openExternal(url)
  }
  webContents.setWindowOpenHandler(({ url }) => {
    openOutside(url)
    return { action: 'deny' }
  })
  // Ignores the page's "beforeunload": the hub decides whether the window closes, and has asked the member already.
  webContents.on('will-prevent-unload', (event) => event.preventDefault())
  webContents.on('will-navigate', (details) => {
    if (details.url.startsWith(`${ELECTRON_PAGE_ORIGIN}/`)) return
    details.preventDefault()
    openOutside(details.url)
  })
}

function subscribe(window: BrowserWindow, event: WindowEvent, listener: () => void): Unsubscribe {
  const { webContents } = window
  switch (event) {
    case 'loaded':
      webContents.on('did-finish-load', listener)
      return () => void webContents.off('did-finish-load', listener)
    case 'crashed':
      webContents.on('render-process-gone', listener)
      return () => void webContents.off('render-process-gone', listener)
    default:
      // The other names are Electron's own events. Its types accept each name only on its own, hence the cast.
      window.on(event as 'show', listener)
      return () => void window.off(event as 'show', listener)
  }
}

function stateOf(window: BrowserWindow): WindowState {
  return {
    visible: window.isVisible(),
    minimized: window.isMinimized(),
    maximized: window.isMaximized(),
    minimizable: window.isMinimizable(),
    maximizable: window.isMaximizable(),
  }
}
