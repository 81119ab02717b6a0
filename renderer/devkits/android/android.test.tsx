import { writeFile } from 'node:fs/promises'

import { expect, test, vi } from 'vitest'

import { SAMPLE_ANDROID_DEVICES } from '../../../test/tools/android/place-adb.ts'
import { AndroidProxy } from '../../foundation/proxies/proxies.ts'
import { startScreenTest } from '../../page-shell/testing/screen-test.tsx'
import { findAll } from '../../widgets/testing.tsx'
import { devkits } from '../devkits.tsx'
import { eachInTestRoom, openBuildCard, room } from '../testing/test-room.tsx'
import { AndroidCardPart } from './card-part.tsx'

eachInTestRoom()

const [PIXEL, OLD] = SAMPLE_ANDROID_DEVICES.map(({ address }) => address) as [string, string]

async function openDevices(options: Parameters<typeof startScreenTest>[0]) {
  const main = await startScreenTest(options)
  const ada = main.studio.world.member('Ada Brandt', 'admin')
  const at = `/games/${main.studio.world.game('Comet').id}/devices/androidManager`
  return { ...main, page: await main.open(devkits, { as: ada, at }) }
}

test('members see the attached devices with all available details', async () => {
  await openDevices(room.hub)
  const cards = () => findAll('article').map(({ textContent }) => textContent)
  await vi.waitFor(() => expect(cards()).toHaveLength(3), 60_000)
  expect(cards()[0]).toBe(
    `${PIXEL}Android 14 / API Level 34arm64-v8aStatusonlineAvailable Storage78 GBModelPixel_7`,
  )
  expect(cards()[2]).toBe('ZY22G7JQ8LAndroid - / API Level --StatusunauthorizedAvailable Storage-Model-')
})

test('the hub restarts with the SDK that the member has chosen', async () => {
  const { page, shell, restart } = await openDevices({ buildVars: { SELF_UPDATE_URL: 'http://127.0.0.1:9' } })
  const sdk = room.hub.buildVars['ANDROID_SDK_DIR']!
  shell.answers.openDialog.push([sdk])
  await page.press('Pair Android SDK')
  await page.press('Restart')
  expect(await shell.ended).toBe(0)
  await restart()
  expect(await AndroidProxy.adb.checkSDK()).toMatchObject({ right: sdk })
})

const openCard = (folder: string) =>
  openBuildCard({ Part: AndroidCardPart, target: 'android::arm64-v8a', folder })

test('a build goes to the device that the member chooses', async () => {
  const folder = await room.makeBuild('game.apk')
  const page = await openCard(folder)
  const gate = `${folder}/gate`
  await room.android.order({ command: 'install', until: gate })
  await page.press('Deploy')
  const row = await vi.waitFor(() => {
    const found = findAll('[role=dialog] tr').find(({ textContent }) => textContent.includes(OLD))
    return found ?? expect.fail('The dialog lists no devices')
  }, 60_000)
  row.click()
  await vi.waitFor(() => expect(row.querySelector('[aria-checked=true]')).not.toBeNull(), 60_000)
  findAll('[role=dialog] button', 'Deploy')[0]!.click()
  await page.sees(`Deploying ${OLD}`)
  await writeFile(gate, '')
  await page.sees(`Android deployment successful: Ferrow Isle to ${OLD}`)
  const devices = await room.android.devkits()
  expect(devices.filter(({ packages }) => packages).map(({ address }) => address)).toEqual([OLD])
  await page.find('Deploy')
})

test.each([
  [['notes.txt'], 'has no .apk or .obb file', ''],
  [['game.apk', 'main.obb'], 'Kelvo Hub is confused which one it should process', ''],
  [['game.apk'], 'unknown error', 'adb.exe: no room is left'],
])('a build with the files %j fails: %s', async (files, said, reason) => {
  await room.android.order({ command: 'install', printError: reason, end: 1 })
  const page = await openCard(await room.makeBuild(...files))
  await page.press('Deploy')
  await vi.waitFor(() => findAll('[role=dialog] button', 'Deploy')[0]!.click(), 60_000)
  await page.sees(said)
  await page.sees(reason)
})
