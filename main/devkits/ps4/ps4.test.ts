import { mkdtemp, rm, writeFile } from 'node:fs/promises'
import { tmpdir } from 'node:os'
import path from 'node:path'

import { afterEach, beforeEach, expect, test, vi } from 'vitest'

import { systemClock } from '../../../shared/core/clock.ts'
import { left, right } from '../../../shared/core/result.ts'
import type { InstallationAutomation } from '../../../shared/devkits/installer.ts'
import { channels } from '../../../shared/devkits/ps4/channels.ts'
import { PS4DeviceHelper } from '../../../shared/devkits/ps4/records.ts'
import { startTestHub } from '../../../test/harness/hub.ts'
import type { TestHub } from '../../../test/harness/hub.ts'
import { openDesk } from '../../../test/tools/devkits/desk.ts'
import type { Desk } from '../../../test/tools/devkits/desk.ts'
import { runningGame } from '../../../test/tools/playstation/console.ts'
import type { SamplePlayStation } from '../../../test/tools/playstation/console.ts'
import { placeOrbisSDK, SAMPLE_PS4_DEVKITS } from '../../../test/tools/playstation/place-playstation-sdk.ts'
import { startMembers } from '../testing/members.ts'

const { sdk, orbisCtrl, orbisPubCmd, installer, launcher } = channels
const [OLD, TAKEN, SPARE] = ['192.0.2.47', '192.0.2.71', '192.0.2.72'] as const
const tool = (name: string) => `Orbis/Tools/Target Manager Server/bin/orbis-${name}.exe`

let folder: string
let hub: TestHub
let desk: Desk<SamplePlayStation>
beforeEach(async () => {
  for (const method of ['error', 'log'] as const) vi.spyOn(console, method).mockImplementation(() => {})
  folder = await mkdtemp(path.join(tmpdir(), 'ps4-'))
  await placeOrbisSDK({ sdkDir: folder, home: folder })
  desk = await openDesk(folder)
  hub = await startTestHub({ env: { SCE_ROOT_DIR: folder } })
})
afterEach(async () => {
  vi.restoreAllMocks()
  await hub.stop()
  await rm(folder, { recursive: true, force: true, maxRetries: 5 })
})

test('devkits are listed, added, made the default and taken over', async () => {
  const { ask } = hub.page
  const list = async () => {
    const answer = await ask(orbisCtrl.list, null)
    return answer?._tag === 'Right' ? answer.right : []
  }
  const infoOf = async (host: string) => {
    const answer = await ask(orbisCtrl.info, null)
    return answer?._tag === 'Right' ? answer.right.find((device) => device.host === host)! : null
  }
  expect(await list()).toEqual([
    {
      default: true,
      host: OLD,
      name: 'Second floor, old one',
      macAddress: '00-D9-D1-3A-07-41',
      powerStatus: 'POWER_STATUS_ON',
      connectionInfo: expect.stringContaining('@') as string,
    },
    expect.objectContaining({ default: false, host: TAKEN, name: null, connectionInfo: 'mina@PAINTING-2' }),
  ])

  expect(await ask(orbisCtrl.add, [SPARE])).toEqual(right(null))
  expect(await ask(orbisCtrl.setDefault, SPARE)).toEqual(right(null))
  expect(await list()).toMatchObject([{ default: false }, {}, { default: true, host: SPARE }])
  expect(await ask(orbisCtrl.on, SPARE)).toMatchObject(right({ exitCode: 0 }))
  expect(await ask(orbisCtrl.delete, [SPARE])).toEqual(right(null))
  expect(await list()).toHaveLength(2)

  expect(await ask(orbisCtrl.connect, TAKEN)).toEqual(
    left({ exitCode: 2, stdout: '', stderr: expect.stringContaining('mina@PAINTING-2') as string }),
  )
  await ask(orbisCtrl.forceDisconnect, TAKEN)
  await ask(orbisCtrl.connect, TAKEN)
  const device = (await infoOf(TAKEN))!
  const usernameAndUserDomain = (await infoOf(OLD))!.connectionInfo!
  expect(PS4DeviceHelper.isConnectedByUser({ device, usernameAndUserDomain })).toBe(true)
  await expect(ask(orbisCtrl.add, ['/all'])).rejects.toThrow('Invalid argument')
})

const makeCommand = (automationOption?: InstallationAutomation) => ({
  hostName: OLD,
  appDirectory: folder,
  additionalData: { gameName: 'Comet' },
  ...(automationOption && { automationOption }),
})

test('an install removes the game from the devkit first, and launches it at the end', async () => {
  const { ask, hear } = hub.page
  const file = path.join(folder, 'Comet.pkg')
  await writeFile(file, 'a game')
  const image = await ask(orbisPubCmd.imageInfo, file)
  if (image?._tag !== 'Right') throw new Error('The package has no image')
  const { titleId } = image.right
  const heard = hear(installer.onMessage)
  const statuses = hear(launcher.onStatusChanged)
  await ask(installer.enqueue, makeCommand({ withLaunch: true, launchArgument: '-map harbor' }))
  await heard.until()
  await expect.poll(async () => runningGame((await desk.devkits())[0]!)).not.toBeNull()
  // The package is read only once, and a failed removal (of a game that is not installed) is ignored.
  expect(await desk.runs()).toEqual([
    ['pub-cmd', 'img_info', file],
    ['ctrl', 'pkg-uninstall', titleId, OLD],
    ['ctrl', 'pkg-install', file, OLD],
    ['run', `/t:${OLD}`, '/app', titleId, '-map', 'harbor'],
  ])
  expect(await ask(orbisCtrl.pkgList, { target: OLD })).toEqual(right([image.right]))
  expect((await desk.runs()).at(-1)).toEqual(['ctrl', 'pkg-list', OLD])
  const running = await ask(orbisCtrl.getAppList, null)
  expect(running).toMatchObject(right([{ titleId, name: 'Comet', state: 'APP_STATE_RUNNING' }]))
  expect(await ask(launcher.getStatus, null)).toBeNull()

  const [game] = running?._tag === 'Right' ? running.right : []
  expect(await ask(orbisCtrl.pkill, game!.PID)).toEqual(right(null))
  const gone = { kind: 'error', load: { sign: 'OrbisCtrlPkillUnknownError', data: null } }
  expect(await ask(orbisCtrl.pkill, game!.PID)).toEqual(left(gone))
  expect(statuses.all).toEqual([])
})

test('a game that should not be launched is only installed', async () => {
  const { ask, hear } = hub.page
  await writeFile(path.join(folder, 'Comet.pkg'), 'a game')
  for (const option of [{ withLaunch: false }, { withLaunch: true, launchArgument: '-map' }] as const) {
    const running = hear(installer.onInstallingCommandChanged)
    await ask(installer.enqueue, makeCommand(option))
    await running.until((command) => command === null)
  }
  const launches = async () => (await desk.runs()).filter(([tool_]) => tool_ === 'run')
  await expect.poll(launches).toEqual([expect.arrayContaining(['-map'])])
})

test('a game is launched after its install even if another one still runs on another devkit', async () => {
  await writeFile(path.join(folder, 'Comet.pkg'), 'a game')
  await desk.plug({ ...SAMPLE_PS4_DEVKITS[0]!, address: SPARE })
  for (const hostName of [OLD, SPARE])
    await hub.page.ask(installer.enqueue, { ...makeCommand({ withLaunch: true }), hostName })
  const findRunning = async () => (await desk.devkits()).filter(runningGame).map(({ address }) => address)
  await expect.poll(findRunning).toEqual([OLD, SPARE])
})

test('pages learn that a game was not launched after its install, since another one still runs there', async () => {
  await writeFile(path.join(folder, 'Comet.pkg'), 'a game')
  const exits = hub.page.hear(launcher.onExit)
  const command = makeCommand({ withLaunch: true })
  await hub.page.ask(installer.enqueue, command)
  await expect.poll(async () => runningGame((await desk.devkits())[0]!)).not.toBeNull()
  await hub.page.ask(installer.enqueue, command)
  expect(await exits.until()).toMatchObject({
    command: makeCommand(),
    message: { load: { sign: 'PS4LaunchTargetInUse' } },
  })
})

test.each([
  ['that of an earlier automatic deploy', installer.enqueue],
  ['the one that the member has left running', launcher.launch],
])('an automatic deploy takes the devkit, and its game replaces %s', async (_, start) => {
  const { ask, hear } = hub.page
  await writeFile(path.join(folder, 'Comet.pkg'), 'a game')
  const installing = hear(installer.onInstallingCommandChanged)
  const deploy = (launchArgument: string) => ({
    ...makeCommand({ withLaunch: true, launchArgument }),
    additionalData: { gameName: 'Comet', trackId: 'nightly' },
  })
  await ask(installer.enqueue, makeCommand())
  await installing.until((command) => command === null)
  const findRunning = async () => runningGame((await desk.devkits())[0]!)?.pid
  void ask(start, deploy('-old'))
  await expect.poll(findRunning).toBeDefined()
  const before = await findRunning()

  await ask(installer.enqueue, deploy('-new'))
  await expect.poll(async () => ![undefined, before].includes(await findRunning())).toBe(true)
  expect((await desk.runs()).slice(-4)).toEqual([
    ['ctrl', 'pkg-install', expect.any(String), OLD],
    ['ctrl', 'force-disconnect', OLD],
    ['ctrl', 'connect', OLD],
    ['run', `/t:${OLD}`, '/app', expect.any(String), '-new'],
  ])
})

test('the list of devkits leaves out the heading', async () => {
  const describe = (host: string) =>
    [
      `- HostName: ${host}`,
      '  Default: TRUE',
      '  Name: <unknown>',
      '  MacAddress: 00-D9-D1',
      '  PowerStatus: POWER_STATUS_ON',
      '  ConnectionInfo: <unknown>',
      '  ConnectionState: CONNECTION_AVAILABLE',
      '  SdkVersion: 9.5',
    ].join('\r\n')
  const print = [TAKEN, SPARE].map(describe).join('\r\n\r\n')
  await desk.order({ command: 'info', print, end: 0 })
  const answer = await hub.page.ask(orbisCtrl.info, null)
  expect(answer).toEqual(right([expect.objectContaining({ host: SPARE, default: true, name: null })]))
})

test('a page can launch an installed game, and learns how it ends', async () => {
  // The hub hears only the first seconds of a game, and a busy machine may need longer for them.
  await hub.restart({ clock: { ...systemClock, now: () => 0 } })
  const { ask, hear } = hub.page
  await writeFile(path.join(folder, 'Comet.pkg'), 'a game')
  const statuses = hear(launcher.onStatusChanged)
  const exits = hear(launcher.onExit)
  expect(await ask(launcher.launch, makeCommand())).toBeNull()
  const { command, message, stdout } = await exits.until()
  expect(command).toMatchObject({ ...makeCommand(), titleId: expect.stringContaining('CUSA') as string })
  expect(message.load).toEqual({ sign: 'PS4LaunchLoadFailed', data: null })
  expect(stdout).toContain('is not installed')
  expect(statuses.all).toEqual([makeCommand(), null])
})

test("another member does not learn how a previous member's game has ended", async () => {
  const { ask, hear } = hub.page
  await writeFile(path.join(folder, 'Comet.pkg'), 'a game')
  const signIn = await startMembers(hub)
  await signIn('Ada Brandt')
  const until = path.join(folder, 'gate')
  await desk.order({ command: 'run', until, end: 241 })
  const statuses = hear(launcher.onStatusChanged)
  const launching = ask(launcher.launch, makeCommand())
  await statuses.until()
  await signIn('Bob Castell')
  const exits = hear(launcher.onExit)
  await writeFile(until, '')
  await launching
  expect(exits.all).toEqual([])
  await ask(launcher.launch, makeCommand())
  expect(exits.all).toHaveLength(1)
})

const anyNumber = expect.any(Number) as number
const notStarted = { message: expect.stringContaining('could not be started') as string, errno: anyNumber }

test.each([
  ['a game', [notStarted]],
  ['', [notStarted, { code: anyNumber }]],
])('pages learn why a tool did not start, for a package with the content "%s"', async (content, data) => {
  const { ask, hear } = hub.page
  await writeFile(path.join(folder, 'Comet.pkg'), content)
  await rm(path.join(folder, tool('ctrl')))
  await writeFile(path.join(folder, tool('ctrl')), 'no program')
  const running = hear(installer.onInstallingCommandChanged)
  const errors = hear(installer.onError)
  await ask(installer.enqueue, makeCommand())
  await running.until((command) => command === null)
  expect(errors.all.map(({ body }) => body.load)).toEqual(
    data.map((each) => ({ sign: 'PS4InstallUnknownError', data: each })),
  )
})

test('if a tool is missing, the hub only finds packages', async () => {
  const { ask } = hub.page
  await writeFile(path.join(folder, 'Comet.pkg'), '')
  await rm(path.join(folder, tool('run')))
  expect(await ask(sdk.checkOrbis, null)).toEqual(right(folder))
  await hub.restart()
  const found = { orbisSDK: true, orbisCtrl: true, orbisRun: false, orbisPub: true }
  expect(await hub.page.ask(sdk.checkOrbis, null)).toEqual(left(found))

  await hub.restart({ env: {} })
  const { ask: askAgain } = hub.page
  expect(await askAgain(sdk.checkOrbis, null)).toEqual(left(null))
  expect(await askAgain(orbisCtrl.list, null)).toBeNull()
  expect(await askAgain(installer.enqueue, makeCommand())).toBeNull()
  expect(await askAgain(installer.getReadonlyQueue, null)).toBeNull()
  expect(await askAgain(launcher.launch, makeCommand())).toBeNull()
  expect(await askAgain(sdk.findPkgFilePathsinAppDir, folder)).toEqual(right(path.join(folder, 'Comet.pkg')))
})
