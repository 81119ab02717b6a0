import { afterEach, beforeEach, expect, test, vi } from 'vitest'

import { createMessage } from '../../../shared/bridge/wire.ts'
import { right } from '../../../shared/core/result.ts'
import { OwnWindowChannels } from '../../../shared/frame/own-window.ts'
import {
  AppStateContainer,
  AppStateContext,
  ownWindow,
  WindowStateProvider,
} from '../../foundation/state/state.ts'
import { installPageShell } from '../../foundation/testing/page-shell.ts'
import { act, renderHook } from '../../foundation/testing/render.tsx'
import { polled } from './polled.ts'

beforeEach(() => void vi.useFakeTimers())
afterEach(() => void vi.useRealTimers())

test('all screens share one question, which pauses while the window is not visible', async () => {
  const state = {
    isVisible: true,
    isMinimized: false,
    isMaximized: false,
    canMinimize: true,
    canMaximize: true,
  }
  const { deliver } = installPageShell({ readSync: () => state })
  const container = new AppStateContainer({ currentWindow: ownWindow, clientCredentials: {} as never })
  const read = vi.fn(async (host: string) => right(`games of ${host}`))
  const useTitles = polled({ everyMs: 5000, read })
  const pass = (ms: number) => act(() => vi.advanceTimersByTimeAsync(ms))

  const { result, rerender, unmount } = renderHook(
    (host: string | null) => [useTitles(host), useTitles('left')].map(({ data }) => data),
    'left',
    (node) => (
      <AppStateContext value={container}>
        <WindowStateProvider>{node}</WindowStateProvider>
      </AppStateContext>
    ),
  )
  await pass(0)
  expect(result.current).toEqual(['games of left', 'games of left'])
  await pass(5000)
  expect(read).toHaveBeenCalledTimes(2)

  act(() => deliver(OwnWindowChannels.onEvent.channel, createMessage('minimize')))
  await pass(60_000)
  expect(read).toHaveBeenCalledTimes(2)
  act(() => deliver(OwnWindowChannels.onEvent.channel, createMessage('restore')))
  expect(read).toHaveBeenCalledTimes(3)

  rerender(null)
  expect(result.current).toEqual([undefined, 'games of left'])
  unmount()
  await pass(60_000)
  expect(read).toHaveBeenCalledTimes(3)
})
