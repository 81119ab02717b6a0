/** What pages learn about installs. Each test runs for every platform, with fakes of the vendors' tools. */
import { existsSync } from 'node:fs'
import { mkdir, mkdtemp, rm, writeFile } from 'node:fs/promises'
import { tmpdir } from 'node:os'
import path from 'node:path'

import { afterAll, beforeAll, describe, expect, test, vi } from 'vitest'

import type { InstallProgress } from '../../shared/devkits/installer.ts'
import { hurriedClock } from '../../test/clock.ts'
import { startTestHub } from '../../test/harness/hub.ts'
import type { TestHub } from '../../test/harness/hub.ts'
import type { Heard } from '../../test/harness/page-client.ts'
import { openDesk } from '../../test/tools/devkits/desk.ts'
import type { Desk, SampleDevkit } from '../../test/tools/devkits/desk.ts'
import type { ToolOrder } from '../../test/tools/orders.ts'
import { hearAll } from './testing/hear-all.ts'
import type { HeardMessage } from './testing/hear-all.ts'
import { startMembers } from './testing/members.ts'
import { PLATFORMS } from './testing/platforms.ts'

describe.each(PLATFORMS)('$name', (platform) => {
  const { channels, extension, errors } = platform
  const { address } = platform.devkit
  let folder: string
  let hub: TestHub
  let desk: Desk<SampleDevkit>
  beforeAll(async () => {
    // The hub prints every failed install.
    vi.spyOn(console, 'error').mockImplementation(() => {})
    folder = await mkdtemp(path.join(tmpdir(), 'devkits-'))
    const tools = path.join(folder, 'tools')
    const options = await platform.place(tools)
    desk = await openDesk(tools)
    hub = await startTestHub({ clock: hurriedClock(20), ...options })
  })
  afterAll(async () => {
    vi.restoreAllMocks()
    await hub.stop()
    await rm(folder, { recursive: true, force: true, maxRetries: 5 })
  })

  let count = 0
  /** Makes a build folder, and the command that the page would send for it. */
  async function makeBuild(...names: string[]) {
    const build = path.join(folder, `build ${++count}`)
    await mkdir(build)
    for (const name of names) await writeFile(path.join(build, name), '')
    return { command: platform.command(address, build), file: path.join(build, names[0] ?? '') }
  }
  const makeGame = () => makeBuild(`game.${extension}`, 'notes.txt')

  const listen = () => hearAll(hub, channels)
  const ends = ({ all }: Heard<HeardMessage>) =>
    all.filter(([name, payload]) => name === RUNNING && payload === null)

  const enqueue = (command: object) => hub.page.ask(channels.enqueue, command)

  /** Pauses the next install halfway, until `letGo` is called. */
  async function holdInstall(order: Partial<ToolOrder> = {}) {
    const pidFile = path.join(folder, `pid ${++count}`)
    const until = path.join(folder, `gate ${count}`)
    await desk.order({ command: platform.installCommand, afterFiles: 3, pidFile, until, ...order })
    return {
      reached: () => expect.poll(() => existsSync(pidFile)).toBe(true),
      letGo: () => writeFile(until, ''),
    }
  }

  test('a build is installed on the devkit', async () => {
    const { command, file } = await makeGame()
    const heard = listen()
    await enqueue(command)
    await heard.until(() => ends(heard).length === 1)
    expect(withoutProgress(heard.all)).toEqual([
      [RUNNING, command],
      ['onEnqueue', command],
      ['onMessage', { command, body: { type: 'install-success' } }],
      [RUNNING, null],
    ])
    const progress = readProgress(heard.all)
    expect(progress).toEqual(progress.toSorted((one, other) => one - other))
    expect(progress.at(-1)).toBe(platform.hasProgress ? 100 : undefined)
    expect((await desk.devkits())[0]!.packages).toEqual([file])
  })

  test('cancelling a waiting install does not affect the others', async () => {
    const [first, second, third] = [await makeGame(), await makeGame(), await makeGame()]
    const hold = await holdInstall()
    const heard = listen()
    for (const { command } of [first, second, first, third, second]) await enqueue(command)
    const commands = [first, second, third].map(({ command }) => command)
    expect(await hub.page.ask(channels.getReadonlyQueue, null)).toEqual(commands)
    expect(await hub.page.ask(channels.getInstallingCommand, null)).toEqual(first.command)
    await hub.page.ask(channels.cancel, second.command)
    await hold.letGo()
    await heard.until(() => ends(heard).length === 2)
    expect(withoutProgress(heard.all)).toEqual([
      [RUNNING, first.command],
      ...commands.map((command) => ['onEnqueue', command]),
      ['onCancelled', second.command],
      ['onMessage', { command: first.command, body: { type: 'install-success' } }],
      [RUNNING, null],
      [RUNNING, third.command],
      ['onMessage', { command: third.command, body: { type: 'install-success' } }],
      [RUNNING, null],
    ])
  })

  test("another member's sign-in drops the waiting installs and hides the result of the running one", async () => {
    const signIn = await startMembers(hub)
    await signIn('Ada Brandt')
    const [first, second] = [await makeGame(), await makeGame()]
    const hold = await holdInstall()
    for (const { command } of [first, second]) await enqueue(command)
    await hold.reached()
    await signIn('Bob Castell')
    expect(await hub.page.ask(channels.getReadonlyQueue, null)).toEqual([first.command])
    const heard = listen()
    await hold.letGo()
    await heard.until(() => ends(heard).length === 1)
    expect(heard.all).toEqual([
      ['onCancelled', first.command],
      [RUNNING, null],
    ])
    expect((await desk.devkits())[0]!.packages).toContain(first.file)
  })

  test('a build can go to two devkits, and is cancelled separately for each of them', async () => {
    const { command, file } = await makeGame()
    const other = platform.command('192.0.2.99', path.dirname(file))
    const hold = await holdInstall()
    const heard = listen()
    for (const sent of [command, other]) await enqueue(sent)
    expect(await hub.page.ask(channels.getReadonlyQueue, null)).toEqual([command, other])
    await hub.page.ask(channels.cancel, other)
    expect(await hub.page.ask(channels.getReadonlyQueue, null)).toEqual([command])
    await hold.letGo()
    await heard.until(() => ends(heard).length === 1)
    expect(heard.all.filter(([name]) => name === 'onError')).toEqual([])
    // A cancel is published even if there is nothing left to cancel.
    await hub.page.ask(channels.cancel, other)
    expect(heard.all.at(-1)).toEqual(['onCancelled', other])
  })

  test.each(['waits', 'hangs'] as const)('a cancel ends a tool that %s', async (end) => {
    const { command } = await makeGame()
    const hold = await holdInstall({ end })
    const heard = listen()
    await enqueue(command)
    await hold.reached()
    await hold.letGo()
    await hub.page.ask(channels.cancel, { ...command, launchArgument: 'another one' })
    await heard.until(() => ends(heard).length === 1)
    expect(withoutProgress(heard.all).slice(-2)).toEqual([
      ['onError', { command, body: makeError(errors.install, platform.describeEnd(null, '')) }],
      [RUNNING, null],
    ])
  })

  test('disconnecting a devkit fails its install, and the next one starts', async () => {
    const [first, second] = [await makeGame(), await makeGame()]
    const hold = await holdInstall()
    const heard = listen()
    await enqueue(first.command)
    await enqueue(second.command)
    await hold.reached()
    await desk.unplug(address)
    await hold.letGo()
    await heard.until(([name]) => name === 'onError')
    await desk.plug(platform.devkit)
    await heard.until(() => ends(heard).length === 2)
    const data = platform.describeEnd(1, expect.stringContaining(address))
    expect(heard.all.filter(([name]) => name === 'onError')[0]).toEqual([
      'onError',
      { command: first.command, body: makeError(errors.install, data) },
    ])
  })

  test('a build folder must contain exactly one package', async () => {
    const heard = listen()
    const builds = [
      await makeBuild(`.${extension}`, `game.${extension}.bak`),
      await makeBuild(`one.${extension}`, `two.${extension.toUpperCase()}`),
    ]
    const gone = platform.command(address, path.join(folder, 'gone'))
    for (const { command } of builds) await enqueue(command)
    await enqueue(gone)
    await heard.until(() => ends(heard).length === 3)
    const failures = heard.all.filter(([name]) => name === 'onError').map(([, payload]) => payload)
    expect(failures).toEqual([
      { command: builds[0]!.command, body: makeError(errors.missing, null) },
      { command: builds[1]!.command, body: makeError(errors.ambiguous, null) },
      {
        command: gone,
        body: makeError(errors.unreadable, { message: expect.stringContaining('ENOENT') as string }),
      },
    ])
  })

  test.each(['--force', ''])(
    'the address "%s" is rejected, since a tool would take it for an option or the default devkit',
    async (address_) => {
      const sent = enqueue(platform.command(address_, folder))
      await expect(sent).rejects.toThrow('Invalid argument')
    },
  )
})

const RUNNING = 'onInstallingCommandChanged'
const makeError = (sign: string, data: unknown) => ({ kind: 'error', load: { sign, data } })

const isProgress = ([, payload]: HeardMessage): boolean =>
  (payload as { body?: { type?: string } } | null)?.body?.type === 'install-progress'
const withoutProgress = (all: readonly HeardMessage[]) => all.filter((told) => !isProgress(told))
const readProgress = (all: readonly HeardMessage[]) =>
  all.filter(isProgress).map(([, payload]) => (payload as { body: InstallProgress }).body.progress)
