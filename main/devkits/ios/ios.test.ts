import { existsSync } from 'node:fs'
import { mkdtemp, readdir, readFile, rm, writeFile } from 'node:fs/promises'
import { tmpdir } from 'node:os'
import path from 'node:path'

import { afterEach, beforeEach, expect, test, vi } from 'vitest'

import { left } from '../../../shared/core/result.ts'
import { iOSChannel } from '../../../shared/devkits/ios/channels.ts'
import { manualClock } from '../../../test/clock.ts'
import { startTestHub } from '../../../test/harness/hub.ts'
import type { TestHub } from '../../../test/harness/hub.ts'
import { openDesk } from '../../../test/tools/devkits/desk.ts'
import type { Desk } from '../../../test/tools/devkits/desk.ts'
import type { SampleIosDevice } from '../../../test/tools/ios/ios-tools.ts'
import { placeIosTools, SAMPLE_IOS_DEVICES } from '../../../test/tools/ios/place-ios-tools.ts'
import { getIosCLIPath } from '../../frame/tool-paths.ts'
import { getListDevkitTarget } from './device-list.ts'
import { readIosProgress } from './install-steps.ts'

test.each([
  ['{"progress":45}', 45],
  ['Copying the package\n{"progress":20}\n{"progress":"21.5"}\n', 21.5],
  ['{"progress":45}\nInstalling', 0],
  ['{"progress":false}', 0],
  ['{"progress":"soon"}', 0],
  ['{"status":"Complete"}', 0],
  ['{"progress":', 0],
])('%j is read as a progress of %s', (piece, progress) => {
  expect(readIosProgress(piece)).toEqual({ type: 'install-progress', progress })
})

let folder: string
let hub: TestHub
let desk: Desk<SampleIosDevice>
beforeEach(async () => {
  folder = await mkdtemp(path.join(tmpdir(), 'ios-'))
  await placeIosTools({ libsDir: folder, home: folder })
  desk = await openDesk(folder)
  hub = await startTestHub({ libsDir: folder })
})
afterEach(async () => {
  await hub.stop()
  await rm(folder, { recursive: true })
})

const { common, installer } = iOSChannel

async function readLogs(): Promise<string[]> {
  const logs = path.join(hub.hub.userDataDir, 'log')
  const names = (await readdir(logs)).filter((name) => /^IosLog_[\d_]+_\.txt$/.test(name))
  return Promise.all(names.map((name) => readFile(path.join(logs, name), 'utf8')))
}

test('the devices are listed with their names', async () => {
  const devices = SAMPLE_IOS_DEVICES.map(({ address, name }) => ({ deviceId: address, name: `${name}\n` }))
  expect(await hub.page.ask(common.getListDevkitTarget, null)).toEqual(devices)
  await Promise.all(SAMPLE_IOS_DEVICES.map(({ address }) => desk.unplug(address)))
  const runs = (await desk.runs()).length
  expect(await hub.page.ask(common.getListDevkitTarget, null)).toEqual([])
  expect(await desk.runs()).toHaveLength(runs + 1)
})

test('a failed listing is reported to the page that asked, to all other pages and in a log of its own', async () => {
  const printed = vi.spyOn(console, 'error').mockImplementation(() => {})
  await desk.order({ command: 'idevicename', printError: 'No route to the device', end: 3 })
  const heard = hub.page.hear(common.onError)
  const listing = hub.page.ask(common.getListDevkitTarget, null)
  await expect(listing).rejects.toThrow('No route to the device')
  expect((await heard.until()).message).toContain(`idevicename -u ${SAMPLE_IOS_DEVICES[0]!.address}`)
  expect(await readLogs()).toEqual([expect.stringContaining('No route to the device')])
  printed.mockRestore()
})

test('a tool that hangs fails the listing after a minute, even if it ignores the signal to end', async () => {
  const clock = manualClock()
  const pidFile = path.join(folder, 'pid')
  await desk.order({ command: 'idevicename', pidFile, end: 'hangs' })
  const tools = getIosCLIPath({ ...hub.hub.libs, getLibsDirPath: () => folder })
  const listing = getListDevkitTarget(tools, { clock })
  await expect.poll(() => existsSync(pidFile)).toBe(true)
  await clock.advance(60_000)
  await clock.advance(1000)
  expect(await listing).toEqual(left(expect.objectContaining({ output: '' })))
})

test('every install has its own log', async () => {
  await writeFile(path.join(folder, 'game.ipa'), '')
  const { address, name } = SAMPLE_IOS_DEVICES[0]!
  const command = { deviceId: address, deviceName: name, appPath: folder }
  for (const _ of [1, 2]) {
    const heard = hub.page.hear(installer.onInstallingCommandChanged)
    await hub.page.ask(installer.enqueue, command)
    await heard.until((running) => running === null)
  }
  const logs = await readLogs()
  expect(logs).toHaveLength(2)
  expect(logs[0]).toMatch(/^[-\d]+ [:.\d]+ \(.*\) \$ .*ideviceinstaller install .*game\.ipa --udid /)
  expect(logs[1]).toContain('"progress":100')
})
