import { expect, onTestFinished, test, vi } from 'vitest'

import { openTestRoom } from '../../../test/tools/devkits/test-room.ts'
import {
  AndroidProxy,
  IosManagerProxy,
  NintendoSwitchManagerProxy,
  PS5Proxy,
} from '../../foundation/proxies/proxies.ts'
import { startMainProcess } from '../../foundation/testing/main-process.ts'
import { followConsoles, isKnownOnConsole, isOnConsole } from './console-activity.ts'

test('a build is in use while it is being deployed to a devkit of any platform', async () => {
  vi.spyOn(console, 'error').mockImplementation(() => {})
  const room = await openTestRoom()
  onTestFinished(async () => {
    vi.restoreAllMocks()
    await room.close()
  })
  await startMainProcess(room.hub)
  onTestFinished(followConsoles())
  const [ps5, android, nintendoSwitch, ios] = await Promise.all(
    ['pkg', 'apk', 'nsp', 'ipa'].map((extension) => room.makeBuild(`game.${extension}`)),
  )
  const folders = [ps5!, android!, nintendoSwitch!, ios!]
  const additionalData = { gameName: 'Comet' }
  const address = '192.0.2.40'
  const orders = [
    () => room.ps5.order({ command: 'package install', end: 'waits' }),
    () => room.android.order({ command: 'install', end: 'waits' }),
    () => room.nintendoSwitch.order({ command: 'install-application', end: 'waits' }),
    () => room.ios.order({ command: 'ideviceinstaller', end: 'waits' }),
  ]
  await Promise.all(orders.map((order) => order()))
  const commands = {
    ps5: { hostName: address, appDirectory: ps5!, additionalData },
    android: { serialNumber: 'R58M', appDirectory: android!, additionalData },
    nintendoSwitch: { ipAddress: address, appPath: nintendoSwitch! },
    ios: { deviceName: 'Phone', deviceId: 'R58M', appPath: ios! },
  }
  await PS5Proxy.installer.enqueue(commands.ps5)
  await AndroidProxy.installer.enqueue(commands.android)
  await NintendoSwitchManagerProxy.installer.enqueue(commands.nintendoSwitch)
  await IosManagerProxy.installer.enqueue(commands.ios)
  expect(await Promise.all(folders.map(isOnConsole))).toEqual([true, true, true, true])
  await vi.waitFor(() => expect(folders.map(isKnownOnConsole)).toEqual([true, true, true, true]), 60_000)

  await PS5Proxy.installer.cancel(commands.ps5)
  await AndroidProxy.installer.cancel(commands.android)
  await NintendoSwitchManagerProxy.installer.cancel(commands.nintendoSwitch)
  await IosManagerProxy.installer.cancel(commands.ios)
  await vi.waitFor(() => expect(folders.map(isKnownOnConsole)).toEqual([false, false, false, false]), 60_000)

  // A game that runs on the devkit still reads from the folder.
  vi.spyOn(PS5Proxy.launcher, 'getStatus').mockResolvedValue({ ...commands.ps5, launchArgument: '' })
  expect(await isOnConsole(ps5!)).toBe(true)
})
