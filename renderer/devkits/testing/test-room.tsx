/**
 * The set-up for the tests of all platforms: a room with devkits, and the cards that show them and their builds.
 *
 *   eachInTestRoom()
 *
 *   test('…', async () => {
 *     await openBuildCard({ Part: PS4CardPart, target: 'ps4::x64', folder: await room.makeBuild('Comet.pkg') })
 *     await room.ps4.unplug('192.0.2.47')
 *   })
 */
import type { ComponentType } from 'react'
import { afterEach, beforeEach, expect, vi } from 'vitest'

import type { BuildTarget } from '../../../shared/api/builds/build-target.ts'
import { openTestRoom } from '../../../test/tools/devkits/test-room.ts'
import type { TestRoom } from '../../../test/tools/devkits/test-room.ts'
import { InstallationEngineContext } from '../../installation/engine.ts'
import type { DevkitPartProps } from '../../installation/installation.ts'
import { makeKnown } from '../../installation/samples/make-known.ts'
import { makeStandInEngine } from '../../installation/samples/stand-in-engine.ts'
import { screen, startScreenTest } from '../../page-shell/testing/screen-test.tsx'
import { findAll } from '../../widgets/testing.tsx'
import { DevkitResultsProvider } from '../devkits.tsx'

/** The room of the running test. */
export let room: TestRoom

export function eachInTestRoom(): void {
  beforeEach(async () => {
    for (const method of ['error', 'log'] as const) vi.spyOn(console, method).mockImplementation(() => {})
    room = await openTestRoom()
  })
  afterEach(async () => {
    vi.restoreAllMocks()
    await room.close()
  })
}

/** Finds the card on the Devices page that shows this text. */
const findDeviceCard = (shown: string) =>
  vi.waitFor(() => {
    const card = findAll('article').find(({ textContent }) => textContent.includes(shown))
    if (!card) throw new Error(`No card shows ${shown}`)
    return card
  }, 60_000)

export const deviceShows = (address: string, text: string) =>
  vi.waitFor(async () => expect((await findDeviceCard(address)).textContent).toContain(text), 60_000)

/** Chooses an entry in the card's menu. */
export async function chooseForDevice(shown: string, entry: string): Promise<void> {
  const card = await findDeviceCard(shown)
  card.querySelector<HTMLElement>('[aria-haspopup=menu]')!.click()
  await screen.press(entry)
}

interface BuildCard {
  Part: ComponentType<DevkitPartProps>
  target: BuildTarget
  folder: string
  /** Runs before the page is rendered. */
  prepare?(): Promise<unknown>
}

/** Shows a platform's part in the card of an installed build. The game is "Ferrow Isle". */
export async function openBuildCard({ Part, target, folder, prepare }: BuildCard): Promise<typeof screen> {
  const { studio, open } = await startScreenTest(room.hub)
  await prepare?.()
  const { installation } = makeKnown({ target, state: 'ready' })
  const card = (
    <InstallationEngineContext value={makeStandInEngine().engine}>
      <Part
        installation={{ ...installation, current: { ...installation.current!, folder } }}
        launchArguments={{ text: '-log', from: 'track' }}
      />
    </InstallationEngineContext>
  )
  const ada = studio.world.member('Ada Brandt', 'admin')
  return open(card, { as: ada, providers: [DevkitResultsProvider] })
}
