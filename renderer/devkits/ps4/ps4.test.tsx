import { expect, test } from 'vitest'

import { THIS_MEMBER } from '../../../test/tools/playstation/console.ts'
import type { SamplePlayStation } from '../../../test/tools/playstation/console.ts'
import { PS4Proxy } from '../../foundation/proxies/proxies.ts'
import { startScreenTest } from '../../page-shell/testing/screen-test.tsx'
import { findAll } from '../../widgets/testing.tsx'
import { devkits } from '../devkits.tsx'
import { chooseForDevice, deviceShows, eachInTestRoom, openBuildCard, room } from '../testing/test-room.tsx'
import { PS4CardPart } from './card-part.tsx'

const [OLD, TAKEN, SPARE] = ['192.0.2.47', '192.0.2.71', '192.0.2.72'] as const

eachInTestRoom()

const stateOf = async (address: string) =>
  (await room.ps4.devkits()).find((devkit) => devkit.address === address)!
const change = async (address: string, changes: Partial<SamplePlayStation>) =>
  room.ps4.plug({ ...(await stateOf(address)), ...changes })

async function openDevices({ hasTools = true } = {}) {
  const { studio, open } = await startScreenTest(hasTools ? room.hub : {})
  const { id } = studio.world.game('Comet')
  const ada = studio.world.member('Ada Brandt', 'admin')
  return open(devkits, { as: ada, at: `/games/${id}/devices/ps4Manager` })
}

const openCard = async () =>
  openBuildCard({ Part: PS4CardPart, target: 'ps4::x64', folder: await room.makeBuild('Comet.pkg') })

test('a devkit is powered on before it is connected, and members must confirm before they take one', async () => {
  await change(SPARE, { isListed: true })
  const page = await openDevices()
  await deviceShows(OLD, 'ConnectedDefaultPower ON')
  await deviceShows(SPARE, 'Not ConnectedPower OFF')
  await room.ps4.order({ command: 'on', end: 1 })
  await chooseForDevice(SPARE, 'Connect')
  await page.sees(`${SPARE} could not be connected`)
  expect(await room.ps4.runs()).not.toContainEqual(expect.arrayContaining(['connect']))
  await chooseForDevice(SPARE, 'Connect')
  await deviceShows(SPARE, 'ConnectedPower ON')

  await chooseForDevice(TAKEN, 'Connect')
  await page.sees(`Target ${TAKEN} is connected by another user.`)
  await page.press('Cancel')
  // The tools do not say who uses this devkit.
  await change(TAKEN, { holder: '<unknown>' })
  await chooseForDevice(TAKEN, 'Connect')
  await page.press('Connect')
  await deviceShows(TAKEN, 'ConnectedPower ON')
  expect(await stateOf(TAKEN)).toMatchObject({ holder: THIS_MEMBER })
})

test('without the tools the page explains what to install', async () => {
  const page = await openDevices({ hasTools: false })
  await page.sees('PS4 Target manager and publishing tools are not available on this computer.')
})

test('"Other Devkits ..." opens the choice of the default devkit', async () => {
  await change(TAKEN, { holder: THIS_MEMBER })
  const page = await openCard()
  await page.press('Other Devkits ...')
  await page.sees('Select and Connect "PS4" Devkit')
  findAll('[role=dialog] tbody tr')[1]!.querySelector<HTMLElement>('input, [role=radio]')!.click()
  await page.sees('“PS4” default Devkit is updated')
  await page.press('Close')
  await page.press('Deploy')
  await page.sees(`PS4 deployment successful`)
  await page.sees(`Device: ${TAKEN}`)
})

test('a game is not stopped if another devkit has become the default', async () => {
  const page = await openCard()
  await page.press('Deploy')
  await page.sees('Current build is running')
  await PS4Proxy.orbisCtrl.setDefault(TAKEN)
  await page.press('Kill Process')
  await page.sees(`The game on ${OLD} could not be stopped`)
  expect(await room.ps4.runs()).not.toContainEqual(expect.arrayContaining(['pkill']))
})
