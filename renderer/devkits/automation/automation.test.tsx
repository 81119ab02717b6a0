import { focusManager } from '@tanstack/react-query'
import { expect, test, vi } from 'vitest'

import type { BuildTarget } from '../../../shared/api/builds/build-target.ts'
import { BuildTargetHelper } from '../../../shared/api/builds/build-target.ts'
import { THIS_MEMBER } from '../../../test/tools/playstation/console.ts'
import { SAMPLE_XBOXES } from '../../../test/tools/xbox/place-game-dk.ts'
import {
  IosManagerProxy,
  smartBuildControlBindingProxy,
  stateManagerRendererProxy,
  XboxProxy,
} from '../../foundation/proxies/proxies.ts'
import {
  autoDeployPlayEvents,
  makeWish,
  TrackInstallationAutomationPersistorProvider,
  TrackWishDialog,
  useAutomationTrackPersistor,
} from '../../installation-orchestration/automation/automation.ts'
import type { TrackAutomation } from '../../installation-orchestration/automation/automation.ts'
import { ownWindow, WindowStateProvider } from '../../foundation/state/state.ts'
import { startScreenTest } from '../../page-shell/testing/screen-test.tsx'
import { findAll } from '../../widgets/testing.tsx'
import { devkits } from '../devkits.tsx'
import { chooseForDevice, eachInTestRoom, room } from '../testing/test-room.tsx'
import { AutoDeploy } from './auto-deploy.tsx'

eachInTestRoom()

const [LEFT, RIGHT, WINDOW, BOOTH] = ['192.0.2.40', '192.0.2.41', '192.0.2.42', '192.0.2.45'] as const
const XBOX = '10.20.0.51'
const PHONE = '00008110-000A2D3C1E90801E'

const providers = [WindowStateProvider, TrackInstallationAutomationPersistorProvider]

const to = (platformName: string, devkitAddress: string, more: Partial<TrackAutomation> = {}) =>
  ({
    ...makeWish(platformName),
    autoDeploy: true,
    autoPlay: true,
    devkitAddress,
    devkitName: '',
    ...more,
  }) as TrackAutomation

type Wishes = Record<string, TrackAutomation>

const key = ['track-installation-automation']

/** Starts the page for a member with these settings for automatic deploys, by track id. */
async function start(wishes: Wishes) {
  const main = await startScreenTest(room.hub)
  const ada = main.studio.world.member('Ada Brandt', 'admin')
  await stateManagerRendererProxy.savePersistentNamedStateAsync({
    key,
    data: JSON.stringify({ [ada.userId]: wishes }),
  })
  async function findWishes(): Promise<Wishes> {
    const stored = await stateManagerRendererProxy.loadPersistentNamedState({ key })
    return JSON.parse((stored as { right: string }).right)[ada.userId]
  }
  return { ...main, ada, findWishes }
}

async function openForm(platformName: string, others: Wishes = {}) {
  const { open, ada, findWishes } = await start(others)
  const element = <TrackWishDialog trackId="nightly" platformName={platformName} onClose={() => {}} />
  const page = await open([{ routes: [{ path: '*', element }] }, devkits], { as: ada, providers })
  const isSaved = (wish: Partial<TrackAutomation>) =>
    vi.waitFor(async () => expect((await findWishes())['nightly']).toMatchObject(wish), 60_000)
  return { page, isSaved }
}

const radioOf = (address: string) =>
  vi.waitFor(() => {
    const row = findAll('tbody tr').find(({ textContent }) => textContent.includes(address))
    return row?.querySelector<HTMLButtonElement>('[role=radio]') ?? expect.fail(`${address} is not listed`)
  }, 60_000)

const check = (name: string) =>
  vi.waitFor(() => findAll('[role=checkbox]:not([disabled])', name)[0]!.click(), 60_000)

test('a devkit can be used by only one track, and the first click on another devkit clears the choice', async () => {
  const { page, isSaved } = await openForm('ps5', { lab: to('ps5', RIGHT) })
  await check('Auto Update')
  await check('Auto Deploy and Play')
  await page.sees(`${RIGHT} (Used)`)
  expect((await radioOf(RIGHT)).disabled).toBe(true)
  const isChosen = async (address: string, state: boolean) =>
    vi.waitFor(
      async () => expect((await radioOf(address)).getAttribute('aria-checked')).toBe(String(state)),
      60_000,
    )
  ;(await radioOf(LEFT)).click()
  await isChosen(LEFT, true)
  ;(await radioOf(WINDOW)).click()
  await isChosen(LEFT, false)
  ;(await radioOf(WINDOW)).click()
  await isChosen(WINDOW, true)
  await page.press('Save Changes')
  await isSaved(to('ps5', WINDOW))
})

test('an iOS device is stored with its name, and games are not started on it', async () => {
  const { page, isSaved } = await openForm('ios')
  await check('Auto Update')
  await check('Auto Deploy')
  ;(await radioOf(PHONE)).click()
  await page.press('Save Changes')
  await isSaved({ devkitName: 'QA phone 2', autoPlay: false })
})

test('an Xbox track lists only consoles of its type', async () => {
  const { page } = await openForm('xboxonegdk')
  await XboxProxy.xboxManager.addDevice({ address: XBOX, deviceName: '', consoleType: 'xsx' })
  await check('Auto Update')
  await check('Auto Deploy and Play')
  await page.sees('No Devkit')
})

test('an Xbox that is removed gets no more automatic deploys', async () => {
  // Not the default console of the tools, which is added automatically.
  const { address } = SAMPLE_XBOXES[1]!
  const { studio, open, ada, findWishes } = await start({
    nightly: to('xboxonegdk', address),
    debug: to('ps5', LEFT),
  })
  await XboxProxy.xboxManager.addDevice({ address, deviceName: '', consoleType: 'xboxonegdk' })
  const at = `/games/${studio.world.game('Comet').id}/devices/xboxManager`
  await open(devkits, { as: ada, at, providers })
  await chooseForDevice(address, 'Remove Device')
  await vi.waitFor(async () => expect(Object.keys(await findWishes())).toEqual(['debug']), 60_000)
})

/** Any page of a game. Its text shows when the member's settings are loaded. */
const GamePage = () => (
  <p>{`wishes for ${Object.keys(useAutomationTrackPersistor()?.trackInstallationAutomationConfigsMap ?? {}).join()}`}</p>
)

async function openChannel(wish: TrackAutomation, area = 'channels/discover') {
  const { studio, open, ada } = await start({ nightly: wish })
  const game = studio.world.game('Comet')
  const at = `/games/${game.id}/${area}`
  const feature = { gameRoutes: [{ path: '*', Component: GamePage }], gameWorkers: [AutoDeploy] }
  const page = await open(feature, { as: ada, at, providers })
  await page.sees('wishes for nightly')

  /** Emits the events of an automatic update. */
  async function arrive(target: BuildTarget, launchArgument: string, ...files: string[]): Promise<void> {
    const build = { gameId: game.id, gameVersionId: '1', buildId: 'new', target }
    await smartBuildControlBindingProxy.add({
      ...build,
      id: 'new',
      track: null,
      buildName: 'new',
      pathStaging: await room.makeBuild(...files),
      downloaded: true,
      staged: true,
      broken: false,
      paused: false,
      operationId: null,
      latestDownloadDate: 0,
      progress: null,
    })
    autoDeployPlayEvents.emit('installation', {
      label: 'Comet version 1',
      track: { id: 'nightly', name: 'Nightly', launch_argument: launchArgument } as never,
      gameInfo: { game: { id: game.id, name: 'Comet' }, namespace: studio.world.namespace },
      binding: {
        controlId: 'new',
        criteria: { ...build, installationDate: 0, base: { type: 'smartbuild' } },
      },
      target: BuildTargetHelper.toPlatformArch(target),
    })
  }
  return { page, arrive }
}

test('a new build goes to a PS5 that was not added here, even while the window is hidden, and starts with the track’s arguments', async () => {
  const { arrive } = await openChannel(to('ps5', BOOTH))
  await ownWindow.hide()
  await vi.waitFor(() => expect(focusManager.isFocused()).toBe(false))
  await arrive('ps5::x64', '-log', 'Comet.pkg')
  const run = ['run', `/target:${BOOTH}`, '/app', expect.any(String), '-log']
  await vi.waitFor(async () => expect(await room.ps5.runs()).toContainEqual(run), 60_000)
  const booth = (await room.ps5.devkits()).find(({ address }) => address === BOOTH)
  expect(booth).toMatchObject({ isListed: true, holder: THIS_MEMBER })
})

test('a new build goes to an Xbox with the member’s own arguments', async () => {
  const { arrive } = await openChannel(to('xsx', XBOX, { launchArgument: '-mine' }))
  const heard: (string | undefined)[] = []
  const stop = XboxProxy.xboxInstaller.enqueuePub(({ launchArgument }) => heard.push(launchArgument))
  await arrive('xsx::x64', '-log', 'Comet.xvc')
  await vi.waitFor(() => expect(heard).toEqual(['-mine']), 60_000)
  stop()
})

test('a new build goes to a phone', async () => {
  const { arrive } = await openChannel(to('ios', PHONE, { autoPlay: false }))
  await arrive('ios::arm64', '', 'Comet.ipa')
  const hasArrived = async () => {
    const phone = (await room.ios.devkits()).find(({ address }) => address === PHONE)
    expect(phone?.packages).toHaveLength(1)
  }
  await vi.waitFor(hasArrived, 60_000)
})

test('without the tools the member learns that a new build was not deployed', async () => {
  room.hub.env['SCE_ROOT_DIR'] = ''
  const { page, arrive } = await openChannel(to('ps4', '192.0.2.47'))
  await arrive('ps4::x64', '', 'Comet.pkg')
  await page.sees('The new build of Nightly could not be sent to 192.0.2.47')
})

test.each([
  ['while no page of a channel is open', 'versions', to('ios', PHONE)],
  ['without a devkit', 'channels', makeWish('ios')],
])('nothing is deployed %s', async (_when, area, wish) => {
  const { arrive } = await openChannel(wish, area)
  await arrive('ios::arm64', '', 'Comet.ipa')
  // By then, a deploy would have started.
  await IosManagerProxy.common.getListDevkitTarget()
  expect((await room.ios.runs()).filter(([command]) => command === 'install')).toEqual([])
  expect(document.body.textContent).not.toContain('could not be sent')
})
