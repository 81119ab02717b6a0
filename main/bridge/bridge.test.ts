import { mkdtemp } from 'node:fs/promises'
import os from 'node:os'
import path from 'node:path'

import { expect, test, vi } from 'vitest'

import { channelTable, endpoint, mappedPublication, publication } from '../../shared/bridge/channels.ts'
import { makeMappedChannelSubscriber } from '../../shared/bridge/client.ts'
import { UnknownTypeError } from '../../shared/bridge/wire.ts'
import { anything, nullable, number, record, text } from '../../shared/core/codec.ts'
import { makePageClient } from '../../test/harness/page-client.ts'
import { memoryShell } from '../shell/memory/memory-shell.ts'
import { makeMainBridge } from './bridge.ts'

const Channels = channelTable('/module/test', {
  double: endpoint(record({ value: number }), number),
  never: endpoint(text, text),
  forget: endpoint(text),
  largest: endpoint(anything, anything),
  news: publication(nullable(text)),
  progress: mappedPublication(number),
})

async function openPage() {
  const shell = memoryShell({ userData: await mkdtemp(path.join(os.tmpdir(), 'hub-bridge-')) })
  const bridge = makeMainBridge(shell.channel)
  bridge.declare(Channels)
  await shell.createWindow({ show: true, background: 'black' }).load()
  return { shell, bridge, page: makePageClient(shell.connectPage()) }
}

test('a request that comes before its handler waits for it, and fails if no handler is ever bound', async () => {
  const { bridge, page } = await openPage()
  const early = page.ask(Channels.double, { value: 4 })
  const unbound = page.ask(Channels.never, 'x')
  bridge.makeIpcBridgeServerEndpoint(Channels.double, ({ value }) => value * 2)
  expect(await early).toBe(8)
  bridge.endDeclarations()
  await expect(unbound).rejects.toThrow("No handler registered for '/module/test/bridge/never'")
})

test("a handler's return value stays in the main process when its endpoint replies with nothing", async () => {
  const { bridge, page } = await openPage()
  const forgotten: string[] = []
  bridge.bindEndpoints(Channels, {
    double: ({ value }) => value * 2,
    never: (value) => value,
    forget: (value) => forgotten.push(value),
    largest: (value) => value,
  })
  expect(await page.ask(Channels.forget, 'x')).toBeNull()
  expect(forgotten).toEqual(['x'])
})

test("an argument of the wrong type never reaches the handler, and the error doesn't quote its value", async () => {
  const { bridge, page } = await openPage()
  const handler = vi.fn()
  bridge.makeIpcBridgeServerEndpoint(Channels.double, handler)
  const wrong = { value: 'secret' } as unknown as { value: number }
  await expect(page.ask(Channels.double, wrong)).rejects.toThrow(/Invalid argument[^]*value: number$/)
  expect(handler).not.toHaveBeenCalled()
})

test('a large argument arrives unchanged, and is sent in small messages', async () => {
  const { shell, bridge } = await openPage()
  bridge.makeIpcBridgeServerEndpoint(Channels.largest, (value) => value)
  const files = Array.from({ length: 9000 }, (_, at) => ({
    path: `data/${at}.pak`,
    checksum: 'ab'.repeat(32),
  }))
  const manifest = {
    buildId: 'build',
    files,
    none: [],
    byPath: Object.fromEntries(files.map((file) => [file.path, [file, null]])),
    endings: [['x'.repeat(300_000)], 'y'],
  }
  // A file in a manifest may really be called "__proto__".
  const argument = JSON.parse(`{"__proto__":${JSON.stringify(manifest)},"last":1}`) as object
  const pageShell = shell.connectPage()
  const lengths: number[] = []
  const page = makePageClient({
    ...pageShell,
    invoke(name, value) {
      lengths.push(JSON.stringify(value).length)
      return pageShell.invoke(name, value)
    },
  })
  expect(JSON.stringify(await page.ask(Channels.largest, argument))).toBe(JSON.stringify(argument))
  expect(Math.max(...lengths)).toBeLessThan(600_000)
  expect({}).not.toHaveProperty('buildId')
})

test('pages receive publications, and malformed messages from a page are reported as errors', async () => {
  const { shell, bridge, page } = await openPage()
  const publisher = bridge.makePublisher(Channels.news)
  const errors = vi.fn()
  const messages = vi.fn()
  publisher.events.subscribe('error', errors)
  publisher.events.subscribe('message', messages)
  const news = page.hear(Channels.news)
  publisher.sendToAll(null)
  expect(await news.until()).toBeNull()

  const { send } = shell.connectPage()
  for (const odd of ['{"t":"s"}', 'no json', '{"t":"m"}']) send(Channels.news.channel, odd)
  send(Channels.news.channel, '{"t":"m","m":5}')
  await vi.waitFor(() => expect(messages).toHaveBeenCalledOnce())
  expect(messages.mock.calls[0]![0].message).toBe(5)
  expect(errors.mock.calls).toEqual(Array(3).fill([new UnknownTypeError()]))
})

test('a page receives updates only of what it watches, even if it subscribed before the publisher existed', async () => {
  const { bridge, page } = await openPage()
  const comet = page.watch(Channels.progress, 'comet')
  await new Promise(setImmediate)
  const publisher = bridge.makeMappedPublisher(Channels.progress)
  publisher.publish('comet', 1)
  publisher.publish('other', 2)
  publisher.publish('comet', 3)
  await comet.until((value) => value === 3)
  expect(comet.all).toEqual([1, 3])
})

test('a page that reloads loses its watch list and can subscribe again', async () => {
  const { shell, bridge, page } = await openPage()
  const publisher = bridge.makeMappedPublisher(Channels.progress)
  page.watch(Channels.progress, 'comet')
  await vi.waitFor(() => expect(publisher.triggerPublishAll()).toHaveLength(1))
  const reloaded = makePageClient(await shell.reloadPage())
  expect(publisher.triggerPublishAll()).toEqual([])
  const again = reloaded.watch(Channels.progress, 'comet')
  await vi.waitFor(() => expect(publisher.triggerPublishAll()).toHaveLength(1))
  publisher.publish('comet', 7)
  expect(await again.until()).toBe(7)
})

test('a change sends the whole watch list, unless a listener only calls its own unsubscribe function', () => {
  const sent: unknown[] = []
  const subscriber = makeMappedChannelSubscriber(
    {
      send: (_channel, value) => sent.push(value),
      on: () => () => {},
      invoke: async () => null,
      readSync: () => null,
      pathForFile: async () => '',
    },
    Channels.progress,
  )
  const first = vi.fn()
  const second = vi.fn()
  subscriber.subscribe('x', first)
  const remove = subscriber.subscribe('y', second)
  subscriber.unsubscribe('x', first)
  subscriber.unsubscribe('unknown', first)
  remove()
  subscriber.updateSubscription()
  expect(sent).toEqual([['x'], ['x', 'y'], ['y'], []])
})

test('a malformed watch list is ignored', async () => {
  const { shell, bridge, page } = await openPage()
  const publisher = bridge.makeMappedPublisher(Channels.progress)
  page.watch(Channels.progress, 'comet')
  await vi.waitFor(() => expect(publisher.triggerPublishAll()).toHaveLength(1))
  const updated = vi.fn()
  publisher.events.subscribe('update', updated)
  shell.connectPage().send(Channels.progress.subscribeChannel, ['comet', 5])
  page.watch(Channels.progress, 'nova')
  await vi.waitFor(() => expect(publisher.triggerPublishAll()).toMatchObject([{ id: 'nova' }]))
  expect(updated).toHaveBeenCalledTimes(1)
})
