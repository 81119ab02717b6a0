/** What pages learn about Xbox devkits, with a fake of the vendor's tools. */
import { existsSync } from 'node:fs'
import { mkdir, mkdtemp, readdir, readFile, rm, writeFile } from 'node:fs/promises'
import { tmpdir } from 'node:os'
import path from 'node:path'

import { afterEach, beforeEach, describe, expect, test, vi } from 'vitest'

import { left, right } from '../../../shared/core/result.ts'
import { channels } from '../../../shared/devkits/xbox/channels.ts'
import type { XboxInstallCommand } from '../../../shared/devkits/xbox/records.ts'
import { appxManifest } from '../../../studio/sample/package-files.ts'
import { hurriedClock } from '../../../test/clock.ts'
import { startTestHub } from '../../../test/harness/hub.ts'
import type { TestHub } from '../../../test/harness/hub.ts'
import type { Heard } from '../../../test/harness/page-client.ts'
import { openDesk } from '../../../test/tools/devkits/desk.ts'
import type { Desk } from '../../../test/tools/devkits/desk.ts'
import type { ToolOrder } from '../../../test/tools/orders.ts'
import type { SampleXbox } from '../../../test/tools/xbox/game-dk.ts'
import { placeGameDK, SAMPLE_XBOXES } from '../../../test/tools/xbox/place-game-dk.ts'
import { hearAll } from '../testing/hear-all.ts'
import type { HeardMessage } from '../testing/hear-all.ts'
import { startMembers } from '../testing/members.ts'

const { gameDK, xbApp, xbConnect, xbDiagInfo, xboxInstaller, xboxManager } = channels
const series = SAMPLE_XBOXES[0]!
const deviceAddress = series.address

let folder: string
let hub: TestHub
let desk: Desk<SampleXbox>
beforeEach(async () => {
  // The hub prints every failed install.
  vi.spyOn(console, 'error').mockImplementation(() => {})
  folder = await mkdtemp(path.join(tmpdir(), 'xbox-'))
  await placeGameDK(path.join(folder, 'gdk'))
  desk = await openDesk(path.join(folder, 'gdk'))
  hub = await startTestHub({ clock: hurriedClock(20), env: { GameDK: path.join(folder, 'gdk') } })
})
afterEach(async () => {
  vi.restoreAllMocks()
  await hub.stop()
  await rm(folder, { recursive: true, force: true, maxRetries: 5 })
})

const makeError = (sign: string, data: unknown = null) => ({ kind: 'error', load: { sign, data } })

async function makeBuild(
  name: string,
  version: string,
  files = [`${name}.xvc`],
): Promise<XboxInstallCommand> {
  const appDirectory = path.join(folder, `${name} ${version}`)
  await mkdir(appDirectory)
  await writeFile(path.join(appDirectory, 'appxmanifest.xml'), appxManifest(name, version))
  for (const file of files) await writeFile(path.join(appDirectory, file), '')
  return { appDirectory, deviceAddress, versionLower: false, packageFullName: '', launchArgument: '-fps' }
}

test('the hub finds devkits, connects to them and lists their apps', async () => {
  const { page } = hub
  const connection = {
    host: 'SERIES-QA@10.20.0.51',
    system: 'SERIES-QA@10.20.0.51',
    title: 'SERIES-QA@10.20.0.151',
  }
  const diagInfo = {
    osVersion: '10.0.26100.4061',
    friendlyRecoveryEdition: 'June 2026',
    consoleType: 'ScarlettDevkit',
  }
  const packageFullName = 'Harbor_2.4.0.0_x64__8wekyb3d8bbwe'
  const app = { packageFullName, packageFamilyName: 'Harbor_8wekyb3d8bbwe', applicationId: 'Game' }
  expect(
    await Promise.all([
      page.ask(gameDK.checkGameDK, null),
      page.ask(xbConnect.getCurrentDefault, null),
      page.ask(xbConnect.connectDefault, null),
      page.ask(xbConnect.query, { address: deviceAddress }),
      page.ask(xbDiagInfo.index, { deviceAddress }),
      page.ask(xbApp.list, { deviceAddress }),
    ]),
  ).toEqual([
    path.join(folder, 'gdk'),
    ...[deviceAddress, connection, connection, diagInfo, [app]].map((answer) => right(answer)),
  ])

  const { appDirectory } = await makeBuild('Harbor', '2.0.0.0')
  const query = { deviceAddress, appDirectory, appsList: [app] }
  const state = { versionLower: true, packageFullName }
  expect(await page.ask(xbApp.query, query)).toEqual(right({ ...state, running: true }))
  expect(await page.ask(xbApp.terminate, { deviceAddress, packageFullName })).toEqual(
    right({ t: 'terminate-success' }),
  )
  expect(await page.ask(xbApp.query, query)).toEqual(right({ ...state, running: false }))
})

test('the default devkit can be changed, and may be unreachable', async () => {
  const { page } = hub
  const { address } = SAMPLE_XBOXES[1]!
  await desk.order({ command: 'xbconnect', print: `Default console set to ${deviceAddress}.`, end: 0 })
  expect(await page.ask(xbConnect.setDefault, { address })).toEqual(right(false))
  expect(await page.ask(xbConnect.setDefault, { address })).toEqual(right(true))
  expect(await page.ask(xbConnect.getCurrentDefault, null)).toEqual(right(address))
  await desk.unplug(address)
  expect(
    await Promise.all([
      page.ask(xbConnect.getCurrentDefault, null),
      page.ask(xbConnect.connectDefault, null),
      page.ask(xbConnect.query, { address }),
      page.ask(xbConnect.setDefault, { address }),
    ]),
  ).toEqual([
    right(null),
    // An unreachable devkit is a failure for a query, but not for the default connection.
    right(makeError('XBConnectDefaultUnreachable')),
    left(makeError('XBConnectQueryUnreachable')),
    left(makeError('XBConnectSetDefaultUnknownError')),
  ])
})

test('without the tools only the list of devkits works', async () => {
  await rm(path.join(folder, 'gdk/bin/xbapp.exe'))
  await hub.restart()
  const { page } = hub
  expect(await page.ask(gameDK.checkGameDK, null)).toBeNull()
  expect(await page.ask(xbConnect.query, { address: deviceAddress })).toBeNull()
  await page.ask(xboxInstaller.enqueueInstallation, await makeBuild('Comet', '1.0.0.0'))
  expect(await page.ask(xboxInstaller.getReadonlyQueue, null)).toEqual([])
  expect(await page.ask(xboxInstaller.getStatus, null)).toBeNull()
  const device = makeDevice(deviceAddress)
  await page.ask(xboxManager.addDevice, device)
  // The change must be on disk before the answer, since the member may switch the machine off then.
  const file = path.join(hub.hub.userDataDir, 'app-storage/appdata/xboxsetting')
  expect(JSON.parse(await readFile(file, 'utf8'))).toEqual([device])
  expect(await page.ask(xboxManager.listDevices, null)).toEqual({ [deviceAddress]: device })
})

const makeDevice = (address: string) => ({ address, deviceName: 'By the door', consoleType: null })

describe('installs', () => {
  const RUNNING = 'installingCommandChanged'
  const enqueue = (command: XboxInstallCommand) => hub.page.ask(xboxInstaller.enqueueInstallation, command)
  const listen = () => hearAll(hub, xboxInstaller)
  /** The status is cleared last. */
  const hasEnded = ({ all }: Heard<HeardMessage>, times = 1) =>
    all.filter(([name, payload]) => name === 'status' && payload === null).length === times

  /** What is published while the fake tool runs. The game can start after half of the install. */
  function makeProgress(command: XboxInstallCommand, percentages: readonly number[]): HeardMessage[] {
    const { launchArgument: _, ...place } = command
    return percentages.flatMap((percent): HeardMessage[] => {
      const percentageLaunch = Math.min(100, percent * 2)
      const status = { t: 'install-percentage', percentageLaunch, percentagePackage: percent }
      return [
        ['status', { ...place, status }],
        ['message', { ...command, body: status }],
      ]
    })
  }
  const ALL = [0, 10, 20, 30, 40, 50, 60, 70, 80, 90, 100]
  const beginning = (command: XboxInstallCommand): HeardMessage[] => [
    [RUNNING, command],
    ['enqueuePub', command],
  ]
  const ending: HeardMessage[] = [
    [RUNNING, null],
    ['status', null],
  ]

  async function holdInstall(order: Partial<ToolOrder> = {}) {
    const pidFile = path.join(folder, 'pid')
    const until = path.join(folder, 'gate')
    await desk.order({ command: 'install', afterFiles: 3, pidFile, until, ...order })
    return {
      reached: () => expect.poll(() => existsSync(pidFile)).toBe(true),
      letGo: () => writeFile(until, ''),
    }
  }

  test('a build is installed on the devkit, even if the tool splits its lines', async () => {
    const command = await makeBuild('Comet', '1.0.0.0')
    await desk.order({ command: 'install', splits: true })
    const heard = listen()
    await enqueue(command)
    await heard.until(() => hasEnded(heard))
    const success: HeardMessage = ['message', { ...command, body: { t: 'streaming-success' } }]
    expect(heard.all).toEqual([
      ...beginning(command),
      ...makeProgress(command, ALL),
      success,
      success,
      ...ending,
    ])
    const apps = [series.apps![0], { name: 'Comet', version: '1.0.0.0' }]
    expect((await desk.devkits())[0]).toMatchObject({ apps })
    const logs = path.join(hub.hub.userDataDir, 'log')
    const log = (await readdir(logs)).find((name) => name.startsWith('xbox_deployment_'))!
    expect(log).toMatch(/_\.txt$/)
    expect(await readFile(path.join(logs, log), 'utf8')).toContain('Launch 20% Package 10%')
  })

  test('the tool never takes the name of a package for an option', async () => {
    const heard = listen()
    const builds = [
      await makeBuild('Plain', '1.0.0.0', ['Comet.xvc']),
      await makeBuild('Dashed', '1.0.0.0', ['-x.xvc']),
    ]
    for (const command of builds) await enqueue(command)
    await heard.until(() => hasEnded(heard, 2))
    const packages = (await desk.runs()).map((words) => words.at(-1))
    expect(packages).toEqual(['Comet.xvc', path.join(builds[1]!.appDirectory, '-x.xvc')])
  })

  test('a build replaces a newer one only if the page asks for that', async () => {
    const command = await makeBuild('Harbor', '2.0.0.0')
    const heard = listen()
    await enqueue(command)
    await heard.until(() => hasEnded(heard))
    expect(heard.all).toEqual([
      ...beginning(command),
      ['message', { ...command, body: { t: 'package-lower-version' } }],
      ...ending,
    ])
    const packageFullName = 'Harbor_2.4.0.0_x64__8wekyb3d8bbwe'
    await enqueue({ ...command, versionLower: true, packageFullName })
    await heard.until(() => hasEnded(heard, 2))
    expect((await desk.devkits())[0]).toMatchObject({ apps: [{ name: 'Harbor', version: '2.0.0.0' }] })
  })

  test('a thousand unknown lines of a tool are all logged, but only the first hundred are published', async () => {
    const command = await makeBuild('Comet', '1.0.0.0')
    const print = Array.from({ length: 1000 }, (_, at) => `strange ${at}\r\n`).join('')
    await desk.order({ command: 'install', print })
    const heard = listen()
    await enqueue(command)
    await heard.until(() => hasEnded(heard))
    expect(heard.all.filter(([name]) => name === 'error')).toHaveLength(100)
    expect(heard.all.at(-3)).toEqual(['message', { ...command, body: { t: 'streaming-success' } }])
    const logs = path.join(hub.hub.userDataDir, 'log')
    const log = (await readdir(logs)).find((name) => name.startsWith('xbox_deployment_'))!
    expect(await readFile(path.join(logs, log), 'utf8')).toContain('strange 999')
  })

  test('a failed removal does not prevent the install', async () => {
    const command = await makeBuild('Comet', '1.0.0.0')
    const heard = listen()
    await enqueue({ ...command, versionLower: true, packageFullName: 'Gone_2.0.0.0_x64' })
    await heard.until(() => hasEnded(heard))
    expect((await desk.runs()).map(([, , , verb]) => verb)).toEqual(['uninstall', 'install'])
    expect(heard.all.filter(([name]) => name === 'error')).toEqual([])
  })

  test('both a waiting and the running install can be cancelled, even if the tool hangs', async () => {
    const [first, second] = [await makeBuild('Comet', '1.0.0.0'), await makeBuild('Comet', '2.0.0.0')]
    const hold = await holdInstall({ end: 'hangs' })
    const heard = listen()
    await enqueue(first)
    await enqueue(second)
    await enqueue({ ...first, launchArgument: 'another one' })
    expect(await hub.page.ask(xboxInstaller.getReadonlyQueue, null)).toEqual([first, second])
    await hub.page.ask(xboxInstaller.cancelInstallation, second)
    await hold.reached()
    // The tool has already printed this, but the hub may not have read it yet.
    await vi.waitFor(async () =>
      expect(await hub.page.ask(xboxInstaller.getStatus, null)).toMatchObject({
        status: { percentagePackage: 30 },
      }),
    )
    await hold.letGo()
    await hub.page.ask(xboxInstaller.cancelInstallation, first)
    await heard.until(() => hasEnded(heard))
    const isProgress = ([name, payload]: HeardMessage) =>
      name === 'message' || (name === 'status' && payload !== null)
    expect(heard.all.filter((told) => !isProgress(told))).toEqual([
      ...beginning(first),
      ['enqueuePub', second],
      ['cancelPub', second],
      ['cancelPub', first],
      ...ending,
    ])
    expect(await hub.page.ask(xboxInstaller.getStatus, null)).toBeNull()
  })

  test('disconnecting a devkit fails its install, and the next one starts', async () => {
    const [first, second] = [await makeBuild('Comet', '1.0.0.0'), await makeBuild('Comet', '2.0.0.0')]
    const hold = await holdInstall()
    const heard = listen()
    await enqueue(first)
    await hold.reached()
    await desk.unplug(deviceAddress)
    await hold.letGo()
    await heard.until(() => hasEnded(heard))
    const failure = { ...first, body: { t: 'streaming-failed' } }
    expect(heard.all).toEqual([
      ...beginning(first),
      ...makeProgress(first, [0, 10, 20, 30]),
      ['error', failure],
      ['message', failure],
      ...ending,
    ])
    await desk.plug(series)
    await enqueue(second)
    await heard.until(() => hasEnded(heard, 2))
    const success: HeardMessage = ['message', { ...second, body: { t: 'streaming-success' } }]
    expect(heard.all.at(-3)).toEqual(success)
    // The next install does not repeat the outcome of the last one.
    await desk.order({ command: 'install', end: 1 })
    await enqueue(second)
    await heard.until(() => hasEnded(heard, 3))
    expect(heard.all.slice(-4)).toEqual([...beginning(second), ...ending])
  })

  test("another member's sign-in drops the waiting installs and hides the result of the running one", async () => {
    const signIn = await startMembers(hub)
    await signIn('Ada Brandt')
    const [first, second] = [await makeBuild('Comet', '1.0.0.0'), await makeBuild('Zephyr', '2.0.0.0')]
    const hold = await holdInstall()
    for (const command of [first, second]) await enqueue(command)
    await hold.reached()
    await signIn('Bob Castell')
    const heard = listen()
    await hold.letGo()
    await heard.until(() => hasEnded(heard, 2))
    expect(heard.all).toEqual([['status', null], ['cancelPub', first], ...ending])
    expect(await hub.page.ask(xboxInstaller.getReadonlyQueue, null)).toEqual([])
  })

  test('an install that cannot start reports why', async () => {
    const none = await makeBuild('None', '1.0.0.0', ['.xvc'])
    const two = await makeBuild('Two', '1.0.0.0', ['one.xvc', 'two.XVC'])
    const gone = { ...two, appDirectory: path.join(folder, 'gone') }
    const heard = listen()
    for (const command of [none, two, gone]) await enqueue(command)
    await heard.until(() => hasEnded(heard, 3))
    const noTool = await makeBuild('Comet', '1.0.0.0')
    await rm(path.join(folder, 'gdk/bin/xbapp.exe'))
    await enqueue(noTool)
    await heard.until(() => hasEnded(heard, 4))
    await enqueue({ ...noTool, versionLower: true })
    await heard.until(() => hasEnded(heard, 5))
    expect(heard.all.filter(([name]) => name === 'error').map(([, failure]) => failure)).toEqual([
      { ...none, body: makeError('XboxInstallRunnerXVCNotFoundError') },
      {
        ...two,
        body: makeError('XboxInstallRunnerXVCAmbiguous', expect.arrayContaining(['one.xvc', 'two.XVC'])),
      },
      {
        ...gone,
        body: makeError('XboxInstallUnknownError', { message: expect.stringContaining('ENOENT') as string }),
      },
      {
        ...noTool,
        body: makeError('XboxInstallUnknownError', {
          message: expect.stringContaining('ENOENT') as string,
          errno: expect.any(Number) as number,
        }),
      },
      { ...noTool, versionLower: true, body: makeError('XboxInstallUnknownError') },
    ])
  })

  test('removing a devkit from the list cancels its installs', async () => {
    const [first, second, third] = [
      await makeBuild('Comet', '1.0.0.0'),
      await makeBuild('Comet', '2.0.0.0'),
      await makeBuild('Comet', '3.0.0.0'),
    ]
    const other = { ...first, deviceAddress: SAMPLE_XBOXES[1]!.address }
    const device = makeDevice(deviceAddress)
    await hub.page.ask(xboxManager.addDevice, device)
    await hub.page.ask(xboxManager.updateXSXDefaultDevice, { address: deviceAddress })
    const hold = await holdInstall({ end: 'waits' })
    const heard = hearAll(hub, { ...xboxInstaller, ...xboxManager })
    for (const command of [first, second, other, third]) await enqueue(command)
    await hold.reached()
    await hold.letGo()
    await hub.page.ask(xboxManager.removeDeviceByAddress, { address: deviceAddress })
    await heard.until(() => hasEnded(heard, 2))
    const removal = heard.all.slice(heard.all.findIndex(([name]) => name === 'setDefaultXSX'))
    expect(removal.slice(0, 8)).toEqual([
      ['setDefaultXSX', null],
      ['cancelPub', second],
      ['cancelPub', third],
      ['cancelPub', first],
      ['remove', device],
      ...ending,
      [RUNNING, other],
    ])
  })
})
