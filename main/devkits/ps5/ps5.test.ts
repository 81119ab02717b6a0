import { existsSync } from 'node:fs'
import { mkdir, mkdtemp, readFile, rm, writeFile } from 'node:fs/promises'
import { tmpdir } from 'node:os'
import path from 'node:path'

import { afterEach, beforeEach, expect, test, vi } from 'vitest'

import { left, right } from '../../../shared/core/result.ts'
import { channels as noticeChannels } from '../../../shared/devkits/notices/channels.ts'
import { channels } from '../../../shared/devkits/ps5/channels.ts'
import type { PS5InstallerDevice } from '../../../shared/devkits/ps5/deploys.ts'
import { makeWorld } from '../../../studio/world/make-world.ts'
import { manualClock } from '../../../test/clock.ts'
import { startTestHub } from '../../../test/harness/hub.ts'
import type { TestHub } from '../../../test/harness/hub.ts'
import { openDesk } from '../../../test/tools/devkits/desk.ts'
import type { Desk } from '../../../test/tools/devkits/desk.ts'
import type { SamplePlayStation } from '../../../test/tools/playstation/console.ts'
import { placeProsperoSDK } from '../../../test/tools/playstation/place-playstation-sdk.ts'
import { hearAll } from '../testing/hear-all.ts'
import { startMembers } from '../testing/members.ts'
import type { HeardMessage } from '../testing/hear-all.ts'

const { sdk, application, connection, deploys, installer, launcher, power, target } = channels
const [LEFT, RIGHT, WINDOW, BOOTH] = ['192.0.2.40', '192.0.2.41', '192.0.2.42', '192.0.2.45'] as const

let folder: string
let hub: TestHub
let desk: Desk<SamplePlayStation>
beforeEach(async () => {
  for (const method of ['error', 'log'] as const) vi.spyOn(console, method).mockImplementation(() => {})
  folder = await mkdtemp(path.join(tmpdir(), 'ps5-'))
  await placeProsperoSDK({ sdkDir: folder, home: folder })
  desk = await openDesk(folder)
  hub = await startTestHub({ env: { SCE_ROOT_DIR: folder } })
})
afterEach(async () => {
  vi.restoreAllMocks()
  await hub.stop()
  await rm(folder, { recursive: true, force: true, maxRetries: 5 })
})

test('devkits are found, added, connected and switched off', async () => {
  const { ask } = hub.page
  const list = async () => {
    const answer = await ask(target.list, null)
    return answer?._tag === 'Right' ? answer.right : []
  }
  expect(await list()).toMatchObject([
    { hostName: LEFT, default: true, devkitName: 'Test room, left', availability: 'AVAILABILITY_INUSE' },
    { hostName: RIGHT, currentOwner: 'mina@PAINTING-2' },
    { hostName: WINDOW, currentOwner: "''", displayPowerState: 'DISPLAY_POWER_STATE_OFF' },
  ])
  expect(await ask(target.find, null)).toEqual(right([LEFT, RIGHT, WINDOW, BOOTH]))
  expect(await ask(target.add, [BOOTH])).toEqual(right(null))
  const refused = { exitCode: 1, stdout: '', stderr: expect.stringContaining('10.0.0.9') as string }
  expect(await ask(target.add, ['10.0.0.9'])).toEqual(
    left({ kind: 'error', load: { sign: 'ProsperoCtrlTargetAddUnknownError', data: refused } }),
  )
  expect(await ask(target.setDefault, BOOTH)).toEqual(right(null))
  expect(await ask(target.info, BOOTH)).toMatchObject(right([{ default: true, sdkVersion: '10.00.00.40' }]))

  // The exit code of this command means nothing.
  expect(await ask(connection.connect, { hostName: RIGHT, force: false })).toEqual(right(null))
  expect((await list())[1]).toMatchObject({ currentOwner: 'mina@PAINTING-2' })
  await ask(connection.connect, { hostName: RIGHT, force: true })
  expect((await list())[1]!.currentOwner).toBe((await list())[0]!.currentOwner)
  expect(await ask(power.off, { target: RIGHT })).toEqual(right(null))
  expect((await list())[1]).toMatchObject({ displayPowerState: 'DISPLAY_POWER_STATE_OFF' })
  expect(await ask(application.kill, { application: 'PPSA1', target: RIGHT })).toEqual(right(null))
  await expect(ask(target.add, ['/force'])).rejects.toThrow('Invalid argument')
})

test('commands for one devkit never reach another', async () => {
  const { ask } = hub.page
  const where = { target: RIGHT }
  await ask(application.list, where)
  await ask(application.kill, { application: 'PPSA1', ...where })
  await ask(channels.package.list, where)
  await ask(power.on, where)
  await ask(power.off, where)
  await ask(target.info, RIGHT)
  await ask(target.disconnect, RIGHT)
  await ask(target.delete, RIGHT)
  const on = `/target:${RIGHT}`
  expect(await desk.runs()).toEqual(
    [
      [on, 'application', 'list'],
      [on, 'application', 'kill', 'PPSA1'],
      [on, 'package', 'list'],
      [on, 'power', 'on'],
      [on, 'power', 'off'],
      ['target', 'info', on],
      ['target', 'disconnect', on],
      ['target', 'delete', on],
    ].map((words) => ['ctrl', ...words]),
  )
})

/** Makes a build folder with one package. */
async function makeBuild(name: string): Promise<string> {
  const appDirectory = path.join(folder, name)
  await mkdir(appDirectory)
  await writeFile(path.join(appDirectory, 'Comet.pkg'), 'a game')
  return appDirectory
}

test.each([
  ['off', WINDOW, 'powered off'],
  ['held by another host', RIGHT, 'in use by mina@PAINTING-2'],
])('a devkit that is %s accepts no build, and the log says why', async (_, hostName, reason) => {
  const errors = hub.page.hear(installer.onError)
  const command = { hostName, appDirectory: await makeBuild('build'), additionalData: { gameName: 'Comet' } }
  await hub.page.ask(installer.enqueue, command)
  const { body } = await errors.until()
  expect(body.load.data).toEqual({ code: 1, prosperoLog: expect.stringContaining(reason) as string })
})

test.each([
  ['the reader of a package', 'pub-cmd', installer.enqueue],
  ['the removal before an install', 'package uninstall', installer.enqueue],
  ['a launched game', 'run', launcher.launch],
])('a quitting hub ends %s', async (_, command, request) => {
  const pidFile = path.join(folder, 'pid')
  await desk.order({ command, pidFile, end: 'hangs' })
  const appDirectory = await makeBuild('build')
  void hub.page.ask(request, { hostName: LEFT, appDirectory, additionalData: { gameName: 'Comet' } })
  await expect.poll(() => existsSync(pidFile)).toBe(true)
  await hub.restart()
  const pid = Number(await readFile(pidFile, 'utf8'))
  expect(() => process.kill(pid, 0)).toThrow('ESRCH')
})

test('a build is installed even if the removal of the old one hangs', async () => {
  await hub.stop()
  const clock = manualClock()
  hub = await startTestHub({ clock, env: { SCE_ROOT_DIR: folder } })
  const pidFile = path.join(folder, 'pid')
  await desk.order({ command: 'package uninstall', pidFile, end: 'waits' })
  const messages = hub.page.hear(installer.onMessage)
  const appDirectory = await makeBuild('build')
  await hub.page.ask(installer.enqueue, {
    hostName: LEFT,
    appDirectory,
    additionalData: { gameName: 'Comet' },
  })
  await expect.poll(() => existsSync(pidFile)).toBe(true)
  await clock.advance(10 * 60_000)
  await messages.until(({ body }) => body.type === 'install-success')
})

const nightly = makeWorld().game('Comet').channel('Nightly')
const [channel, track] = [nightly.row, { ...nightly.track('PS5').row, id: 'track' }]

interface DeployOptions {
  deviceGroup?: { id: string; name: string }
  trackId?: string
}

/** Makes a build, and adds the entry with which the page follows its deploy. */
async function makeDeploy(hostName: string, { deviceGroup, trackId = 'track' }: DeployOptions = {}) {
  const appDirectory = await makeBuild(`build of ${trackId} for ${hostName}`)
  const additionalData = { gameName: 'Comet', trackId, deviceId: `device ${hostName}` }
  const command = { hostName, appDirectory, additionalData, ...(deviceGroup && { deviceGroup }) }
  const names = { deviceName: hostName, buildName: '0.9.3', versionName: '0.9' }
  const device: PS5InstallerDevice = { ...command, ...names, track, channel, deployStatus: 'enqueue' }
  await hub.page.ask(deploys.ps5InstallerAddDevice, device)
  return { command, device }
}

/** Records everything that a page learns about installs, deploys and notices. */
const listen = () =>
  hearAll(hub, {
    ...installer,
    onDeployAdd: deploys.onAdd,
    onDeploy: deploys.onUpdate,
    onNotice: noticeChannels.onAdd,
  })
const isEnd = ([name, payload]: HeardMessage) => name === 'onInstallingCommandChanged' && payload === null

test('a deploy to one devkit creates a notice', async () => {
  const { command, device } = await makeDeploy(LEFT)
  const heard = listen()
  await hub.page.ask(installer.enqueue, command)
  await heard.until(isEnd)
  const done = { ...device, deployStatus: 'success' }
  const isProgress = ([, payload]: HeardMessage) => JSON.stringify(payload).includes('install-progress')
  expect(heard.all.filter((told) => !isProgress(told))).toEqual([
    ['onInstallingCommandChanged', command],
    ['onDeploy', { ...device, deployStatus: 'in_progress' }],
    ['onEnqueue', command],
    ['onMessage', { command, body: { type: 'install-success' } }],
    ['onDeploy', done],
    [
      'onNotice',
      {
        id: expect.any(String) as string,
        timestamp: expect.any(Number) as number,
        isRead: false,
        type: 'deployment_completed',
        trackId: 'track',
        payload: [done],
        devkitDevice: { type: 'device', id: `device ${LEFT}` },
      },
    ],
    ['onInstallingCommandChanged', null],
  ])
})

test('a group gets its notice after its last devkit', async () => {
  const deviceGroup = { id: 'group', name: 'Test room' }
  const [first, second] = [await makeDeploy(LEFT, { deviceGroup }), await makeDeploy(RIGHT, { deviceGroup })]
  const { appDirectory } = (await makeDeploy(WINDOW, { deviceGroup })).command
  const skip = { hostName: WINDOW, appDirectory, status: 'skipped' } as const
  await hub.page.ask(deploys.ps5InstallerUpdateDeviceStatus, skip)
  await desk.unplug(RIGHT)
  const notices = hub.page.hear(noticeChannels.onAdd)
  for (const { command } of [first, second]) await hub.page.ask(installer.enqueue, command)
  const { payload, devkitDevice } = await notices.until()
  expect(payload.map(({ hostName, deployStatus }) => [hostName, deployStatus])).toEqual([
    [LEFT, 'success'],
    [RIGHT, 'failed'],
    [WINDOW, 'skipped'],
  ])
  expect(devkitDevice).toEqual({ type: 'group', id: 'group' })
  await expect.poll(() => hub.page.ask(installer.getReadonlyQueue, null)).toEqual([])
  expect(notices.all).toHaveLength(1)
})

test('a notice covers only its own track, even if the devkit also got other builds', async () => {
  await makeDeploy(LEFT)
  const { command } = await makeDeploy(LEFT, { trackId: 'other' })
  const notices = hub.page.hear(noticeChannels.onAdd)
  await hub.page.ask(installer.enqueue, command)
  const { trackId, payload } = await notices.until()
  expect([trackId, ...payload.map(({ additionalData }) => additionalData.trackId)]).toEqual([
    'other',
    'other',
  ])
})

test('another member does not see the deploys of the previous one', async () => {
  const signIn = await startMembers(hub)
  await signIn('Ada Brandt')
  await makeDeploy(LEFT)
  await signIn('Bob Castell')
  expect(await hub.page.ask(deploys.ps5InstallerDeviceList, null)).toEqual([])
})

test('a deploy that the member has cancelled keeps that status', async () => {
  const { ask } = hub.page
  const { command, device } = await makeDeploy(LEFT)
  const until = path.join(folder, 'gate')
  const pidFile = path.join(folder, 'pid')
  await desk.order({ command: 'package install', afterFiles: 3, pidFile, until })
  const heard = listen()
  await ask(installer.enqueue, command)
  await heard.until(([, payload]) => JSON.stringify(payload).includes('"progress":2'))
  await ask(deploys.ps5InstallerUpdateDeviceStatus, {
    hostName: LEFT,
    appDirectory: command.appDirectory,
    status: 'cancelled',
  })
  expect(await ask(target.disconnect, LEFT)).toEqual(right(null))
  await writeFile(until, '')
  await heard.until(isEnd)
  const [error, update, notice] = heard.all.slice(-4)
  const data = { code: 1, prosperoLog: expect.stringContaining('lost') as string }
  expect(error).toMatchObject(['onError', { body: { load: { sign: 'PS5InstallUnknownError', data } } }])
  const cancelled = { ...device, deployStatus: 'cancelled' }
  expect(update).toEqual(['onDeploy', cancelled])
  expect(notice).toMatchObject(['onNotice', { payload: [cancelled] }])
})

test('a page can change the list of deploys', async () => {
  const { ask } = hub.page
  const heard = listen()
  const { device } = await makeDeploy(LEFT)
  const other = await makeDeploy(RIGHT)
  const renamed = { ...device, buildName: '0.9.4' }
  await ask(deploys.ps5InstallerAddDevice, renamed)
  await ask(deploys.ps5InstallerUpdateDevice, { ...device, hostName: WINDOW })
  expect(await ask(deploys.ps5InstallerDeviceList, null)).toEqual([renamed, other.device])
  await ask(deploys.ps5InstallerRemoveDevice, 'track')
  expect(await ask(deploys.ps5InstallerDeviceList, null)).toEqual([])
  expect(heard.all).toEqual([
    ['onDeployAdd', device],
    ['onDeployAdd', other.device],
    ['onDeploy', renamed],
  ])
})

test('without the tools every request returns null', async () => {
  await hub.restart({ env: {} })
  const { ask } = hub.page
  expect(await ask(sdk.checkProspero, null)).toEqual(left(null))
  expect(await ask(target.list, null)).toBeNull()
  expect(await ask(deploys.ps5InstallerDeviceList, null)).toBeNull()
  expect(await ask(installer.getReadonlyQueue, null)).toBeNull()
})
