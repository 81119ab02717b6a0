import { writeFile } from 'node:fs/promises'

import { expect, onTestFinished, test, vi } from 'vitest'

import { SAMPLE_XBOXES } from '../../../test/tools/xbox/place-game-dk.ts'
import { XboxProxy } from '../../foundation/proxies/proxies.ts'
import { trackInstallationAutomationEvents } from '../../installation-orchestration/automation/automation.ts'
import { screen, startScreenTest } from '../../page-shell/testing/screen-test.tsx'
import { devkits } from '../devkits.tsx'
import { chooseForDevice, deviceShows, eachInTestRoom, room } from '../testing/test-room.tsx'

const [SERIES, XBOX_ONE] = SAMPLE_XBOXES.map(({ address }) => address) as [string, string]
const { xboxManager } = XboxProxy

eachInTestRoom()

interface Devices {
  hasTools?: boolean
  /** The addresses of devkits that are registered before the page opens. */
  registered?: string[]
}

async function openDevices({ hasTools = true, registered = [] }: Devices = {}) {
  const { studio, open } = await startScreenTest(hasTools ? room.hub : {})
  for (const address of registered)
    await xboxManager.addDevice({ address, deviceName: 'Pier desk', consoleType: null })
  const game = studio.world.game('Comet')
  const ada = studio.world.member('Ada Brandt', 'admin')
  const page = await open(devkits, { as: ada, at: `/games/${game.id}/devices/xboxManager` })
  return { page }
}

const countDefaultQuestions = async () =>
  (await room.xbox.runs()).filter(([, option]) => option === '/B').length

/** Makes the page ask the tools for their default console once more. */
async function askForDefault(page: typeof screen): Promise<void> {
  const before = await countDefaultQuestions()
  await page.press('Playstation 5')
  await page.press('Xbox')
  await vi.waitFor(async () => expect(await countDefaultQuestions()).toBeGreaterThan(before), 60_000)
}

const add = async (address: string, name = '') => {
  await screen.press('Add New Devkit')
  await screen.types('IP Address*', address)
  await screen.types('Device Name', `${name}\n`)
}

test('devkits can be added, show their type, and one of each type is the default', async () => {
  const { page } = await openDevices()
  await deviceShows(SERIES, 'Xbox Series X')
  await add(` ${XBOX_ONE} `, 'Stage')
  await deviceShows(XBOX_ONE, 'Xbox One')
  await deviceShows(XBOX_ONE, 'ONLINE')
  await chooseForDevice(XBOX_ONE, 'Set Default Device')
  await deviceShows(XBOX_ONE, 'DEFAULT')
  expect(document.body.textContent.split('DEFAULT')).toHaveLength(2)

  await chooseForDevice(XBOX_ONE, 'Edit Device')
  await page.types('Device Name', 'Old harbour\n')
  await page.sees('Old harbour')
  await room.xbox.unplug(XBOX_ONE)
  await deviceShows(XBOX_ONE, 'OFFLINE')
  await chooseForDevice(XBOX_ONE, 'Remove Device')
  await page.seesNot('Old harbour')
  expect(await xboxManager.loadXboxOneDefault()).toBeNull()
})

test('the default console of the tools is added automatically, but not again after it was removed', async () => {
  const { page } = await openDevices()
  await deviceShows(SERIES, 'ONLINE')
  await chooseForDevice(SERIES, 'Remove Device')
  await page.seesNot(SERIES)
  // By the second question, the result of the first one has been handled.
  for (const _ of [1, 2]) await askForDefault(page)
  expect(await xboxManager.listDevices()).toEqual({})
})

test('the default console of the tools can also be removed while the tools are being asked', async () => {
  const until = `${await room.makeBuild()}/gate`
  // The page also asks at the same time whether the console is reachable.
  for (const _ of [1, 2]) await room.xbox.order({ command: 'xbconnect', until })
  const { page } = await openDevices({ registered: [SERIES] })
  await deviceShows(SERIES, 'Pier desk')
  await vi.waitFor(async () => expect(await countDefaultQuestions()).toBe(1), 60_000)
  await chooseForDevice(SERIES, 'Remove Device')
  await page.seesNot(SERIES)
  await writeFile(until, '')
  await askForDefault(page)
  expect(await xboxManager.listDevices()).toEqual({})
})

test('a console that was added twice is kept once, with its name and as the default', async () => {
  const deviceName = 'By its name'
  const { page } = await openDevices()
  await deviceShows(SERIES, 'ONLINE')
  // The same console answers under this address.
  await room.xbox.plug({ ...SAMPLE_XBOXES[0]!, address: 'series-qa', systemAddress: SERIES })
  await xboxManager.updateXSXDefaultDevice({ address: 'series-qa' })
  await xboxManager.addDevice({ address: 'series-qa', deviceName, consoleType: 'xsx' })
  await page.seesNot('series-qa')
  await deviceShows(SERIES, deviceName)
  await deviceShows(SERIES, 'DEFAULT')
})

test('a devkit that turns out to be another type of console gets no more automatic deploys', async () => {
  const heard: string[] = []
  onTestFinished(trackInstallationAutomationEvents.subscribe('deviceDataChanged', (at) => heard.push(at)))
  await openDevices()
  await deviceShows(SERIES, 'Xbox Series X')
  heard.length = 0
  await room.xbox.plug({ ...SAMPLE_XBOXES[0]!, consoleType: 'XboxOneXDevkit' })
  await deviceShows(SERIES, 'Xbox One')
  expect(heard).toEqual([SERIES])
})

test('without the tools the page explains what to install', async () => {
  const { page } = await openDevices({ hasTools: false })
  await page.sees('GameDK environment variable is not available on this computer.')
  await page.sees('and then restart Kelvo Hub')
})
