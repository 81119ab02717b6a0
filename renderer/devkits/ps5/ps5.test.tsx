import { writeFile } from 'node:fs/promises'

import { expect, onTestFinished, test, vi } from 'vitest'

import { DAY_MS } from '../../../shared/core/clock.ts'
import { addDevice, addDeviceGroup } from '../../../studio/services/devices.ts'
import type { World } from '../../../studio/world/world.ts'
import { makeSampleDeployNotice } from '../../../test/harness/tell-news.ts'
import { THIS_MEMBER } from '../../../test/tools/playstation/console.ts'
import { ToastNotificationEvents } from '../../foundation/overlay/overlay.ts'
import { PS5Proxy } from '../../foundation/proxies/proxies.ts'
import { shortenPauses, startScreenTest } from '../../page-shell/testing/screen-test.tsx'
import { findAll } from '../../widgets/testing.tsx'
import { DevkitResultsProvider, devkits } from '../devkits.tsx'
import { chooseForDevice, deviceShows, eachInTestRoom, room } from '../testing/test-room.tsx'

const [LEFT, RIGHT, BOOTH] = ['192.0.2.40', '192.0.2.41', '192.0.2.45'] as const

eachInTestRoom()

interface Opening {
  hasTools?: boolean
  /** Registers devices with the studio. They are shown only if builds can go to several devkits at once. */
  register?: (world: World) => void
}

async function openDevices({ hasTools = true, register }: Opening = {}) {
  const env = {
    ...(hasTools && room.hub.env),
    KELVO_HUB_ENABLE_FEATURE_MULTIPLE_DEVICE: String(register !== undefined),
  }
  const { studio, open } = await startScreenTest({ ...(hasTools && room.hub), env })
  const ada = studio.world.member('Ada Brandt', 'admin')
  register?.(studio.world)
  const game = studio.world.game('Comet')
  const at = `/games/${game.id}/devices/ps5Manager`
  const page = await open(devkits, { as: ada, at, providers: [DevkitResultsProvider] })
  return { page, game, world: studio.world }
}

const stateOf = async (address: string) =>
  (await room.ps5.devkits()).find((devkit) => devkit.address === address)!

test('members see the state of each devkit, and must confirm before they take one from a colleague', async () => {
  const { page } = await openDevices()
  await deviceShows(LEFT, 'ConnectedDefault')
  await deviceShows(RIGHT, 'Not Connected')
  await chooseForDevice(RIGHT, 'Connect')
  await page.sees(`Target ${RIGHT} is connected by another user.`)
  await page.press('Cancel')
  expect(await stateOf(RIGHT)).toMatchObject({ holder: 'mina@PAINTING-2' })
  await chooseForDevice(RIGHT, 'Connect')
  await page.press('Connect')
  await deviceShows(RIGHT, 'Connected')
  expect(await stateOf(RIGHT)).toMatchObject({ holder: THIS_MEMBER })
  await chooseForDevice(RIGHT, 'Set Default')
  await deviceShows(RIGHT, 'Default')
  await chooseForDevice(RIGHT, 'Remove Device')
  await page.seesNot(RIGHT)
})

test('a devkit is added by its address, and an invalid address is reported at once', async () => {
  const { page } = await openDevices()
  await page.sees('Test room, left')
  await page.press('Add New Devkit')
  for (const [typed, said] of [
    [LEFT, `${LEFT} is already registered`],
    ['--all', '--all is not an address'],
    ['10.0.0.9\n', 'Could not connect to the target 10.0.0.9.'],
  ] as const) {
    await page.types('IP Address*', typed)
    await page.sees(said)
  }
  await page.types('IP Address*', `  ${BOOTH} \n`)
  await page.sees('Sound booth')
  expect(await stateOf(BOOTH)).toMatchObject({ isListed: true })
})

test('a devkit that is being added stays visible when the dialog is closed, and a failure is still shown', async () => {
  const { page } = await openDevices()
  await page.sees('Test room, left')
  const gate = `${await room.makeBuild()}/gate`
  await room.ps5.order({ command: 'target add', printError: 'The devkit is asleep', until: gate, end: 1 })
  await page.press('Add New Devkit')
  await page.types('IP Address*', `${BOOTH}\n`)
  await page.sees('Adding 1 devices')
  await page.press('Close')
  await page.seesNot('IP Address*')
  await page.sees('Adding 1 devices')
  await writeFile(gate, '')
  await page.sees('The devkit is asleep')
  await page.seesNot('Adding 1 devices')
})

test('without the tools the page explains what to install', async () => {
  const { page } = await openDevices({ hasTools: false })
  await page.sees('PS5 Target manager and publishing tools are not available on this computer.')
  await page.sees('Make sure both are installed correctly and then restart Kelvo Hub')
})

/** Adds a registered device or group to this machine. */
const add = async (name: string) =>
  vi.waitFor(() => {
    const row = findAll('tr').find(({ textContent }) => textContent.includes(name))
    const buttons = [...row!.querySelectorAll('button')]
    buttons.find(({ textContent }) => textContent === 'Add to local')!.click()
  }, 60_000)

test('an unreachable devkit does not prevent the others of its group from being added', async () => {
  const { page } = await openDevices({
    register: (world) =>
      addDeviceGroup(
        world,
        'Night soak',
        ['192.0.2.46', BOOTH].map((address) => addDevice(world, address, { platform: 'ps5', address })),
      ),
  })
  await add('Night soak')
  await page.sees('Could not connect to the target 192.0.2.46.')
  await deviceShows('Sound booth', BOOTH)
})

test('registered devices can be added to this machine, alone or with their group', async () => {
  const { page } = await openDevices({
    register(world) {
      const members = (
        [
          ['ps5', LEFT],
          ['ps5', BOOTH],
          ['ps4', '192.0.2.47'],
        ] as const
      ).map(([platform, address]) => addDevice(world, `At ${address}`, { platform, address }))
      addDeviceGroup(world, 'Night soak', members)
      addDeviceGroup(world, 'Old consoles', members.slice(2))
      addDevice(world, 'Nowhere', { platform: 'ps5', address: '--all' })
    },
  })
  await add('Old consoles')
  await deviceShows('Old consoles', '(0/1)')
  await add('Nowhere')
  await page.sees('--all is not an address')
  expect(document.body.textContent).not.toContain('Device added')
  await add('Night soak')
  await page.sees('Device added')
  await deviceShows(BOOTH, 'Sound booth')
  await page.sees('(1/3)')
  expect((await room.ps5.runs()).filter(([, , verb]) => verb === 'add')).toEqual([
    ['ctrl', 'target', 'add', BOOTH],
  ])
  await chooseForDevice('Night soak', 'Remove')
  await page.seesNot('(1/3)')
})

test('a devkit that does not report its version does not delay the others', async () => {
  shortenPauses(3000)
  const gate = `${await room.makeBuild()}/gate`
  await room.ps5.order({ command: 'target info', until: gate })
  await openDevices()
  await deviceShows(LEFT, 'Connected')
  await writeFile(gate, '')
  for (const address of [LEFT, RIGHT]) await deviceShows(address, 'SDK Version: 10.00.00.40')
})

test('a list that cannot be read can be requested again', async () => {
  await room.ps5.order({ command: 'target list', printError: 'The server is restarting', end: 1 })
  const { page } = await openDevices()
  await page.sees('The server is restarting')
  const gate = `${await room.makeBuild()}/gate`
  await room.ps5.order({ command: 'target list', until: gate })
  await page.press('Refresh')
  await page.seesNot('The server is restarting')
  await writeFile(gate, '')
  await page.sees('Test room, left')
})

let gamesNamed = 0
/** Each try of a test needs its own name, because the toasts of earlier ones may still be closing. */
const nameGame = () => `Saltmarsh ${(gamesNamed += 1)}`

/** Returns the texts of all toasts from now on. */
function hearToasts(): () => string[] {
  const told = new Map<string, unknown>()
  const stop = ToastNotificationEvents.subscribe('change', ({ id, content }) => told.set(id, content))
  onTestFinished(stop)
  return () => [...told.values()].map(String)
}

test('the result of a deploy is shown on every page, unless the member has cancelled it', async () => {
  const gameName = nameGame()
  const told = hearToasts()
  const seenNextMorning = new Set<unknown>()
  const stop = ToastNotificationEvents.subscribe('change', ({ content, timeOut }) => {
    if (timeOut >= DAY_MS) seenNextMorning.add(content)
  })
  onTestFinished(stop)
  const { page, world, game } = await openDevices()
  await page.sees('Test room, left')
  const [empty, appDirectory] = [await room.makeBuild(), await room.makeBuild('Comet.pkg')]
  const { installer, deploys } = PS5Proxy
  const { id: trackId } = game
    .channel('Nightly')
    .track('Debug', game.version('1.0').build({ platform: 'ps5' }))
  const makeCommand = (hostName: string, folder = appDirectory) => ({
    hostName,
    appDirectory: folder,
    additionalData: { gameName, trackId },
  })
  await installer.enqueue(makeCommand(LEFT, empty))
  await page.sees(`PS5 game deployment failed: ${gameName} in ${empty} has no .pkg file`)
  await installer.enqueue(makeCommand(RIGHT))
  await page.sees('in use by mina@PAINTING-2')

  const isUnderWay = await room.hold(room.ps5, { command: 'package install', end: 'waits' })
  const [entry] = makeSampleDeployNotice(world, { trackId, results: { [LEFT]: 'enqueue' } }).payload
  await deploys.ps5InstallerAddDevice({ ...entry!, ...makeCommand(LEFT) })
  await installer.enqueue(makeCommand(LEFT))
  await vi.waitFor(() => expect(isUnderWay()).toBe(true), 60_000)
  await deploys.ps5InstallerUpdateDeviceStatus({ ...makeCommand(LEFT), status: 'cancelled' })
  await installer.cancel(makeCommand(LEFT))
  await vi.waitFor(async () => expect(await installer.getInstallingCommand()).toBeNull(), 60_000)
  await installer.enqueue(makeCommand(LEFT))
  await page.sees(`PS5 deployment successful: ${gameName} to ${LEFT}`)
  expect(told().filter((text) => text.includes(gameName))).toEqual([
    `PS5 game deployment failed: ${gameName} in ${empty} has no .pkg file`,
    `PS5 game deployment failed: Game: ${gameName} - unknown error`,
    `PS5 deployment successful: ${gameName} to ${LEFT}`,
  ])
  expect([...seenNextMorning]).toEqual([
    `PS5 game deployment failed: ${gameName} in ${empty} has no .pkg file`,
    `PS5 game deployment failed: Game: ${gameName} - unknown error`,
  ])
})

test('members learn how a game has ended, unless its player has left it or somebody has stopped it', async () => {
  const gameName = nameGame()
  const told = hearToasts()
  const { page } = await openDevices()
  await page.sees('Test room, left')
  const command = { hostName: LEFT, appDirectory: await room.makeBuild('Comet.pkg') }
  const [LEFT_BY_PLAYER, KILLED, STOPPED, LOAD_FAILED, TIMEOUT] = [0, 244, 245, 241, 243]
  for (const end of [LEFT_BY_PLAYER, KILLED, STOPPED, LOAD_FAILED, TIMEOUT]) {
    await room.ps5.order({ command: 'run', print: 'The disc image is damaged\r\n', end })
    await PS5Proxy.launcher.launch({ ...command, additionalData: { gameName } })
  }
  await page.sees('timed out')
  expect(told().filter((text) => text.includes(gameName) || text.startsWith('Explanation'))).toEqual([
    `PS5 launch: ${gameName} - load failed`,
    'Explanation: The disc image is damaged',
    `PS5 launch: ${gameName} - timed out`,
  ])
})
