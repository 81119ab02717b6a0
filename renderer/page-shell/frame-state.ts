import type { Unsubscribe } from '../../shared/core/events.ts'
import { ActionAppProxy } from '../foundation/proxies/proxies.ts'
import { UIStateHelper } from '../foundation/state/state.ts'
import type { AppStateContainer, FrameState, OwnWindow } from '../foundation/state/state.ts'

function chooseResize(window: OwnWindow): FrameState {
  if (window.isMaximized()) return { onUnmaximize: () => void window.unmaximize() }
  return window.canMaximize() ? { onMaximize: () => void window.maximize() } : {}
}

const makeFrameState = (window: OwnWindow): FrameState => ({
  // Without a tray nobody could find a hidden window again.
  onMinimizeToTray: () => void (window.hasTray() ? window.hide() : window.close()),
  ...(window.canMinimize() && { onMinimize: () => void window.minimize() }),
  ...chooseResize(window),
  onClose: () => void ActionAppProxy.bridge.quit(null),
})

/** Keeps the title bar's buttons as the window allows them. */
export function followWindow(container: AppStateContainer): Unsubscribe {
  const { currentWindow } = container.state
  const update = () => void UIStateHelper.setFrameState(container, makeFrameState(currentWindow))
  const stops = [currentWindow.on('maximize', update), currentWindow.on('unmaximize', update)]
  update()
  return () => stops.forEach((stop) => stop())
}
