import { writeFile } from 'node:fs/promises'

import { afterEach, beforeEach, expect, test, vi } from 'vitest'

import { appxManifest } from '../../../studio/sample/package-files.ts'
import { openTestRoom } from '../../../test/tools/devkits/test-room.ts'
import type { TestRoom } from '../../../test/tools/devkits/test-room.ts'
import { SAMPLE_XBOXES } from '../../../test/tools/xbox/place-game-dk.ts'
import { XboxProxy } from '../../foundation/proxies/proxies.ts'
import { InstallationEngineContext } from '../../installation/engine.ts'
import { makeKnown } from '../../installation/samples/make-known.ts'
import { makeStandInEngine } from '../../installation/samples/stand-in-engine.ts'
import { startScreenTest } from '../../page-shell/testing/screen-test.tsx'
import { findAll } from '../../widgets/testing.tsx'
import { DevkitResultsProvider } from '../devkits.tsx'
import { XboxCardPart } from './card-part.tsx'

const [series, xboxOne] = SAMPLE_XBOXES as [(typeof SAMPLE_XBOXES)[0], (typeof SAMPLE_XBOXES)[0]]
const SERIES = series.address
const { xboxManager } = XboxProxy

let room: TestRoom
beforeEach(async () => {
  for (const method of ['error', 'log'] as const) vi.spyOn(console, method).mockImplementation(() => {})
  room = await openTestRoom()
})
afterEach(async () => {
  vi.restoreAllMocks()
  await room.close()
})

/** A build of the game that already runs on the sample devkit, there in version 2.4. */
async function makeBuild(version: string, ...files: string[]): Promise<string> {
  const folder = await room.makeBuild(...files)
  await writeFile(`${folder}/appxmanifest.xml`, appxManifest('Harbor', version))
  return folder
}

async function openCard(folder: string, { hasDefault = true } = {}) {
  const { studio, open } = await startScreenTest(room.hub)
  if (hasDefault) {
    await xboxManager.addDevice({ address: SERIES, deviceName: 'Pier desk', consoleType: 'xsx' })
    await xboxManager.updateXSXDefaultDevice({ address: SERIES })
  }
  const { installation } = makeKnown({ target: 'xsx::x64', state: 'ready' })
  const card = (
    <InstallationEngineContext value={makeStandInEngine().engine}>
      <XboxCardPart
        installation={{ ...installation, current: { ...installation.current!, folder } }}
        launchArguments={{ text: '-log', from: 'track' }}
      />
    </InstallationEngineContext>
  )
  const ada = studio.world.member('Ada Brandt', 'admin')
  return { page: await open(card, { as: ada, providers: [DevkitResultsProvider] }), installation }
}

const change = (changes: Partial<typeof series>) => room.xbox.plug({ ...series, ...changes })

test('a game is stopped from its card, and an older build takes its place', async () => {
  const { page } = await openCard(await makeBuild('1.0.0.0', 'Harbor.xvc'))
  await page.sees(`Playing ${SERIES}`)
  await page.press('Stop')
  await page.sees(`Stopping ${SERIES}`)
  await page.press('Deploy')
  await vi.waitFor(async () => {
    const [devkit] = await room.xbox.devkits()
    expect(devkit?.apps).toEqual([{ name: 'Harbor', version: '1.0.0.0' }])
  }, 60_000)
  await page.find('Deploy')
})

test('members choose the default devkit of the type that the build is for', async () => {
  await change({ apps: [] })
  const { page } = await openCard(await makeBuild('1.0.0.0', 'Harbor.xvc'), { hasDefault: false })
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
])('a deploy fails with %s, and the member is told why once', async (_, { files, isGone }, said) => {
  await change({ apps: [] })
  const { page, installation } = await openCard(await makeBuild('1.0.0.0', ...(files ?? ['Harbor.xvc'])))
  await page.find('Deploy')
  if (isGone) await room.xbox.unplug(SERIES)
  await page.press('Deploy')
  await page.sees(`Deploying ${installation.gameInfo.game.name} to ${SERIES} ${said}`)
  await page.find('Deploy')
  expect(findAll('[class*=toastNotificationMessage]')).toHaveLength(1)
})
