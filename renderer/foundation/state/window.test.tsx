import { focusManager } from '@tanstack/react-query'
import { expect, test, vi } from 'vitest'

import { OwnWindowChannels } from '../../../shared/frame/own-window.ts'
import { createMessage } from '../../../shared/bridge/wire.ts'
import { installPageShell } from '../testing/page-shell.ts'
import { act, render, renderHook } from '../testing/render.tsx'
import {
  AppStateContainer,
  AppStateContext,
  ownWindow,
  useWindowState,
  WindowModeContext,
  WindowModeShell,
  WindowModeStack,
  WindowStateProvider,
} from './state.ts'
import type { OwnWindow, WindowMode } from './state.ts'

function recordWindow() {
  const calls: unknown[][] = []
  const window = new Proxy({} as OwnWindow, {
    get: (_, operation) => (argument: unknown) => void calls.push([String(operation), argument]),
  })
  const takeCalls = () => calls.splice(0)
  return { window, takeCalls }
}

const center = (window: OwnWindow) => void window.center()
const base: WindowMode = {
  setResizable: true,
  setMinimumSize: { width: 1000, height: 700 },
  setSize: { width: 1460, height: 800 },
  onApply: center,
}
const baseCalls = [
  ['setResizable', true],
  ['setMinimumSize', { width: 1000, height: 700 }],
  ['setSize', { width: 1460, height: 800 }],
  ['center', undefined],
]

test('each setting comes from the topmost mode that has it, but onApply runs only for the top mode', () => {
  const { window, takeCalls } = recordWindow()
  const stack = WindowModeStack.init(window, [base])
  expect(takeCalls()).toEqual(baseCalls)

  const small = { width: 600, height: 400 }
  const removeFixed = stack.add({ setResizable: false, setMaximumSize: small })
  expect(takeCalls()).toEqual([
    ['setResizable', false],
    baseCalls[1],
    ['setMaximumSize', small],
    baseCalls[2],
  ])
  stack.add({ setSize: small })
  expect(takeCalls().at(-1)).toEqual(['setSize', small])
  removeFixed()
  expect(takeCalls()).toEqual([baseCalls[0], baseCalls[1], ['setSize', small]])
})

test("a screen's window mode applies while the screen is mounted", () => {
  const { window, takeCalls } = recordWindow()
  const stack = WindowModeStack.init(window, [base])
  takeCalls()
  const screen = (mode: WindowMode) => (
    <WindowModeContext value={stack}>
      <WindowModeShell value={mode}>Updating</WindowModeShell>
    </WindowModeContext>
  )
  const { container, rerender, unmount } = render(screen({ setResizable: false }))
  expect([container.textContent, takeCalls()[0]]).toEqual(['Updating', ['setResizable', false]])
  rerender(screen({ setResizable: false }))
  expect(takeCalls()).toEqual([])
  unmount()
  expect(takeCalls()).toEqual(baseCalls)
})

test('the page knows whether its window is visible', () => {
  const state = {
    isVisible: true,
    isMinimized: true,
    isMaximized: false,
    canMinimize: true,
    canMaximize: true,
  }
  const { deliver } = installPageShell({ readSync: () => state })
  const container = new AppStateContainer({ currentWindow: ownWindow, clientCredentials: {} as never })
  const { result, unmount } = renderHook(useWindowState, null, (node) => (
    <AppStateContext value={container}>
      <WindowStateProvider>{node}</WindowStateProvider>
    </AppStateContext>
  ))
  const seen = [result.current.isMinimized]
  const rests = [!focusManager.isFocused()]
  const onRestore = vi.fn()
  ownWindow.on('restore', onRestore)
  for (const event of ['restore', 'hide', 'show', 'minimize', 'maximize']) {
    act(() => deliver(OwnWindowChannels.onEvent.channel, createMessage(event)))
    seen.push(result.current.isMinimized)
    rests.push(!focusManager.isFocused())
  }
  expect(seen).toEqual([true, false, true, false, true, true])
  expect(rests).toEqual(seen)

  unmount()
  deliver(OwnWindowChannels.onEvent.channel, createMessage('restore'))
  expect(onRestore).toHaveBeenCalledTimes(2)
})
