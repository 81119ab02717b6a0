import type { ShellWindow, WindowEvent, WindowState } from '../shell.ts'

type Moves = Pick<ShellWindow, 'state' | 'show' | 'hide' | 'focus' | 'minimize' | 'maximize' | 'unmaximize'>

/** Derives a window's state from the hub's own calls, for shells whose windows do not report it. */
export function makeWindowState(emit: (event: WindowEvent) => void): Moves {
  const state: WindowState = {
    visible: false,
    minimized: false,
    maximized: false,
    minimizable: true,
    maximizable: true,
  }

  function change(field: 'visible' | 'minimized' | 'maximized', value: boolean, event: WindowEvent): void {
    if (state[field] === value) return
    state[field] = value
    emit(event)
  }

  function show(): void {
    change('minimized', false, 'restore')
    change('visible', true, 'show')
  }

  return {
    state: () => ({ ...state }),
    show,
    hide: () => change('visible', false, 'hide'),
    focus() {
      change('minimized', false, 'restore')
      emit('focus')
    },
    minimize: () => change('minimized', true, 'minimize'),
    maximize() {
      show()
      change('maximized', true, 'maximize')
    },
    unmaximize: () => change('maximized', false, 'unmaximize'),
  }
}
