import { writeFile } from 'node:fs/promises'

import { Activity, useState } from 'react'
import { expect, test, vi } from 'vitest'

import { addDevice, addDeviceGroup, registryOf } from '../../../studio/services/devices.ts'
import { platformOf } from '../../../studio/world/platforms.ts'
import type { World } from '../../../studio/world/world.ts'
import { PS5Proxy } from '../../foundation/proxies/proxies.ts'
import { makeKnown } from '../../installation/samples/make-known.ts'
import { shortenPauses, startScreenTest } from '../../page-shell/testing/screen-test.tsx'
import { findAll } from '../../widgets/testing.tsx'
import { DevkitResultsProvider } from '../devkits.tsx'
import { PS5CardPart } from '../ps5/card-part.tsx'
import { eachInTestRoom, room } from '../testing/test-room.tsx'
import { AssignDeviceDialog } from './assign-device-dialog.tsx'

const [LEFT, RIGHT, BOOTH] = ['192.0.2.40', '192.0.2.41', '192.0.2.45'] as const

eachInTestRoom()

async function openCard(fill: (world: World) => unknown) {
  const env = { ...room.hub.env, KELVO_HUB_ENABLE_FEATURE_MULTIPLE_DEVICE: 'true' }
  const { studio, open } = await startScreenTest({ ...room.hub, env })
  const ada = studio.world.member('Ada Brandt', 'admin')
  fill(studio.world)
  const { installation } = makeKnown({ track: 'Debug', target: 'ps5::x64', state: 'ready' })
  const ownTrack = { ...installation.track!, platform_id: platformOf('ps5').id }
  const current = { ...installation.current!, folder: await room.makeBuild('Comet.pkg') }
  function Channel({ trackId }: { trackId: string }) {
    const [isAssigning, setIsAssigning] = useState(false)
    const [isOnline, setIsOnline] = useState(true)
    const track = { ...ownTrack, id: trackId }
    const ofTrack = { ...installation, track, current }
    return (
      <>
        {/* While there is no network, the page hides everything. */}
        <Activity mode={isOnline ? 'visible' : 'hidden'}>
          <PS5CardPart installation={ofTrack} launchArguments={{ text: '', from: 'track' }} />
        </Activity>
        <button type="button" onClick={() => setIsOnline(!isOnline)}>
          Network
        </button>
        <button type="button" onClick={() => setIsAssigning(true)}>
          Assign
        </button>
        {isAssigning && (
          <AssignDeviceDialog
            track={track}
            installation={ofTrack}
            trackForceUpdate={() => {}}
            onClose={() => setIsAssigning(false)}
          />
        )}
      </>
    )
  }
  const load = (trackId = ownTrack.id) =>
    open(<Channel trackId={trackId} />, { as: ada, providers: [DevkitResultsProvider] })
  const page = await load()
  return { page, load, studio, appDirectory: current.folder, trackId: ownTrack.id }
}

type Registry = ReturnType<typeof registryOf>
type Page = Awaited<ReturnType<typeof openCard>>['page']

const addPS5 = (world: World, name: string, address: string) =>
  addDevice(world, name, { platform: 'ps5', address })

const inDialog = { inDialog: true }

/** Chooses a row in the open dialog. */
const pick = (name: string) =>
  vi.waitFor(() => {
    const rows = findAll('[role=dialog] [role=button]')
    rows.find(({ textContent }) => textContent.includes(name))!.click()
  }, 60_000)

async function deployToSoak(page: Page, button = 'Deploy'): Promise<void> {
  await page.press(button)
  await page.press('Device group')
  await pick('Soak')
  await page.press('Yes')
}

/** Pauses the next install halfway, until the returned function is called. */
async function holdNextInstall(): Promise<() => Promise<void>> {
  const gate = `${await room.makeBuild()}/gate`
  await room.ps5.order({ command: 'package install', afterFiles: 5, until: gate })
  return () => writeFile(gate, '')
}

const rowsOf = (dialog: string) =>
  findAll('[role=dialog]')
    .filter(({ textContent }) => textContent.includes(dialog))
    .flatMap((found) => [...found.querySelectorAll('tr')].map(({ textContent }) => textContent))

const installsOf = async () => {
  const runs = await room.ps5.runs()
  return runs.filter(([, topic, verb]) => topic === 'package' && verb === 'install').map((run) => run.at(-1))
}

test('a build goes to the devkits of a group one after the other, and each of them can be skipped or cancelled', async () => {
  const { page } = await openCard((world) => {
    const devices = [
      addPS5(world, 'Left', LEFT),
      addDevice(world, 'Phone', { platform: 'android', address: '192.0.2.99' }),
      addPS5(world, 'Right', RIGHT),
      addPS5(world, 'Nowhere', '--all'),
      addPS5(world, 'Booth', BOOTH),
    ]
    addDeviceGroup(world, 'Soak', devices)
  })
  // Makes sure that the cancel ends before the test does.
  shortenPauses(2000)
  const letGoOn = await holdNextInstall()
  await deployToSoak(page)
  await page.sees('Nowhere: --all is not an address')
  await page.sees('Deploying (1/3)')
  await page.press('Show details')
  await vi.waitFor(() =>
    expect(rowsOf('Deployment progress')).toEqual(['LeftCancel', 'RightQueuedSkip', 'BoothQueuedSkip']),
  )
  await page.press('Skip', inDialog)
  await page.sees('Deploying (2/3)')

  await page.press('Cancel', inDialog)
  await page.sees('You are about to cancel deployment to “Left”.')
  await page.press('Yes', inDialog)
  await vi.waitFor(async () => expect((await room.ps5.devkits())[0]!.holder).toBeUndefined(), 60_000)
  await letGoOn()
  await page.sees('Success')
  expect(rowsOf('Deployment progress')).toEqual(['LeftCancelled', 'RightSkipped', 'BoothSuccess'])
  expect(await installsOf()).toEqual([`/target:${LEFT}`, `/target:${BOOTH}`])
  await page.seesNot('PS5 game deployment failed')
  await page.press('Close')
  await page.find('Deploy')
})

test('the details of a deploy that another card has started close when it ends', async () => {
  const { page, load } = await openCard((world) =>
    addDeviceGroup(world, 'Soak', [addPS5(world, 'Booth', BOOTH)]),
  )
  const letGoOn = await holdNextInstall()
  await deployToSoak(page)
  await page.find('Cancel all')
  await load('other')
  await page.press('Show details')
  await vi.waitFor(() => expect(rowsOf('Deployment progress')).toEqual(['BoothCancel']), 60_000)
  await letGoOn()
  await page.seesNot('Deployment progress')
  await page.find('Deploy')
})

test.each([
  ['the card that has sent them', undefined],
  ['the card of another track with the same build', 'other'],
])('all deploys of a group are cancelled at once from %s', async (_, trackId) => {
  const { page, load } = await openCard((world) =>
    addDeviceGroup(world, 'Soak', [addPS5(world, 'Left', LEFT), addPS5(world, 'Booth', BOOTH)]),
  )
  // The tool does not notice that the devkit was disconnected.
  shortenPauses(2000)
  await room.ps5.order({ command: 'package install', afterFiles: 5, end: 'waits' })
  await deployToSoak(page)
  await page.find('Cancel all')
  await load(trackId)
  await page.sees('Deploying (1/2)')
  await page.press('Cancel all')
  await page.sees('deployment to device group “Soak”')
  await page.press('Yes')
  await page.find('Deploy')
  expect(await installsOf()).toEqual([`/target:${LEFT}`])
})

test('the default device of a track is used until the studio removes it', async () => {
  const { page, studio } = await openCard((world) => {
    addPS5(world, 'Left', LEFT)
    addDeviceGroup(world, 'Phones', [addDevice(world, 'Phone', { platform: 'android', address: 'x' })])
  })
  await page.press('Assign')
  await page.press('Device group')
  await pick('Phones')
  await page.sees('No device on this group')
  await page.press('Device')
  await pick('Left')
  await page.press('Yes')
  await page.seesNot('Assign Device for')
  await page.press('Deploy')
  await page.sees(`PS5 deployment successful: Ferrow Isle to ${LEFT}`)
  studio.faults.next('GET */devices/*', { status: 404 })
  await page.press('Deploy')
  await page.sees('“Left” is no longer registered')
  expect(await installsOf()).toEqual([`/target:${LEFT}`])
})

test.each([
  [
    'a device whose address a colleague has changed',
    'Device',
    'Left',
    ({ devices }: Registry) => (devices[0]!.ip_address = BOOTH),
  ],
  [
    'a group from which a colleague has taken a devkit',
    'Device group',
    'Soak',
    ({ groups }: Registry) => groups[0]!.memberIds.shift(),
  ],
])("a deploy uses the studio's current data of %s", async (_, type, name, change) => {
  const { page, studio } = await openCard((world) =>
    addDeviceGroup(world, 'Soak', [addPS5(world, 'Left', LEFT), addPS5(world, 'Booth', BOOTH)]),
  )
  await page.press('Deploy')
  await page.press(type)
  await pick(name)
  await page.sees(`Deploy to “${name}”?`)
  change(registryOf(studio.world))
  await page.press('Yes')
  await page.sees(`PS5 deployment successful: Ferrow Isle to ${BOOTH}`)
  await page.find('Deploy')
  expect(await installsOf()).toEqual([`/target:${BOOTH}`])
})

test('a build goes to the assigned device only once, even if the network fails while the studio is asked', async () => {
  const { page, studio } = await openCard((world) => addPS5(world, 'Left', LEFT))
  await page.press('Assign')
  await pick('Left')
  await page.press('Yes')
  await page.seesNot('Assign Device for')
  const { promise: answer, resolve } = Promise.withResolvers<void>()
  studio.faults.every('GET */devices*', { until: answer })
  await page.press('Deploy')
  await page.sees('Deploying')
  await page.press('Network')
  await vi.waitFor(async () => expect(await installsOf()).toHaveLength(1), 60_000)
  resolve()
  await page.press('Network')
  await page.find('Deploy')
  expect(await installsOf()).toEqual([`/target:${LEFT}`])
})

test('while the studio is down, a build goes to the devkits that the dialog has shown for the group', async () => {
  const { page, studio } = await openCard((world) =>
    addDeviceGroup(world, 'Soak', [addPS5(world, 'Left', LEFT), addPS5(world, 'Booth', BOOTH)]),
  )
  await page.press('Deploy')
  await page.press('Device group')
  await pick('Soak')
  studio.faults.every('*', { status: 503 })
  await page.press('Yes')
  await page.sees(`PS5 deployment successful: Ferrow Isle to ${BOOTH}`)
  await page.find('Deploy')
  expect(await installsOf()).toEqual([`/target:${LEFT}`, `/target:${BOOTH}`])
})

test('no state of a devkit is shown before the tools have answered', async () => {
  const gates = `${await room.makeBuild()}/gate`
  await room.ps5.order({ command: 'target list', until: `${gates} list` })
  await room.ps5.order({ command: 'target info', until: `${gates} info` })
  // Must be a devkit that no other test has used, since the page remembers their versions.
  const NEW = '192.0.2.90'
  const others = await room.ps5.devkits()
  await room.ps5.plug({ ...others[0]!, address: NEW })
  for (const { address } of others) await room.ps5.unplug(address)
  const { page } = await openCard((world) => addPS5(world, 'New', NEW))
  // The list waits for the versions, but only for a short time.
  shortenPauses(6000, 3000)
  const seesRow = (text: string) =>
    vi.waitFor(() => {
      const rows = findAll('[role=dialog] [role=button]').map(({ textContent }) => textContent)
      expect(rows).toContain(text)
    }, 60_000)
  await page.press('Assign')
  await seesRow(`${NEW}New`)
  await writeFile(`${gates} list`, '')
  await seesRow(`${NEW}NewOnline`)
  await writeFile(`${gates} info`, '')
  await seesRow(`${NEW}NewSDK Version: 10.00.00.40Online`)
})

test.each([
  ['while the tools try to reach it', () => room.ps5.order({ command: 'target add', end: 'hangs' })],
  ['without the tools', () => (room.hub.env['SCE_ROOT_DIR'] = '')],
])('a device counts as offline %s', async (_when, prepare) => {
  shortenPauses(10_000, 10_000)
  await prepare()
  const { page } = await openCard((world) => addPS5(world, 'Booth', BOOTH))
  await page.press('Assign')
  await page.sees('There is no SDK yetOffline')
})

test('a devkit that this machine cannot reach does not delay the others of its group', async () => {
  const { page } = await openCard((world) =>
    addDeviceGroup(world, 'Soak', [addPS5(world, 'Booth', BOOTH), addPS5(world, 'Left', LEFT)]),
  )
  // The dialog tries to add this devkit as well.
  for (const _ of ['dialog', 'deploy']) await room.ps5.order({ command: 'target add', end: 'hangs' })
  await deployToSoak(page)
  await vi.waitFor(
    async () => expect(await installsOf()).toEqual([`/target:${LEFT}`, `/target:${BOOTH}`]),
    60_000,
  )
  await page.find('Deploy')
})

test('a group gets builds only on devkits of the right platform, and each deploy shows only its own devkits', async () => {
  const { page } = await openCard((world) => {
    addPS5(world, 'Left', LEFT)
    const phone = addDevice(world, 'Phone', { platform: 'android', address: '192.0.2.99' })
    addDeviceGroup(world, 'Soak', [phone, addPS5(world, 'Booth', BOOTH)])
  })
  await page.press('Assign')
  await pick('Left')
  await page.press('Yes')
  await page.press('Deploy')
  await page.sees(`PS5 deployment successful: Ferrow Isle to ${LEFT}`)

  const letGoOn = await holdNextInstall()
  await deployToSoak(page, 'Deploy to ...')
  await page.press('Show details')
  await vi.waitFor(() => expect(rowsOf('Deployment progress')).toEqual(['BoothCancel']), 60_000)
  await letGoOn()
  await page.sees('Success')
  await page.press('Close')

  await page.press('Assign')
  await page.press('Device group')
  await pick('Soak')
  await page.press('Yes')
  await page.seesNot('Assign Device for')
  await page.press('Deploy')
  await vi.waitFor(async () => expect(await installsOf()).toHaveLength(3), 60_000)
  await page.find('Deploy')
  expect(await installsOf()).toEqual([LEFT, BOOTH, BOOTH].map((address) => `/target:${address}`))
})

test('a question about a deploy that has ended does not reappear with the next deploy', async () => {
  const { page } = await openCard((world) => addDeviceGroup(world, 'Soak', [addPS5(world, 'Booth', BOOTH)]))
  async function begin(): Promise<() => Promise<void>> {
    const letGoOn = await holdNextInstall()
    await deployToSoak(page)
    await page.find('Cancel all')
    return letGoOn
  }
  const end = await begin()
  await page.press('Cancel all')
  await page.sees('You are about to cancel')
  await end()
  await page.seesNot('You are about to cancel')
  await page.find('Deploy')
  const endAgain = await begin()
  expect(document.body.textContent).not.toContain('You are about to cancel')
  await endAgain()
  await page.find('Deploy')
})

test('a page that has reloaded can cancel a deploy whose tool reports nothing', async () => {
  const { page, load, appDirectory, trackId } = await openCard(() => {})
  await page.find('Deploy')
  await room.ps5.order({ command: 'package install', afterFiles: 5, end: 'waits' })
  shortenPauses(2000)
  await PS5Proxy.installer.enqueue({
    hostName: LEFT,
    appDirectory,
    additionalData: { gameName: 'Comet', trackId },
  })
  await page.find('Cancel')
  await load()
  await page.press('Cancel')
  await page.press('Yes')
  await page.find('Deploy')
})

test('cancelling an automatic deploy shows no failure', async () => {
  const { page, appDirectory, trackId } = await openCard(() => {})
  await page.find('Deploy')
  await room.ps5.order({ command: 'package install', afterFiles: 5, end: 'waits' })
  shortenPauses(2000)
  const additionalData = { gameName: 'Comet', trackId }
  await PS5Proxy.installer.enqueue({ hostName: LEFT, appDirectory, additionalData })
  await page.press('Cancel')
  await page.sees(`You are about to cancel deployment to “${LEFT}”.`)
  await page.press('Yes')
  await page.find('Deploy')
  // Results are shown in order, so a failure of the earlier deploy would be visible by now.
  await PS5Proxy.installer.enqueue({ hostName: LEFT, appDirectory, additionalData })
  await page.sees('PS5 deployment successful')
  expect(document.body.textContent).not.toContain('PS5 game deployment failed')
})
