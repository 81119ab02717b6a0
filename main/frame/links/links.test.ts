import { afterEach, expect, test } from 'vitest'

import {
  CommandQueueMapChannels,
  DeeplinkManagerChannels,
  NimbrelProtocolChannels,
} from '../../../shared/frame/links.ts'
import { startTestHub } from '../../../test/harness/hub.ts'
import type { TestHub, TestHubOptions } from '../../../test/harness/hub.ts'
import { secondStarts } from '../held-calls.ts'
import { uiWrapper } from '../window/window.ts'

let hub: TestHub
const start = async (options?: TestHubOptions) => (hub = await startTestHub(options))
afterEach(() => hub.stop())

const pop = () => hub.page.ask(CommandQueueMapChannels.pop, null)
const peek = () => hub.page.ask(CommandQueueMapChannels.peek, null)
const initiateDeeplink = () => hub.page.ask(DeeplinkManagerChannels.initiateDeeplink, '')
/** Opens a link as macOS does. On other systems, a second hub starts and hands it over. */
const open = (link: string) => hub.shell.openUrl(link)

const nothing = {
  gameId: '',
  versionId: null,
  buildId: null,
  channelId: null,
  trackId: null,
  download: false,
  deploy: false,
  play: false,
  share: false,
  namespace: null,
  refetchTenantStatus: false,
  redirectTo: null,
}

test.each([
  [
    'redirect-page/games/g-1/channels/c_2/tracks/t3?play=true',
    { gameId: 'g-1', channelId: 'c_2', trackId: 't3', play: true },
  ],
  [
    'redirect-page/builds/b/games/g?redirectTo=build&namespace=',
    { gameId: 'g', buildId: 'b', redirectTo: 'build', namespace: '' },
  ],
  ['redirect-page/x/minigames/g.ext/versions/v?play=TRUE&share=1', { gameId: 'g', versionId: 'v' }],
  ['redirect-page/games/!/games/g?download=true&deploy=true', { gameId: 'g', download: true, deploy: true }],
  [
    'redirect-page/?redirectTo=selectNamespace&namespace=red',
    { redirectTo: 'selectNamespace', namespace: 'red' },
  ],
  ['redirect-page/?refetch-tenant-status=yes', {}],
  ['redirect-page/?refetch-tenant-status=true', { refetchTenantStatus: true }],
  ['games/g/crash/issue/i-1', { gameId: 'g', issueId: 'i-1' }],
  ['games/g/Crash/Issue/i', { gameId: 'g', issueId: 'i' }],
  [
    'games/g/crash/issue/i?eventId=e&versionId=v&play=true&download=true&deploy=true&namespace=red',
    { gameId: 'g', issueId: 'i', eventId: 'e', versionId: 'v' },
  ],
  ['games/g/crash/issue/i?eventId=../e&versionId=', { gameId: 'g', issueId: 'i' }],
  ['games/g/channels/playtestArchived/c?play=true', { gameId: 'g', channelId: 'c', redirectTo: 'channel' }],
])('%s becomes a redirect command', async (link, command) => {
  await start()
  const published = hub.page.hear(CommandQueueMapChannels.onCall)
  open(`kelvo-hub://${link}`)
  const expected = { ...nothing, ...command }
  expect(await published.until()).toEqual(expected)
  expect(await peek()).toEqual(expected)
  expect(await pop()).toEqual(expected)
  expect(await pop()).toBeNull()
})

test.each([
  ['kelvo-hub://redirect-page/channels/c?refetch-tenant-status='],
  ['kelvo-hub://redirect-page/<script>alert(1)</script>'],
  ['https://redirect-page/games/g'],
  ['games/g'],
])('%s is ignored', async (link) => {
  await start()
  const texts = hub.page.hear(NimbrelProtocolChannels.onCall)
  open(link)
  expect(await peek()).toBeNull()
  expect(texts.all).toEqual([])
})

test('any other link of the scheme reaches the page as text', async () => {
  await start()
  expect(await hub.page.ask(NimbrelProtocolChannels.getProtocol, null)).toBe('kelvo-hub:')
  const texts = hub.page.hear(NimbrelProtocolChannels.onCall)
  open('kelvo-hub://?code=abc&state=s')
  expect(await texts.until()).toBe('kelvo-hub://?code=abc&state=s')
  expect(await peek()).toBeNull()
})

test('links that macOS hands over during the start are kept in their order', async () => {
  await start({
    platform: 'darwin',
    prepare: (shell) =>
      setImmediate(() => ['a', 'b'].forEach((id) => shell.openUrl(`kelvo-hub://redirect-page/games/${id}`))),
  })
  expect([await pop(), await pop()]).toMatchObject([{ gameId: 'a' }, { gameId: 'b' }])
})

test('a second start hands over its link and shows the window', async () => {
  await start()
  hub.hub.use(uiWrapper).window?.hide()
  // On Windows, the path of a program can also be parsed as a URL.
  const program = String.raw`C:\Kelvo\hub.exe`
  hub.hub.use(secondStarts).take([program, '--flag', 'kelvo-hub://redirect-page/games/g', 'kelvo-hub://x'])
  expect(await pop()).toMatchObject({ gameId: 'g' })
  expect(hub.hub.use(uiWrapper).window?.state().visible).toBe(true)
})

test.each([
  ['win32', (link: string) => hub.hub.use(secondStarts).take(['hub', link])],
  [
    'darwin',
    (link: string) => {
      open(link)
      hub.hub.use(secondStarts).take([])
    },
  ],
] as const)(
  'a hub on %s that is opened while it quits starts again once it has stopped, and follows the link',
  async (platform, openAgain) => {
    const link = 'kelvo-hub://redirect-page/games/g'
    await start({ platform })
    const stopped = Promise.withResolvers<void>()
    hub.hub.onStop(() => stopped.promise)
    hub.shell.pressClose()
    await expect.poll(() => hub.hub.isQuitting()).toBe(true)
    openAgain(link)
    expect(hub.shell.recorded('relaunch')).toEqual([])
    stopped.resolve()
    expect(await hub.shell.ended).toBe(0)
    expect(hub.shell.recorded('relaunch')).toEqual([[link]])

    await hub.restart({ args: [link] })
    await initiateDeeplink()
    expect(await pop()).toMatchObject({ gameId: 'g' })
  },
)

test('a link on macOS shows the window as well', async () => {
  await start()
  hub.hub.use(uiWrapper).window?.hide()
  open('kelvo-hub://redirect-page/games/g')
  expect(hub.hub.use(uiWrapper).window?.state().visible).toBe(true)
})

test('the link with which Windows started the hub is handled once', async () => {
  const args = ['entry', 'kelvo-hub://redirect-page/games/g']
  await start({ platform: 'win32', args })
  expect(await peek()).toMatchObject({ gameId: 'g' })
  const published = hub.page.hear(CommandQueueMapChannels.onCall)
  await initiateDeeplink()
  expect(await published.until()).toMatchObject({ gameId: 'g' })
  expect(await pop()).toMatchObject({ gameId: 'g' })
  expect(await pop()).toBeNull()
  await initiateDeeplink()
  expect(published.all).toHaveLength(1)

  await hub.restart()
  await pop()
  await initiateDeeplink()
  expect(await peek()).toBeNull()
})

test('the page gets any other start link, even one directly after the program', async () => {
  await start({ platform: 'win32', args: ['kelvo-hub://?code=abc'] })
  const texts = hub.page.hear(NimbrelProtocolChannels.onCall)
  await initiateDeeplink()
  await initiateDeeplink()
  expect(await texts.until()).toBe('kelvo-hub://?code=abc')
  expect(texts.all).toHaveLength(1)
})

test.each([
  ['', ['/opt/hub/hub']],
  ['true', ['/opt/hub/hub', '/opt/hub/app']],
])('the hub registers its command line (development mode "%s")', async (mode, command) => {
  await start({ env: { NIMBREL_DESKTOP_ENABLE_DEV_MODE: mode } })
  expect(hub.shell.recorded('registerUrlScheme')).toEqual([{ scheme: 'kelvo-hub', command }])
})

test('a build without a valid scheme handles no links', async () => {
  await start({ platform: 'win32', buildVars: { REDIRECT_URI: 'none' }, args: ['entry', 'kelvo-hub://x'] })
  expect(await hub.page.ask(NimbrelProtocolChannels.getProtocol, null)).toBeNull()
  await initiateDeeplink()
  open('kelvo-hub://redirect-page/games/g')
  expect(await peek()).toBeNull()
  expect(hub.shell.recorded('registerUrlScheme')).toEqual([])
})
