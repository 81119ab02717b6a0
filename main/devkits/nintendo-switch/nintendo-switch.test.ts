import { mkdtemp, readdir, rm, writeFile } from 'node:fs/promises'
import { tmpdir } from 'node:os'
import path from 'node:path'

import { afterEach, beforeEach, expect, test, vi } from 'vitest'

import { left, right } from '../../../shared/core/result.ts'
import { nintendoSwitchChannel } from '../../../shared/devkits/nintendo-switch/channels.ts'
import { startTestHub } from '../../../test/harness/hub.ts'
import type { TestHub } from '../../../test/harness/hub.ts'
import { openDesk } from '../../../test/tools/devkits/desk.ts'
import type { Desk } from '../../../test/tools/devkits/desk.ts'
import type { SampleSwitchDevkit } from '../../../test/tools/nintendo-switch/control-target.ts'
import { placeNintendoSDK } from '../../../test/tools/nintendo-switch/place-control-target.ts'
import { readDevkits } from './devkit-table.ts'
import { readSwitchProgress } from './install-steps.ts'

const HEADING = '"Name","Hardware"'
const row = (...cells: string[]) => cells.map((cell) => `"${cell}"`).join(',')

test('the table of devkits is split at its quotes, and read by position', () => {
  const read = readDevkits(
    [
      HEADING,
      row('Kit, by the door', 'EDEV', 'Ethernet', 'X1', '10.0.0.5', 'CONNECTED'),
      row('', 'SDEV', 'USB', 'X2', '10.0.0.6', 'Disconnected', 'more'),
    ].join('\r\n'),
  )
  expect(read).toEqual(
    right([
      {
        name: 'Kit, by the door',
        hardware: 'EDEV',
        connection: 'Ethernet',
        serialNumber: 'X1',
        ipAddress: '10.0.0.5',
        status: 'CONNECTED',
        isConnected: true,
      },
      expect.objectContaining({ name: '', status: 'Disconnected', isConnected: false }),
    ]),
  )
  expect(readDevkits('\r\n')).toEqual(right([]))
  expect(readDevkits(HEADING)).toEqual(right([]))
  expect(readDevkits(`${HEADING}\n${row('Kit', 'EDEV')}`)).toEqual(
    left({ message: expect.stringContaining('"Kit","EDEV"') as string }),
  )
})

test.each([
  ['512 / 2048', 25],
  ['512 / 2048\r\n1024 / 2048\r\nalmost', 50],
  ['Installing', 0],
  ['some / 2048', 0],
  ['5 / 0', 0],
])('%j is read as a progress of %s', (piece, progress) => {
  expect(readSwitchProgress(piece)).toEqual({ type: 'install-progress', progress })
})

let folder: string
let hub: TestHub
let desk: Desk<SampleSwitchDevkit>
beforeEach(async () => {
  folder = await mkdtemp(path.join(tmpdir(), 'switch-'))
  await placeNintendoSDK(folder)
  desk = await openDesk(folder)
  hub = await startTestHub({ env: { NINTENDO_SDK_ROOT: folder } })
})
afterEach(async () => {
  await hub.stop()
  await rm(folder, { recursive: true })
})

const { common, installer } = nintendoSwitchChannel
const [LIGHTHOUSE, HARBOR, NEW] = ['10.20.0.31', '10.20.0.32', '10.20.0.35'] as const

test('devkits are found, registered, made the default and removed', async () => {
  const { ask } = hub.page
  const addresses = async () =>
    (await ask(common.getListDevkitTarget, null))?.map(({ ipAddress }) => ipAddress)
  expect(await addresses()).toEqual([LIGHTHOUSE, HARBOR])
  expect(await ask(common.discoverDevkitTarget, null)).toHaveLength(3)
  await expect.poll(addresses).toEqual([LIGHTHOUSE, HARBOR, NEW])

  expect(await ask(common.getDefaultDevkit, null)).toMatchObject({ ipAddress: LIGHTHOUSE, isConnected: true })
  await ask(common.setDefaultDevkit, NEW)
  expect(await ask(common.getDefaultDevkit, null)).toMatchObject({ ipAddress: NEW })
  expect(await ask(common.removeDevkit, NEW)).toBeNull()
  expect(await ask(common.getDefaultDevkit, null)).toBeNull()
  expect(await addresses()).toEqual([LIGHTHOUSE, HARBOR])
  expect(await ask(common.registerDevkit, NEW)).toBeNull()

  expect(await ask(common.getConnectionStatus, HARBOR)).toBe('ONLINE')
  expect(await ask(common.getConnectionStatus, NEW)).toBe('OFFLINE')
  expect(await ask(common.getFirmwareVersion, HARBOR)).toBe('17.5.3-1.0')
})

test("another member's devkit is taken only by force", async () => {
  const printed = vi.spyOn(console, 'error').mockImplementation(() => {})
  const { ask, hear } = hub.page
  const heard = hear(common.onError)
  const refused = ask(common.connectDevkit, { ipAddress: HARBOR, isForce: false })
  await expect(refused).rejects.toThrow(/^\[ERROR\] TargetIsConnectedByOtherException\r\n/)
  expect(heard.all).toHaveLength(1)
  const logs = await readdir(path.join(hub.hub.userDataDir, 'log'))
  expect(logs.filter((name) => /^NintendoSwitchLog_[\d_]+_\.txt$/.test(name))).toHaveLength(1)
  printed.mockRestore()

  await ask(common.connectDevkit, { ipAddress: HARBOR, isForce: true })
  const connect = ['connect', '-t', HARBOR, '--timeout', '5', '-v']
  expect(await desk.runs()).toEqual([connect, [...connect, '--force']])
  const devkits = await ask(common.getListDevkitTarget, null)
  expect(devkits![1]!.isConnected).toBe(true)
  await ask(common.disconnectDevkit, HARBOR)
  expect((await ask(common.getListDevkitTarget, null))![1]!.isConnected).toBe(false)
})

test('a listing that keeps failing is logged once, until it works or fails for another reason', async () => {
  const printed = vi.spyOn(console, 'error').mockImplementation(() => {})
  const list = () => hub.page.ask(common.getListDevkitTarget, null)
  const heard = hub.page.hear(common.onError)
  for (const printError of ['no bridge', 'no bridge', 'no rights', 'no rights']) {
    await desk.order({ command: 'list-target', printError, end: 1 })
    await expect(list()).rejects.toThrow(printError)
  }
  expect(await list()).toHaveLength(2)
  await desk.order({ command: 'list-target', printError: 'no rights', end: 1 })
  await expect(list()).rejects.toThrow('no rights')
  expect(heard.all).toHaveLength(5)
  const logs = await readdir(path.join(hub.hub.userDataDir, 'log'))
  expect(logs.filter((name) => name.startsWith('NintendoSwitchLog_'))).toHaveLength(3)
  printed.mockRestore()
})

test.each([
  [undefined, ''],
  ['-map "Old Harbor"', '-map "Old Harbor"'],
])('launch arguments %j are passed to the tool as a single argument', async (launchArgument, word) => {
  await writeFile(path.join(folder, 'game.nsp'), '')
  const heard = hub.page.hear(installer.onInstallingCommandChanged)
  const command = { ipAddress: NEW, appPath: folder, ...(launchArgument && { launchArgument }) }
  await hub.page.ask(installer.enqueue, command)
  await heard.until((running) => running === null)
  const file = path.join(folder, 'game.nsp')
  expect(await desk.runs()).toEqual([['install-application', '-t', NEW, file, word, '--', '--force']])
})

test('without the SDK every request returns null, and an install waits forever', async () => {
  await hub.restart({ env: {} })
  const { ask } = hub.page
  expect(await ask(common.getListDevkitTarget, null)).toBeNull()
  expect(await ask(common.connectDevkit, { ipAddress: NEW, isForce: false })).toBeNull()
  const command = { ipAddress: NEW, appPath: folder }
  await ask(installer.enqueue, command)
  expect(await ask(installer.getReadonlyQueue, null)).toEqual([command])
  expect(await ask(installer.getInstallingCommand, null)).toBeNull()
})
