import { expect, test, vi } from 'vitest'

import { shortenPauses } from '../../page-shell/testing/screen-test.tsx'
import { findAll } from '../../widgets/testing.tsx'
import { eachInTestRoom, openBuildCard, room } from '../testing/test-room.tsx'
import { IosCardPart } from './card-part.tsx'

eachInTestRoom()

const NAMELESS = '00008130-000A4D2E1C81401C'

const openCard = (folder: string) => openBuildCard({ Part: IosCardPart, target: 'ios::arm64', folder })

test('a build goes to the device that the member chooses, even if the device has no name', async () => {
  await room.ios.plug({ address: NAMELESS, name: '' })
  const page = await openCard(await room.makeBuild('game.ipa'))
  await page.press('Deploy')
  await vi.waitFor(() => {
    const row = findAll('[role=dialog] tr').find(({ textContent }) => textContent === NAMELESS)!
    row.click()
    findAll('[role=dialog] button', 'Deploy')[0]!.click()
  }, 60_000)
  await page.sees(`Deploying to ${NAMELESS}...`)
  await page.sees(`iOS deployment successful: harbour-4821`)
  const devices = await room.ios.devkits()
  expect(devices.filter(({ packages }) => packages)).toMatchObject([{ address: NAMELESS }])
})

test('deploying a build without a package shows what is missing', async () => {
  const folder = await room.makeBuild()
  const page = await openCard(folder)
  await page.press('Deploy')
  await vi.waitFor(() => {
    findAll('[role=dialog] [role=radio]')[0]!.click()
    findAll('[role=dialog] button', 'Deploy')[0]!.click()
  }, 60_000)
  await page.sees(`iOS game deployment failed: harbour-4821 in ${folder} has no .ipa file`)
})

test('the card says if no device is attached', async () => {
  for (const { address } of await room.ios.devkits()) await room.ios.unplug(address)
  const page = await openCard(await room.makeBuild())
  await page.sees('No iOS Device Available')
})

test('the choice of a device does not open by itself when a device is attached again', async () => {
  shortenPauses(30_000, 30_000)
  const devices = await room.ios.devkits()
  const page = await openCard(await room.makeBuild())
  const deploy = await page.find('Deploy')
  for (const { address } of devices) await room.ios.unplug(address)
  deploy.click()
  await page.sees('No iOS Device Available')
  await room.ios.plug(devices[0]!)
  await page.find('Deploy')
  expect(findAll('[role=dialog]')).toEqual([])
})
