import { writeFile } from 'node:fs/promises'

import { expect, test, vi } from 'vitest'

import { SAMPLE_SWITCH_DEVKITS } from '../../../test/tools/nintendo-switch/place-control-target.ts'
import { NintendoSwitchManagerProxy } from '../../foundation/proxies/proxies.ts'
import { shortenPauses, startScreenTest } from '../../page-shell/testing/screen-test.tsx'
import { findAll } from '../../widgets/testing.tsx'
import { devkits } from '../devkits.tsx'
import { chooseForDevice, deviceShows, eachInTestRoom, openBuildCard, room } from '../testing/test-room.tsx'
import { SwitchCardPart } from './card-part.tsx'
import { getNintendoSwitchErrorMessage } from './devkits.ts'

eachInTestRoom()

const [WINDOW, HARBOR, NEW] = SAMPLE_SWITCH_DEVKITS.map(({ address }) => address) as [string, string, string]

async function openDevices({ hasTools = true } = {}) {
  const { studio, open } = await startScreenTest(hasTools ? room.hub : {})
  const ada = studio.world.member('Ada Brandt', 'admin')
  const at = `/games/${studio.world.game('Comet').id}/devices/nintendoSwitchManager`
  return open(devkits, { as: ada, at })
}

const stateOf = async (address: string) =>
  (await room.nintendoSwitch.devkits()).find((devkit) => devkit.address === address)!

test('members can connect devkits, and must confirm before they take one from a colleague', async () => {
  const page = await openDevices()
  await deviceShows(WINDOW, 'SDK Version: 18.1.0-2.0ConnectedDefault')
  await deviceShows(HARBOR, 'SDK Version: -Not Connected')
  await chooseForDevice(HARBOR, 'Connect')
  await page.sees(`Target ${HARBOR} is connected by another user.`)
  expect(await stateOf(HARBOR)).toMatchObject({ holder: 'another machine' })
  await page.press('Connect')
  await deviceShows(HARBOR, '17.5.3-1.0Connected')
  await chooseForDevice(HARBOR, 'Set Default')
  await deviceShows(HARBOR, 'ConnectedDefault')
  await chooseForDevice(HARBOR, 'Disconnect')
  await deviceShows(HARBOR, 'Not ConnectedDefault')
  await chooseForDevice(WINDOW, 'Remove Device')
  await vi.waitFor(async () => expect(await stateOf(WINDOW)).toMatchObject({ isRegistered: false }), 60_000)
  await page.seesNot(WINDOW)
})

test('a devkit is disconnected only after it has answered the last question', async () => {
  const gate = `${await room.makeBuild()}/gate`
  await room.nintendoSwitch.order({ command: 'firmware-version', until: gate })
  const runsOf = async (command: string) =>
    (await room.nintendoSwitch.runs()).filter((run) => run.includes(command)).length
  await openDevices()
  await deviceShows(WINDOW, 'Connected')
  await vi.waitFor(async () => expect(await runsOf('firmware-version')).toBe(1), 60_000)
  await chooseForDevice(WINDOW, 'Disconnect')
  await deviceShows(WINDOW, 'Disconnecting...')
  const lists = await runsOf('list-target')
  await vi.waitFor(async () => expect(await runsOf('list-target')).toBeGreaterThan(lists), 60_000)
  expect(await runsOf('disconnect')).toBe(0)
  await writeFile(gate, '')
  await deviceShows(WINDOW, 'Not Connected')
})

test('devkits of the network can be added, and one that cannot be added shows why', async () => {
  const page = await openDevices()
  await page.press('Add New Devkit')
  await page.types('IP Address*', ` ${HARBOR} `)
  await page.sees(`${HARBOR} is already registered`)
  await page.types('IP Address*', '10.9.9.9\n')
  await page.sees('Target 10.9.9.9 was not found.')
  await page.types('IP Address*', `${NEW}\n`)
  await deviceShows(NEW, 'New arrival')
  await chooseForDevice(NEW, 'Remove Device')
  await vi.waitFor(async () => expect(await stateOf(NEW)).toMatchObject({ isRegistered: false }), 60_000)
  await page.press('Discover Devkits')
  await deviceShows(NEW, 'New arrival')
})

test('without the SDK the page explains what to install', async () => {
  const page = await openDevices({ hasTools: false })
  await page.sees('Nintendo Target manager and publishing tools are not available on this computer.')
})

test.each([
  [
    'Error: [ERROR] Target is busy. \r\n[ERROR]\r\n  Try again.\r\nCommand failed',
    'Target is busy. Try again.',
  ],
  ['Error: The tool has not answered within 60 seconds', 'Unknown error occurred.'],
])('the tool output %j is shown as %j', (said, text) => {
  expect(getNintendoSwitchErrorMessage(said)).toBe(text)
})

const openCard = (folder: string) =>
  openBuildCard({ Part: SwitchCardPart, target: 'nintendo-switch::x64', folder })

test('a build goes to the default devkit with its arguments, and shows its progress', async () => {
  const folder = await room.makeBuild('game.nsp')
  const page = await openCard(folder)
  const gate = `${folder}/gate`
  await room.nintendoSwitch.order({ command: 'install-application', afterFiles: 5, until: gate })
  await page.press('Deploy')
  await page.sees(`Deploying ${WINDOW}50%`)
  await writeFile(gate, '')
  await page.sees(`Nintendo Switch deployment successful: harbour-4821`)
  const installs = (await room.nintendoSwitch.runs()).filter(([command]) => command === 'install-application')
  expect(installs).toEqual([
    ['install-application', '-t', WINDOW, expect.stringContaining('game.nsp'), '-log', '--', '--force'],
  ])
})

test('a card finds the default devkit although the tool could not name it at first', async () => {
  await room.nintendoSwitch.order({ command: 'get-default', printError: '[ERROR] Busy', end: 1 })
  const page = await openCard(await room.makeBuild('game.nsp'))
  await page.sees('Default DevKit Not Connected')
  await page.find('Deploy')
})

test('the progress starts again when the same build goes to another devkit', async () => {
  const folder = await room.makeBuild('game.nsp')
  const page = await openCard(folder)
  await page.find('Deploy')
  const gate = `${folder}/gate`
  const install = { command: 'install-application', until: gate }
  await room.nintendoSwitch.order({ ...install, afterFiles: 5 })
  await room.nintendoSwitch.order({ ...install, until: `${gate} 2` })
  for (const ipAddress of [WINDOW, HARBOR])
    await NintendoSwitchManagerProxy.installer.enqueue({ ipAddress, appPath: folder })
  await page.sees(`Deploying ${WINDOW}50%`)
  await writeFile(gate, '')
  await page.sees(`Deploying ${HARBOR}0%`)
  await writeFile(`${gate} 2`, '')
  await page.find('Deploy')
})

test('a default devkit that somebody else has taken can be connected again from the card', async () => {
  await room.nintendoSwitch.plug({ ...(await stateOf(WINDOW)), holder: undefined })
  const page = await openCard(await room.makeBuild('game.nsp'))
  await page.sees('Default DevKit Not Connected')
  await page.press('Select/Connect Devkit')
  await page.press('Connect')
  await page.sees('“Nintendo Switch” default Devkit is connected')
  await page.press('Close')
  await page.find('Deploy')
})

test('a build can go to another devkit once that is connected', async () => {
  await room.nintendoSwitch.plug({ ...(await stateOf(HARBOR)), holder: undefined })
  const page = await openCard(await room.makeBuild('game.nsp'))
  await page.press('Other Devkits ...')
  const rowOf = (address: string) =>
    findAll('[role=dialog] tbody tr').find(({ textContent }) => textContent.includes(address))!
  rowOf(HARBOR).click()
  expect(findAll('[role=dialog] button', 'Deploy')).toEqual([])
  await page.press('Connect')
  await page.sees(`“Nintendo Switch” ${HARBOR} is connected`)
  await vi.waitFor(() => {
    rowOf(HARBOR).click()
    findAll('[role=dialog] button', 'Deploy')[0]!.click()
  }, 60_000)
  await page.sees('Nintendo Switch deployment successful')
  expect(await stateOf(HARBOR)).toMatchObject({ packages: [expect.any(String)] })
})

test('the choice of a devkit does not open by itself when a devkit is registered again', async () => {
  shortenPauses(3000, 3000)
  const registered = [await stateOf(WINDOW), await stateOf(HARBOR)]
  const page = await openCard(await room.makeBuild('game.nsp'))
  const others = await page.find('Other Devkits ...')
  for (const devkit of registered) await room.nintendoSwitch.plug({ ...devkit, isRegistered: false })
  others.click()
  await page.sees('No Devkit Console Available')
  for (const devkit of registered) await room.nintendoSwitch.plug(devkit)
  // By then, an open dialog would have listed the devkits again.
  for (const _listing of ['running', 'next']) await NintendoSwitchManagerProxy.common.getListDevkitTarget()
  expect(findAll('[role=dialog]')).toEqual([])
})
