/** Replaces the desktop window for pages outside the hub: in the gallery and in tests. */
import type { PageShell } from '../../shared/bridge/page-shell.ts'
import { createMessage } from '../../shared/bridge/wire.ts'
import type { OwnWindowState } from '../../shared/frame/own-window.ts'

export function standInWindow({ hasTray = true, isMaximized = false } = {}) {
  const listeners = new Set<(message: unknown) => void>()
  /** The operations that the page has called, in order. */
  const asked: string[] = []
  const state: OwnWindowState = {
    isVisible: true,
    isMinimized: false,
    isMaximized,
    canMinimize: true,
    canMaximize: true,
  }

  function resize(event: 'maximize' | 'unmaximize') {
    state.isMaximized = event === 'maximize'
    listeners.forEach((listener) => listener(createMessage(event)))
  }

  const shell: PageShell = {
    readSync: (name) => (name.endsWith('/tray') ? hasTray : { ...state }),
    async invoke(name) {
      const operation = name.split('/').at(-1) ?? ''
      asked.push(operation)
      if (operation === 'maximize' || operation === 'unmaximize') resize(operation)
      return null
    },
    send() {},
    on(_name, listener) {
      listeners.add(listener)
      return () => listeners.delete(listener)
    },
    pathForFile: () => Promise.resolve(''),
  }
  return { shell, asked }
}
