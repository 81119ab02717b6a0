import { mkdtemp, readdir, readFile, rm, writeFile } from 'node:fs/promises'
import { tmpdir } from 'node:os'
import path from 'node:path'

import { afterEach, beforeEach, expect, test, vi } from 'vitest'

import { systemClock } from '../../../shared/core/clock.ts'
import type { Clock } from '../../../shared/core/clock.ts'
import type { XboxDevice } from '../../../shared/devkits/xbox/records.ts'
import { manualClock } from '../../../test/clock.ts'
import { prepareDiskTroubles } from '../../../test/harness/killable-hub/disk-troubles.ts'
import { bindToStorage } from './device-files.ts'
import { makeXboxDeviceManager } from './device-manager.ts'

const disk = await prepareDiskTroubles()
let folder: string
beforeEach(async () => void (folder = await mkdtemp(path.join(tmpdir(), 'xbox-devices-'))))
afterEach(() => rm(folder, { recursive: true }))

const makeDevice = (address: string): XboxDevice => ({ address, deviceName: null, consoleType: 'xsx' })

async function start(clock: Clock = systemClock) {
  const devices = makeXboxDeviceManager()
  const told: unknown[] = []
  for (const name of ['add', 'remove', 'update'] as const) {
    devices.events.subscribe(name, ({ address }) => told.push(`${name} ${address}`))
  }
  const settled = await bindToStorage(devices, folder, clock)
  devices.xboxOneDefault.events.subscribe('update', (value) => told.push(['One', value]))
  devices.xsxDefault.events.subscribe('update', (value) => told.push(['Series', value]))
  return { devices, told, settled }
}
const read = (name: string) => readFile(path.join(folder, name), 'utf8')

test('only changes are published, and all of them survive a restart', async () => {
  const { devices, told, settled } = await start()
  devices.addDevice(makeDevice('a'))
  devices.addDevice({ ...makeDevice('a'), deviceName: 'again' })
  devices.updateDevice('a', { ...makeDevice('b'), deviceName: 'Stage' })
  devices.updateDevice('b', makeDevice('b'))
  devices.addDevice(makeDevice('c'))
  devices.xsxDefault.update('c')
  devices.xsxDefault.update('c')
  // Setting "no default" is published even if there was none.
  devices.xboxOneDefault.update(null)
  devices.removeDeviceByAddress('c')
  devices.removeDeviceByAddress('c')
  devices.xboxOneDefault.update('a')
  expect(told).toEqual([
    'add a',
    'update a',
    'add c',
    ['Series', { address: 'c' }],
    ['One', null],
    ['Series', null],
    'remove c',
    ['One', { address: 'a' }],
  ])
  await settled()
  for (const copy of ['', '.bak']) {
    expect(await read(`xboxsetting${copy}`)).toBe(
      '[{"address":"a","deviceName":"Stage","consoleType":"xsx"}]',
    )
    expect(await read(`xboxonedefault${copy}`)).toBe('{"address":"a"}')
    expect(await read(`xsxdefault${copy}`)).toBe('null')
  }
  const { devices: later } = await start()
  expect([...later.managedDevices.values()]).toEqual([{ ...makeDevice('a'), deviceName: 'Stage' }])
  expect([later.xboxOneDefault.value, later.xsxDefault.value]).toEqual([{ address: 'a' }, null])
})

test.each([
  ['a missing list is empty', null, []],
  [
    'a damaged list is replaced with its copy, and set aside',
    '[{"address":"a","consoleType":"xbox"}]',
    ['copy'],
  ],
])('%s', async (_, main, expected) => {
  await writeFile(path.join(folder, 'xboxsetting.bak'), JSON.stringify([makeDevice('copy')]))
  if (main !== null) await writeFile(path.join(folder, 'xboxsetting'), main)
  const { devices, settled } = await start()
  expect([...devices.managedDevices.keys()]).toEqual(expected)
  devices.addDevice(makeDevice('new'))
  await settled()
  expect(JSON.parse(await read('xboxsetting'))).toHaveLength(expected.length + 1)
  const aside = (await readdir(folder)).filter((name) => name.includes('aside'))
  expect(await Promise.all(aside.map(read))).toEqual(main === null ? [] : [main])
})

test('a devkit that could not be saved is saved later, or at the latest when the hub ends', async () => {
  const clock = manualClock()
  const { devices, settled } = await start(clock)
  const fillDisk = () => disk.refuse({ folder: path.join(folder, 'xboxsetting'), changes: 1, code: 'ENOSPC' })
  const saved = async () => JSON.parse(await read('xboxsetting').catch(() => 'null')) as unknown
  fillDisk()
  devices.addDevice(makeDevice('a'))
  await settled()
  expect(await saved()).toBeNull()
  await clock.advance(5000)
  await vi.waitFor(async () => expect(await saved()).toEqual([makeDevice('a')]))

  fillDisk()
  devices.removeDeviceByAddress('a')
  await settled()
  expect(await saved()).toEqual([makeDevice('a')])
  await settled()
  expect(await saved()).toEqual([])
})
