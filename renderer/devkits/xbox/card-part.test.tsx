import { writeFile } from 'node:fs/promises'

import { expect, onTestFinished, test, vi } from 'vitest'

import { appxManifest } from '../../../studio/sample/package-files.ts'
import { SAMPLE_XBOXES } from '../../../test/tools/xbox/place-game-dk.ts'
import { XboxProxy } from '../../foundation/proxies/proxies.ts'
import { startScreenTest } from '../../page-shell/testing/screen-test.tsx'
import { findAll } from '../../widgets/testing.tsx'
import { DevkitResultsProvider } from '../devkits.tsx'
import { eachInTestRoom, openBuildCard, room } from '../testing/test-room.tsx'
import { XboxCardPart } from './card-part.tsx'

const [series, xboxOne] = SAMPLE_XBOXES as [(typeof SAMPLE_XBOXES)[0], (typeof SAMPLE_XBOXES)[0]]
const SERIES = series.address
const { xboxManager } = XboxProxy

eachInTestRoom()

/** Makes a build of the game that is already running on the sample devkit, in version 2.4. */
async function makeBuild(version: string, ...files: string[]): Promise<string> {
  const folder = await room.makeBuild(...files)
  await writeFile(`${folder}/appxmanifest.xml`, appxManifest('Harbor', version))
  return folder
}

async function makeDefault(): Promise<void> {
  await xboxManager.addDevice({ address: SERIES, deviceName: 'Pier desk', consoleType: 'xsx' })
  await xboxManager.updateXSXDefaultDevice({ address: SERIES })
}

const openCard = (folder: string, prepare = makeDefault) =>
  openBuildCard({ Part: XboxCardPart, target: 'xsx::x64', folder, prepare })

const change = (changes: Partial<typeof series>) => room.xbox.plug({ ...series, ...changes })

test('a game can be stopped from its card, and replaced with an older build', async () => {
  const page = await openCard(await makeBuild('1.0.0.0', 'Harbor.xvc'))
  const sent: unknown[] = []
  onTestFinished(XboxProxy.xboxInstaller.enqueuePub((command) => sent.push(command)))
  await page.sees(`Playing ${SERIES}`)
  await page.press('Stop')
  await page.sees(`Stopping ${SERIES}`)
  await page.press('Deploy')
  await vi.waitFor(async () => {
    const [devkit] = await room.xbox.devkits()
    expect(devkit?.apps).toEqual([{ name: 'Harbor', version: '1.0.0.0' }])
  }, 60_000)
  expect(sent).toEqual([expect.objectContaining({ versionLower: true, launchArgument: '-log' })])
  await page.find('Deploy')
})

test('no card reports missing devkits while the tools are still looking for their default console', async () => {
  const answer = Promise.withResolvers<null>()
  vi.spyOn(XboxProxy.xbConnect, 'getCurrentDefault').mockReturnValueOnce(answer.promise)
  const page = await openCard(await makeBuild('1.0.0.0', 'Harbor.xvc'), async () => {})
  const registered = vi.spyOn(xboxManager, 'listDevices')
  await vi.waitFor(() => expect(registered).toHaveBeenCalled(), 60_000)
  await page.seesNot('No DevKit Console Available')
  answer.resolve(null)
  await page.sees('No DevKit Console Available')
})

test('members choose the default devkit of the type that the build is for', async () => {
  await change({ apps: [] })
  const page = await openCard(await makeBuild('1.0.0.0', 'Harbor.xvc'), async () => {})
  await page.sees('No Default XSX DevKit Selected')
  await xboxManager.addDevice({ address: xboxOne.address, deviceName: 'Stage', consoleType: null })
  await page.press('Select Default Devkit')
  const rows = () => findAll('[role=dialog] tbody tr').map(({ textContent }) => textContent)
  await vi.waitFor(
    () => expect(rows()).toEqual([`${SERIES}ONLINESet as Default`, `${xboxOne.address}StageNOT SUPPORTED`]),
    60_000,
  )
  await page.press('Set as Default')
  await page.sees('“XSX” default Devkit is updated')
  await page.sees(`To Devkit ${SERIES}`)
})

test.each<[string, { files?: string[]; isGone?: boolean }, string]>([
  ['no package', { files: [] }, 'failed. XVC file not found.'],
  ['several packages', { files: ['a.xvc', 'b.xvc'] }, 'failed. Found more than 1 XVC file.'],
  [
    'a devkit that is gone',
    { isGone: true },
    'failed due to unknown error: The specified network name is no longer available.',
  ],
])('a deploy fails with %s, and the member learns why only once', async (_, { files, isGone }, said) => {
  await change({ apps: [] })
  const page = await openCard(await makeBuild('1.0.0.0', ...(files ?? ['Harbor.xvc'])))
  await page.find('Deploy')
  if (isGone) await room.xbox.unplug(SERIES)
  await page.press('Deploy')
  await page.sees(`Deploying Ferrow Isle to ${SERIES} ${said}`)
  await page.find('Deploy')
  expect(countToasts()).toBe(1)
})

const countToasts = () => findAll('[class*=toastNotificationMessage]').length

/** Deploys a build, and pauses its install halfway. */
async function deployHalfway() {
  await change({ apps: [] })
  const folder = await makeBuild('1.0.0.0', 'Harbor.xvc')
  const page = await openCard(folder)
  const until = `${folder}/gate`
  const isHalfway = await room.hold(room.xbox, { command: 'install', afterFiles: 3, until })
  await page.press('Deploy')
  await vi.waitFor(() => expect(isHalfway()).toBe(true), 60_000)
  return { page, letGo: () => writeFile(until, '') }
}

test('disconnecting a devkit during an install is reported once', async () => {
  const { page, letGo } = await deployHalfway()
  await room.xbox.unplug(SERIES)
  await letGo()
  await page.sees(`Deploying Ferrow Isle to ${SERIES} failed.`)
  await page.find('Deploy')
  expect(countToasts()).toBe(1)
})

test('a cancelled install shows no failure', async () => {
  const { page } = await deployHalfway()
  const [command] = await XboxProxy.xboxInstaller.getReadonlyQueue()
  await XboxProxy.xboxInstaller.cancelInstallation(command!)
  await page.find('Deploy')
  expect(countToasts()).toBe(0)
})

test('a member who signs in next does not see that an install of the previous one has failed', async () => {
  const { studio, open } = await startScreenTest(room.hub)
  const openAs = (name: string) =>
    open(<p>{name}</p>, { as: studio.world.member(name), providers: [DevkitResultsProvider] })
  const appDirectory = await makeBuild('1.0.0.0', 'Harbor.xvc')
  const command = {
    deviceAddress: SERIES,
    versionLower: false,
    packageFullName: '',
    launchArgument: '',
    deploymentName: 'Harbor',
  }
  await change({ apps: [] })
  await openAs('Ada Brandt')
  const until = `${appDirectory}/gate`
  const isHalfway = await room.hold(room.xbox, { command: 'install', afterFiles: 3, until })
  await XboxProxy.xboxInstaller.enqueueInstallation({ ...command, appDirectory })
  await vi.waitFor(() => expect(isHalfway()).toBe(true), 60_000)
  const page = await openAs('Ben Castell')
  await writeFile(until, '')
  // Results are shown in order, so a failure of the first install would be visible before this one.
  const empty = await makeBuild('1.0.0.0')
  await XboxProxy.xboxInstaller.enqueueInstallation({ ...command, appDirectory: empty })
  await page.sees('XVC file not found')
  expect(countToasts()).toBe(1)
})
