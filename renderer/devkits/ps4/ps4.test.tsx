import { afterEach, beforeEach, expect, test, vi } from 'vitest'

import { openTestRoom } from '../../../test/tools/devkits/test-room.ts'
import type { TestRoom } from '../../../test/tools/devkits/test-room.ts'
import { THIS_MEMBER } from '../../../test/tools/playstation/console.ts'
import type { SamplePlayStation } from '../../../test/tools/playstation/console.ts'
import { PS4Proxy } from '../../foundation/proxies/proxies.ts'
import { InstallationEngineContext } from '../../installation/engine.ts'
import { makeKnown } from '../../installation/samples/make-known.ts'
import { makeStandInEngine } from '../../installation/samples/stand-in-engine.ts'
import { screen, startScreenTest } from '../../page-shell/testing/screen-test.tsx'
import { findAll } from '../../widgets/testing.tsx'
import { DevkitResultsProvider, devkits } from '../devkits.tsx'
import { PS4CardPart } from './card-part.tsx'

const [OLD, TAKEN, SPARE] = ['192.0.2.47', '192.0.2.71', '192.0.2.72'] as const

let room: TestRoom
beforeEach(async () => {
  for (const method of ['error', 'log'] as const) vi.spyOn(console, method).mockImplementation(() => {})
  room = await openTestRoom()
})
afterEach(async () => {
  vi.restoreAllMocks()
  await room.close()
})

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

const findCard = (address: string) => findAll('article').find((card) => card.textContent.includes(address))
const shows = (address: string, text: string) =>
  vi.waitFor(() => expect(findCard(address)?.textContent ?? '').toContain(text), 60_000)

async function choose(address: string, entry: string): Promise<void> {
  findCard(address)!.querySelector<HTMLElement>('[aria-haspopup=menu]')!.click()
  await screen.press(entry)
}

async function openCard() {
  const { studio, open } = await startScreenTest(room.hub)
  const { installation } = makeKnown({ target: 'ps4::x64', state: 'ready' })
  const folder = await room.makeBuild('Comet.pkg')
  const card = (
    <InstallationEngineContext value={makeStandInEngine().engine}>
      <PS4CardPart
        installation={{ ...installation, current: { ...installation.current!, folder } }}
        launchArguments={{ text: '-log', from: 'track' }}
      />
    </InstallationEngineContext>
  )
  const ada = studio.world.member('Ada Brandt', 'admin')
  return open(card, { as: ada, providers: [DevkitResultsProvider] })
}

test('a devkit is powered on before it is connected, and taken from nobody without a question', async () => {
  await change(SPARE, { isListed: true })
  const page = await openDevices()
  await shows(OLD, 'ConnectedDefaultPower ON')
  await shows(SPARE, 'Not ConnectedPower OFF')
  await choose(SPARE, 'Connect')
  await shows(SPARE, 'ConnectedPower ON')

  await choose(TAKEN, 'Connect')
  await page.sees(`Target ${TAKEN} is connected by another user.`)
  await page.press('Cancel')
  // Nobody can tell who has it.
  await change(TAKEN, { holder: '<unknown>' })
  await choose(TAKEN, 'Connect')
  await page.press('Connect')
  await shows(TAKEN, 'ConnectedPower ON')
  expect(await stateOf(TAKEN)).toMatchObject({ holder: THIS_MEMBER })
})

test('without the tools the page says what to do', async () => {
  const page = await openDevices({ hasTools: false })
  await page.sees('PS4 Target manager and publishing tools are not available on this computer.')
})

test('"Other Devkits ..." leads to the choice of the default devkit', async () => {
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

test('a game is not stopped once another devkit is the default one', async () => {
  const page = await openCard()
  await page.press('Deploy')
  await page.sees('Current build is running')
  await PS4Proxy.orbisCtrl.setDefault(TAKEN)
  await page.press('Kill Process')
  await page.sees(`The game on ${OLD} could not be stopped`)
  expect(await room.ps4.runs()).not.toContainEqual(expect.arrayContaining(['pkill']))
})
