import type { WindowState } from '../shell.ts'
import type { Connection } from './connection.ts'
import { openSession } from './session.ts'

type WindowBounds = { width: number; height: number } | { windowState: 'normal' | 'minimized' | 'maximized' }

/** Controls the browser's own window. Calls wait until the browser is connected, and are dropped if it ends before. */
export interface WindowControl {
  apply(state: () => WindowState): void
  resize(width: number, height: number): void
  bringToFront(): void
  crash(): void
}

export function makeWindowControl(connection: Promise<Connection>): WindowControl {
  function whenConnected(work: (connected: Connection) => Promise<unknown>): void {
    connection.then(work).catch(() => {})
  }

  function setBounds(makeBounds: () => WindowBounds): void {
    whenConnected(({ pipe, windowId }) =>
      openSession(pipe).send('Browser.setWindowBounds', { windowId, bounds: makeBounds() }),
    )
  }

  return {
    apply: (state) => setBounds(() => ({ windowState: nameOf(state()) })),
    resize: (width, height) => setBounds(() => ({ width, height })),
    bringToFront: () => whenConnected(({ session }) => session.send('Page.bringToFront')),
    crash: () => whenConnected(({ session }) => session.send('Page.crash')),
  }
}

/** The browser cannot hide a window, so a hidden window is minimised. */
function nameOf({ visible, minimized, maximized }: WindowState) {
  if (!visible || minimized) return 'minimized'
  return maximized ? 'maximized' : 'normal'
}
