import { expect, test, vi } from 'vitest'

import { channelTable, mappedPublication, publication } from '../../../shared/bridge/channels.ts'
import { nothing, number, text } from '../../../shared/core/codec.ts'
import { channelName } from '../../../shared/frame/app-vars.ts'
import { DownloadManagerChannels } from '../../../shared/installers/download-manager-channels.ts'
import { installPageShell } from '../testing/page-shell.ts'
import { unsafeConsumeAppVars, useAppVars } from './app-vars.ts'
import { renderHook } from '../testing/render.tsx'
import {
  makeIpcBridgeClientEndpoint,
  makeIpcSyncObjectProviderConsumer,
  makeMappedSubscriber,
  makeSubscriber,
} from './bridge.ts'

const { news, count, progress } = channelTable(
  { root: '/test', messages: '' },
  { news: publication(nothing), count: publication(number), progress: mappedPublication(text) },
)

test('a request sends its one argument, and its answer is returned unchanged', async () => {
  const answer = { _tag: 'Left', left: { kind: 'error', load: { sign: 'X', data: null } } }
  const invoke = vi.fn(() => Promise.resolve(answer))
  installPageShell({ invoke })
  const pause = makeIpcBridgeClientEndpoint(DownloadManagerChannels.pauseInstallation)
  expect(await pause({ controlId: 'c' })).toBe(answer)
  expect(invoke.mock.calls).toEqual([
    [
      'UNIQUE_ASYNC_OBJECT_PROVIDER_PREFIX-/module/downloadManager/bridge/pauseInstallation',
      { controlId: 'c' },
    ],
  ])
})

test('without the desktop shell, every bridge function throws', () => {
  expect(() => makeIpcBridgeClientEndpoint(DownloadManagerChannels.install)).toThrow('NO_IPC_RENDERER')
  expect(() => makeIpcSyncObjectProviderConsumer(channelName.appVars.provide)).toThrow('NO_IPC_RENDERER')
  expect(() => makeSubscriber(news)).toThrow('NO_IPC_RENDERER')
})

test.each([
  ['{"t":"m","m":null}', ['message']],
  ['{"t":"m","m":null,"more":1}', ['message']],
  ['{"t":"m","m":5}', ['error']],
  ['{"t":"m"}', ['error']],
  ['{"t":"s"}', ['error']],
  ['no JSON', ['error']],
])('a publication %s is delivered as %j', (received, told) => {
  const { deliver } = installPageShell()
  const heard: string[] = []
  const { events } = makeSubscriber(news)
  events.subscribe('message', () => heard.push('message'))
  events.subscribe('error', () => heard.push('error'))
  deliver('/test/news', received)
  expect(heard).toEqual(told)
})

test('the page sends publications in the same envelope', () => {
  const { sent } = installPageShell()
  makeSubscriber(count).send(5)
  expect(sent).toEqual([{ name: '/test/count', value: '{"t":"m","m":5}' }])
})

test('every change to the watched ids sends the whole list, but a screen that unmounts sends nothing', () => {
  const { sent, deliver } = installPageShell()
  const { subscribe, unsubscribe, updateSubscription } = makeMappedSubscriber(progress)
  const [a, b] = [vi.fn(), vi.fn()]
  subscribe('x', a)
  const leave = subscribe('y', b)
  deliver('/test/publishProgress', { id: 'x', payload: 'half' })
  deliver('/test/publishProgress', { id: 'x', payload: 5 })
  deliver('/test/publishProgress', { id: 'z', payload: 'half' })
  unsubscribe('x', a)
  unsubscribe('unknown', a)
  leave()
  deliver('/test/publishProgress', { id: 'y', payload: 'half' })
  expect(sent.map(({ value }) => value)).toEqual([['x'], ['x', 'y'], ['y']])
  updateSubscription()
  expect(sent.at(-1)).toEqual({ name: '/test/subscribeProgress', value: [] })
  expect([a.mock.calls, b.mock.calls]).toEqual([[['half']], []])
})

test('screens share one listener and one list of ids for each channel', () => {
  const { sent, listenerCount } = installPageShell()
  for (const id of ['x', 'y']) {
    makeSubscriber(news).events.subscribe('message', () => {})
    makeMappedSubscriber(progress).subscribe(id, () => {})
  }
  expect([listenerCount('/test/news'), listenerCount('/test/publishProgress')]).toEqual([1, 1])
  expect(sent.at(-1)?.value).toEqual(['x', 'y'])
})

test('invalid app variables throw on start, and reading them without a provider throws an error that names them', () => {
  installPageShell({ readSync: () => ({ vars: {} }) })
  expect(unsafeConsumeAppVars).toThrow('AppVarsIPCError: Type mismatch')
  vi.spyOn(console, 'error').mockImplementation(() => {})
  expect(() => renderHook(() => useAppVars().vars, null)).toThrow(
    'CrashableProviderProxyError: Default AppVars is unusable, please provide a AppVars',
  )
  vi.restoreAllMocks()
})
