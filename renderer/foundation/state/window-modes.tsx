/** Full-window screens set their own size limits. When they close, the limits of the screen below apply again. */
import { createContext, useContext, useEffect, useState } from 'react'
import type { ReactNode } from 'react'

import type { Unsubscribe } from '../../../shared/core/events.ts'
import type { OwnWindow } from './own-window.ts'

interface Size {
  width: number
  height: number
}

/** For settings that a mode leaves out, the modes below it apply. */
export interface WindowMode {
  setResizable?: boolean
  setMinimumSize?: Size
  setMaximumSize?: Size
  setSize?: Size
  onApply?: (window: OwnWindow) => void
}

export interface WindowModeStack {
  add(mode: WindowMode): Unsubscribe
  remove(mode: WindowMode): void
}

/** Each setting comes from the topmost mode that has it. `onApply` is called only for the top mode. */
function apply(window: OwnWindow, modes: readonly WindowMode[]): void {
  const topmost = <Setting extends keyof WindowMode>(setting: Setting): WindowMode[Setting] =>
    modes.findLast((mode) => mode[setting] !== undefined)?.[setting]

  const isResizable = topmost('setResizable')
  const minimum = topmost('setMinimumSize')
  const maximum = topmost('setMaximumSize')
  const size = topmost('setSize')
  if (isResizable !== undefined) void window.setResizable(isResizable)
  if (minimum) void window.setMinimumSize(minimum)
  if (maximum) void window.setMaximumSize(maximum)
  if (size) void window.setSize(size)
  modes.at(-1)?.onApply?.(window)
}

function init(window: OwnWindow, firstModes: readonly WindowMode[]): WindowModeStack {
  let modes = firstModes
  const show = (next: readonly WindowMode[]) => {
    modes = next
    apply(window, modes)
  }
  const remove = (mode: WindowMode) => show(modes.filter((other) => other !== mode))
  show(firstModes)
  return {
    add(mode) {
      show([...modes, mode])
      return () => remove(mode)
    },
    remove,
  }
}

export const WindowModeStack = { init }

export const WindowModeContext = createContext<WindowModeStack>({ add: () => () => {}, remove() {} })

/** Applies the mode while the component is mounted. */
export function WindowModeShell({ value, children }: { value: WindowMode; children: ReactNode }): ReactNode {
  const stack = useContext(WindowModeContext)
  const [mode] = useState(value)
  useEffect(() => stack.add(mode), [stack, mode])
  return children
}
