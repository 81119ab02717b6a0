import type { ShellWindow } from '../shell.ts'

export interface ListedWindow extends ShellWindow {
  isClosed(): boolean
  /** Asks to close the window, as the title bar's close button and the system do. The hub may refuse. */
  pressClose(): void
}

export interface WindowList<Window extends ListedWindow> {
  add(makeWindow: (id: number) => Window): Window
  open(): Window[]
  /** The newest open window. Throws when there is none. */
  current(): Window
}

export function makeWindowList<Window extends ListedWindow>(): WindowList<Window> {
  let windows: Window[] = []
  let lastId = 0

  function open(): Window[] {
    windows = windows.filter((window) => !window.isClosed())
    return windows
  }

  return {
    open,
    add(makeWindow) {
      const window = makeWindow(++lastId)
      windows.push(window)
      return window
    },
    current() {
      const window = open().at(-1)
      if (!window) throw new Error('No window is open')
      return window
    },
  }
}
