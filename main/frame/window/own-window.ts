/** Lets a page control the window that shows it, and no other. */
import { OwnWindowChannels } from '../../../shared/frame/own-window.ts'
import type { OwnWindowEvent, OwnWindowState } from '../../../shared/frame/own-window.ts'
import type { MainBridge } from '../../bridge/bridge.ts'
import type { Page, ShellWindow } from '../../shell/shell.ts'
import type { UIWrapper } from './ui-wrapper.ts'

const EVENTS: OwnWindowEvent[] = ['maximize', 'unmaximize', 'minimize', 'restore', 'hide', 'show']

function describe(window: ShellWindow): OwnWindowState {
  const { visible, minimized, maximized, minimizable, maximizable } = window.state()
  return {
    isVisible: visible,
    isMinimized: minimized,
    isMaximized: maximized,
    canMinimize: minimizable,
    canMaximize: maximizable,
  }
}

interface OwnWindowOptions {
  bridge: MainBridge
  ui: UIWrapper
  /** Called when the member closes the window. */
  close(): void
}

export function makeOwnWindowMainIpc({ bridge, ui, close }: OwnWindowOptions): void {
  const acting =
    <Argument>(act: (window: ShellWindow, argument: Argument) => void) =>
    (argument: Argument, from: Page): null => {
      if (ui.window?.page === from) act(ui.window, argument)
      return null
    }

  bridge.bindEndpoints(OwnWindowChannels, {
    setResizable: acting((window, isResizable) => window.setResizable(isResizable)),
    setMinimumSize: acting((window, { width, height }) => window.setMinimumSize(width, height)),
    setMaximumSize: acting((window, { width, height }) => window.setMaximumSize(width, height)),
    setSize: acting((window, { width, height }) => window.setSize(width, height)),
    center: acting((window) => window.center()),
    focus: acting((window) => window.focus()),
    minimize: acting((window) => window.minimize()),
    maximize: acting((window) => window.maximize()),
    unmaximize: acting((window) => window.unmaximize()),
    hide: acting((window) => window.hide()),
    close: acting(close),
  })
  bridge.makeIpcSyncObjectProvider(OwnWindowChannels.nimbrelApplicationTray, false)

  const publisher = bridge.makePublisher(OwnWindowChannels.onEvent)
  ui.events.subscribe('windowCreated', (window) => {
    const provideState = () => bridge.makeIpcSyncObjectProvider(OwnWindowChannels.state, describe(window))
    provideState()
    for (const event of EVENTS) {
      window.on(event, () => {
        provideState()
        publisher.send(window.page, event)
      })
    }
  })
}
