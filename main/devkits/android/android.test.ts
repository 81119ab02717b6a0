import { existsSync } from 'node:fs'
import { mkdir, mkdtemp, readFile, rm, writeFile } from 'node:fs/promises'
import { tmpdir } from 'node:os'
import path from 'node:path'

import { afterEach, beforeEach, expect, test, vi } from 'vitest'

import { left, right } from '../../../shared/core/result.ts'
import { channels } from '../../../shared/devkits/android/channels.ts'
import { startTestHub } from '../../../test/harness/hub.ts'
import type { TestHub } from '../../../test/harness/hub.ts'
import { placeAndroidSDK } from '../../../test/tools/android/place-adb.ts'
import { giveOrder } from '../../../test/tools/orders.ts'
import { readDevices, readStorage } from './adb-output.ts'

const HEADING = 'List of devices attached'
const table = (...lines: string[]) => lines.join('\r\n')

test.each<[string, string, object[]]>([
  [
    'a device that is ready',
    table(HEADING, 'R58M   device product:beyond model:SM_G973F device:beyond1 transport_id:3', ''),
    [
      {
        serialNumber: 'R58M',
        status: 'device',
        product: 'beyond',
        model: 'SM_G973F',
        device: 'beyond1',
        transportId: '3',
      },
    ],
  ],
  [
    'a device that has not authorised this machine',
    table(HEADING, 'ZX1\tunauthorized transport_id:7'),
    [
      {
        serialNumber: 'ZX1',
        status: 'unauthorized',
        product: '',
        model: '',
        device: '',
        transportId: '7',
      },
    ],
  ],
  [
    'incomplete lines and unknown states',
    table(
      HEADING,
      'AB1 offline transport_id:2',
      'AB2 recovery product:x model:y device:z transport_id:4',
      'AB3 no permissions',
    ),
    [],
  ],
  ['lines without the line ends of Windows', `${HEADING}\nR58M device product:a model:b device:c x:3`, []],
  ['nothing', '', []],
])('the output of adb is read as devices: %s', (_, output, devices) => {
  expect(readDevices(output)).toEqual(devices)
})

test.each([
  [table('Latency: 1ms', 'Data-Free: 1000K / 4000K total = 25% free'), 1_024_000, 4_096_000],
  [table('Latency: 1ms', 'Data-Free: much'), null, null],
  [table('Latency: 1ms'), null, null],
])('%j is read as %s of %s bytes free', (output, freeSizeStorage, totalSizeStorage) => {
  expect(readStorage(output)).toEqual({ freeSizeStorage, totalSizeStorage })
})

let folder: string
let hub: TestHub
beforeEach(async () => {
  folder = await mkdtemp(path.join(tmpdir(), 'android-'))
  hub = await startTestHub()
})
afterEach(async () => {
  await hub.stop()
  await rm(folder, { recursive: true })
})

const { adb, installer } = channels

test('choosing an SDK fails with a message if the choice cannot be saved', async () => {
  await mkdir(path.join(hub.hub.userDataDir, 'app-storage/appdata/androidDir.json/taken'), {
    recursive: true,
  })
  await expect(hub.page.ask(adb.addAndroidSDKDir, { path: folder })).rejects.toThrow('could not be saved')
})

test('an SDK that the member has chosen is used from the next start', async () => {
  const noSDK = left({ androidSDK: false, adb: false, addAndroidSDKDir: null })
  await placeAndroidSDK(folder)
  expect(await hub.page.ask(adb.addAndroidSDKDir, { path: folder })).toBeNull()
  expect(await hub.page.ask(adb.checkSDK, null)).toEqual(noSDK)
  expect(await hub.page.ask(adb.getCurrentPathAndroidSDK, null)).toEqual(left(null))
  expect(await hub.page.ask(adb.listDevices, null)).toBeNull()
  expect(await hub.page.ask(adb.informationDevice, { serialNumber: 'R58M' })).toBeNull()
  expect(await hub.page.ask(installer.getReadonlyQueue, null)).toBeNull()

  await hub.restart()
  expect(await hub.page.ask(adb.checkSDK, null)).toEqual(right(folder))
  const devices = await hub.page.ask(adb.listDevices, null)
  expect(devices).toMatchObject({
    right: [{ serialNumber: '28161FDH2000JX' }, { model: 'SM_G973F' }, { status: 'unauthorized' }],
  })
  expect(await hub.page.ask(adb.informationDevice, { serialNumber: 'R58M12ABCDE' })).toEqual(
    right({
      serialNumber: 'R58M12ABCDE',
      architecture: 'arm64-v8a',
      androidVersion: '12',
      apiLevelSDK: '31',
      freeSizeStorage: 4_211_081_216,
      totalSizeStorage: 118_912_712_704,
    }),
  )
})

test('a folder without adb is no SDK, and an adb that does not start reports why', async () => {
  await hub.page.ask(adb.addAndroidSDKDir, { path: folder })
  await hub.restart()
  const found = { androidSDK: true, adb: false, addAndroidSDKDir: null }
  expect(await hub.page.ask(adb.checkSDK, null)).toEqual(left(found))
  expect(await hub.page.ask(adb.getCurrentPathAndroidSDK, null)).toEqual(right(folder))

  await mkdir(path.join(folder, 'platform-tools'))
  await writeFile(path.join(folder, 'platform-tools/adb.exe'), 'no program')
  await hub.restart()
  const data = {
    message: expect.stringContaining('could not be started') as string,
    errno: expect.any(Number) as number,
  }
  expect(await hub.page.ask(adb.listDevices, null)).toEqual(
    left({ kind: 'error', load: { sign: 'AdbDevicesUnknownError', data } }),
  )
})

test('a package is found without an SDK', async () => {
  await writeFile(path.join(folder, 'main.obb'), '')
  expect(await hub.page.ask(adb.findApkObbFilePathsInAppDir, folder)).toEqual(
    right(path.join(folder, 'main.obb')),
  )
  await writeFile(path.join(folder, 'game.apk'), '')
  const error = { kind: 'error', load: { sign: 'AndroidFindApkObbAmbiguous', data: null } }
  expect(await hub.page.ask(adb.findApkObbFilePathsInAppDir, folder)).toEqual(left(error))
})

test('a quitting hub stops its running install, and drops the waiting ones', async () => {
  await placeAndroidSDK(folder)
  await hub.restart({ buildVars: { ANDROID_SDK_DIR: folder } })
  await writeFile(path.join(folder, 'game.apk'), '')
  const pidFile = path.join(folder, 'pid')
  await giveOrder(folder, { command: 'install', pidFile, end: 'waits' })
  const additionalData = { gameName: 'Comet' }
  const printed = vi.spyOn(console, 'error').mockImplementation(() => {})
  for (const serialNumber of ['28161FDH2000JX', 'R58M12ABCDE']) {
    await hub.page.ask(installer.enqueue, { serialNumber, appDirectory: folder, additionalData })
  }
  await expect.poll(() => existsSync(pidFile)).toBe(true)
  await hub.restart({ buildVars: { ANDROID_SDK_DIR: folder } })
  const pid = Number(await readFile(pidFile, 'utf8'))
  expect(() => process.kill(pid, 0)).toThrow('ESRCH')
  printed.mockRestore()
  expect(await hub.page.ask(installer.getReadonlyQueue, null)).toEqual([])
})
