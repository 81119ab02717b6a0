import { createStore, Provider } from 'jotai'
import type { ReactNode } from 'react'
import { afterEach, expect, test } from 'vitest'

import type { User } from '../../../../shared/api/users/records.ts'
import { installPageShell } from '../../testing/page-shell.ts'
import { act, renderHook } from '../../testing/render.tsx'
import { changeApp } from '../app-state.ts'
import {
  AppStateContainer,
  AppStateContext,
  CurrentUser,
  CurrentUserNamespaceProvider,
  ownWindow,
  useAIAssistantContext,
  useBuildTagCollapse,
  useConsoleState,
  useInsufficientStorageTrack,
  useLinkedAccountResources,
  useMenuState,
  useSmartBuildSavedState,
  useSpeedTest,
  useSpeedTestInit,
} from '../state.ts'

const inOwnStore = () => {
  const store = createStore()
  return (node: ReactNode) => <Provider store={store}>{node}</Provider>
}

afterEach(() => localStorage.clear())

test('maps begin with their first entry, and every change makes a new one', () => {
  const { result } = renderHook(
    () => ({ console: useConsoleState(), smartBuild: useSmartBuildSavedState() }),
    null,
    inOwnStore(),
  )
  act(() => result.current.console.updateConsoleState({ buildId: 'b1', isRunning: true }))
  const before = result.current.console.consoleState
  act(() => result.current.console.updateConsoleState({ buildId: 'b2', isRunning: false }))
  expect([before?.size, result.current.console.consoleState?.size]).toEqual([1, 2])

  const state = { downloadSize: 1, downloadSpeeds: [], buildSize: 2, stagingStartTime: 3, stagingEndTime: 4 }
  act(() => result.current.smartBuild.updateState({ id: 'c1', state }))
  expect(result.current.smartBuild.state?.get('c1')).toBe(state)
  act(() => result.current.smartBuild.removeState('c1'))
  expect(result.current.smartBuild.state?.size).toBe(0)
})

test('the menu begins at the hub', () => {
  const { result } = renderHook(useMenuState, null, inOwnStore())
  expect(result.current.menuState.activeParentMenuKey).toBe('hub')
  act(() => result.current.updateMenuState({ activeParentMenuKey: 'settings' }))
  expect(result.current.menuState.activeParentMenuKey).toBe('settings')
})

test.each([
  [null, true],
  ['false', false],
  ['{', true],
])('with the stored text %s, tags show their names: %s', (stored, isShown) => {
  if (stored) localStorage.setItem('build-tag-collapse-key', stored)
  const { result } = renderHook(useBuildTagCollapse, null, inOwnStore())
  expect(result.current.isBuildTagCollapse).toBe(isShown)
  act(() => result.current.onSetBuildTagCollapse(!isShown))
  expect([result.current.isBuildTagCollapse, localStorage.getItem('build-tag-collapse-key')]).toEqual([
    !isShown,
    String(!isShown),
  ])
})

test('tracks without enough space stay locked over a reload until the member acts', () => {
  const lock = { availableDiskSpace: [] }
  const { result } = renderHook(useInsufficientStorageTrack, null, inOwnStore())
  act(() => void result.current.setState((current) => ({ ...current, t1: lock, t2: lock })))

  const reloaded = renderHook(useInsufficientStorageTrack, null, inOwnStore()).result
  expect(['t1', 't2', 't3'].map(reloaded.current.checkIsLocked)).toEqual([true, true, false])
  act(() => void reloaded.current.clearByTrackId('t1'))
  expect(['t1', 't2'].map(reloaded.current.checkIsLocked)).toEqual([false, true])
  act(() => reloaded.current.clearAllUpdateError())
  expect(reloaded.current.checkIsLocked('t2')).toBe(false)
})

test('the speed is measured once and counts in bytes', async () => {
  const speed = { downloadSpeed: 8, downloadUnit: 'Mbps', isDone: true }
  installPageShell({ invoke: () => Promise.resolve(speed) })
  const wrap = inOwnStore()
  const { result } = renderHook(useSpeedTest, null, wrap)
  expect(result.current.downloadSpeedInBps).toBe(0)
  await act(async () => void renderHook(useSpeedTestInit, null, wrap))
  expect(result.current.downloadSpeedInBps).toBe(1024 ** 2)
})

test('signing out forgets what the member was looking at', async () => {
  const container = new AppStateContainer({ currentWindow: ownWindow, clientCredentials: {} as never })
  const inOwnStoreOnly = inOwnStore()
  const { result } = renderHook(useAIAssistantContext, null, (node) =>
    inOwnStoreOnly(
      <AppStateContext value={container}>
        <CurrentUserNamespaceProvider>{node}</CurrentUserNamespaceProvider>
      </AppStateContext>,
    ),
  )
  await act(() => changeApp(container, { session: { namespace: 'studio' } as never }))
  act(() => result.current.setContext({ type: 'Crash', name: 'Null pointer', id: 'c1' }))
  await act(() => changeApp(container, { userNotFound: false }))
  expect(result.current.context?.id).toBe('c1')
  await act(() => changeApp(container, { session: null }))
  expect(result.current.context).toBeNull()
})

test("one member's linked Jira site is never shown to the next", () => {
  const inOwnStoreOnly = inOwnStore()
  let userId = 'ada'
  const { result, rerender } = renderHook(useLinkedAccountResources, undefined, (node) =>
    inOwnStoreOnly(<CurrentUser.Context value={{ userId } as User}>{node}</CurrentUser.Context>),
  )
  const site = { id: 's1', name: 'Ada', url: 'https://ada.example' }
  const resources = { selectedResource: site, accessibleResources: [site] }
  const [, setForAda] = result.current
  act(() => setForAda(resources))
  expect(result.current[0]).toBe(resources)
  userId = 'bob'
  rerender(undefined)
  expect(result.current[0]).toBeNull()
  act(() => setForAda(resources))
  expect(result.current[0]).toBeNull()
})
