/** Deploys from a card to devkits. */
import { writeFile } from 'node:fs/promises'
import path from 'node:path'

import { expect, onTestFinished, test, vi } from 'vitest'

import { packageFiles } from '../../studio/sample/package-files.ts'
import { addDevice, addDeviceGroup } from '../../studio/services/devices.ts'
import type { GameBuilder } from '../../studio/world/builders.ts'
import type { World } from '../../studio/world/world.ts'
import { hasBrowser } from '../harness/browser-hub.ts'
import { startHubWithDevkits } from '../harness/sample-hub.ts'
import { PATIENCE_MS } from '../patience.ts'
import type { Desk, SampleDevkit } from '../tools/devkits/desk.ts'
import { placeDiffer } from '../tools/differ/place-differ.ts'
import type { ToolOrder } from '../tools/orders.ts'
import { lateEvening, sleepUntilUpdated, updateAtNight } from './channel-steps.ts'

type SampleBuild = Parameters<GameBuilder['build']>[0]

interface Opening {
  /** Registers devkits in the studio, and turns on deploys to several of them at once. */
  register?: (world: World) => void
  /** The page's clock starts at this time, and moves only when the test moves it. */
  time?: Date
}

/** Opens a card whose build is installed but not deployed yet. */
async function openInstalled(sample: SampleBuild, { register, time }: Opening = {}) {
  const { studio, room, page, ...desk } = await startHubWithDevkits({
    fill: ({ world }) => register?.(world),
    sendsToMany: register !== undefined,
    buildVars: { PAGE_PLATFORM: sample?.platform === 'ios' ? 'darwin' : 'win32' },
  })
  onTestFinished(desk.stop)
  await placeDiffer(room.hub.libsDir)
  const ada = studio.world.member('Ada Brandt', 'admin')
  const comet = studio.world.game('Comet')
  const nightly = comet.channel('Nightly').subscribe(ada)
  const track = nightly.track('Debug', comet.build(sample))
  const button = (name: string) => page.getByRole('button', { name, exact: true }).last()
  const press = (name: string) => button(name).click()
  let gates = 0

  await desk.signIn('Ada Brandt')
  if (time) await page.clock.install({ time })
  await desk.open(`/games/${comet.id}/channels/distribution/${nightly.id}`)
  await press('Download')
  await page.getByText('Build size').waitFor()
  await press('Download')
  return {
    room,
    page,
    release: (build: SampleBuild) => track.add(comet.build(build)),
    press,
    offers: (name: string) => button(name).waitFor(),
    says: (text: string) => page.getByText(text, { exact: true }).first().waitFor(),
    /** Makes the next run of a vendor's tool wait. Returns a function that lets it continue. */
    async holdTool(desk: Pick<Desk<SampleDevkit>, 'order'>, order: ToolOrder) {
      const until = path.join(room.hub.libsDir, `gate ${++gates}`)
      await desk.order({ ...order, until })
      return () => writeFile(until, '')
    },
  }
}

test.runIf(hasBrowser).each([
  { console: 'PS5', devkit: '192.0.2.40', command: 'package install', target: '/target:192.0.2.40' },
  { console: 'PS4', devkit: '192.0.2.47', command: 'pkg-install', target: '/t:192.0.2.47' },
])(
  'a $console build is deployed to the default devkit, played and stopped there, also after a reload of the page',
  async ({ console, devkit, command, target }) => {
    const platform = console.toLowerCase() as 'ps4' | 'ps5'
    const { room, page, press, offers, says, holdTool } = await openInstalled({
      platform,
      files: { 'Comet.pkg': 100_000 },
      content: { launchArguments: '-lang=en' },
    })
    const letGo = await holdTool(room[platform], { command })
    await press('Deploy')
    await says(`Deploying ${devkit}`)
    await page.reload()
    await says(`Deploying ${devkit}`)
    await letGo()
    await says(`${console} deployment successful: Comet to ${devkit}`)
    await says('Current build is running')
    await press('Kill Process')

    await press('Play')
    await says('Current build is running')
    await press('Kill Process')
    await offers('Play')
    const started = (await room[platform].runs()).filter(([tool]) => tool === 'run')
    const run = ['run', target, '/app', expect.any(String), '-lang=en']
    expect(started).toEqual([run, run])
  },
)

test.runIf(hasBrowser)(
  'an Xbox build is deployed to the chosen devkit and stopped there, and a lost connection is reported',
  async () => {
    const DEVKIT = '10.20.0.51'
    const { room, page, press, offers, says, holdTool } = await openInstalled({
      platform: 'xsx',
      files: packageFiles('Comet.xvc', 100_000, '1.0.0'),
    })
    await press('Select Default Devkit')
    await press('Set as Default')
    const letGo = await holdTool(room.xbox, { command: 'install', afterFiles: 3 })
    await press('Deploy')
    await says('30% (Package)')
    await page.reload()
    await says('30% (Package)')
    await letGo()
    await offers('Deploy')

    const [devkit] = await room.xbox.devkits()
    const apps = devkit!.apps!.map((app) => ({ ...app, isRunning: app.name === 'Comet' }))
    await room.xbox.plug({ ...devkit!, apps })
    await says(`Playing ${DEVKIT}`)
    await press('Stop')

    const letFail = await holdTool(room.xbox, { command: 'install', afterFiles: 3 })
    await press('Deploy')
    await says('30% (Package)')
    await room.xbox.unplug(DEVKIT)
    await letFail()
    await says(`Deploying Comet to ${DEVKIT} failed. Streaming file to device failed.`)
    await offers('Deploy')
  },
)

test.runIf(hasBrowser)(
  'a PS5 build is deployed to a group of devkits, and the dialog, the messages and the notification show the same results',
  async () => {
    const registered = [
      ['ps5', 'Left', '192.0.2.40'],
      ['ps4', 'Old console', '192.0.2.47'],
      ['ps5', 'Held by a colleague', '192.0.2.41'],
      ['ps5', 'Switched off', '192.0.2.42'],
      ['ps5', 'Pulled away', '192.0.2.45'],
    ] as const
    const { room, page, press, offers, says, holdTool } = await openInstalled(
      { platform: 'ps5', files: { 'Comet.pkg': 100_000 } },
      {
        register(world) {
          const devices = registered.map(([platform, name, address]) =>
            addDevice(world, name, { platform, address }),
          )
          addDeviceGroup(world, 'Test room', devices)
        },
      },
    )
    const rowOf = (name: string) => page.getByRole('dialog').getByRole('row').filter({ hasText: name })
    const isAt = (name: string, state: string) => rowOf(name).getByText(state).waitFor()
    const install = { command: 'package install' }
    const letFirst = await holdTool(room.ps5, { ...install, afterFiles: 5 })
    for (const _devkit of ['held', 'off']) await room.ps5.order(install)
    const letLast = await holdTool(room.ps5, { ...install, afterFiles: 5 })

    await press('Deploy')
    await page.getByRole('radio', { name: 'Device group' }).click()
    await press('Test room (2/4)')
    await press('Yes')
    await press('Show details')
    await isAt('Pulled away', 'Queued')
    await letFirst()
    await says('PS5 deployment successful: Comet to 192.0.2.40')
    await isAt('Left', 'Success')
    await isAt('Held by a colleague', 'Failed!')
    await isAt('Switched off', 'Failed!')
    await rowOf('Pulled away').getByRole('button', { name: 'Cancel', disabled: false }).waitFor()
    await room.ps5.unplug('192.0.2.45')
    await letLast()
    await isAt('Pulled away', 'Failed!')
    await says('PS5 game deployment failed: Game: Comet - unknown error')
    await page.getByRole('dialog').getByRole('button', { name: 'Close' }).click()
    await offers('Deploy')

    await page.getByRole('button', { name: 'Notification' }).click()
    await press('status.')
    await says('Deployment Result')
    const results = page.getByRole('dialog').last().getByRole('listitem')
    expect(await results.allTextContents()).toEqual([
      '192.0.2.40Success',
      '192.0.2.41Failed!',
      '192.0.2.42Failed!',
      '192.0.2.45Failed!',
    ])
    expect((await room.ps4.runs()).flat()).not.toContain('pkg-install')
  },
)

const phones = [
  {
    name: 'an Android',
    build: { platform: 'android', files: { 'Comet.apk': 100_000 } },
    desk: 'android',
    command: 'install',
    devkit: '28161FDH2000JX',
    deploying: 'Deploying 28161FDH2000JX',
    deployed: 'Android deployment successful: Comet to 28161FDH2000JX',
  },
  {
    name: 'a Switch',
    build: { name: 'Lighthouse', platform: 'nintendo-switch', files: { 'Comet.nsp': 100_000 } },
    desk: 'nintendoSwitch',
    command: 'install-application',
    devkit: '10.20.0.31',
    deploying: 'Deploying 10.20.0.31',
    deployed: 'Nintendo Switch deployment successful: Lighthouse',
  },
  {
    name: 'an iOS',
    build: { name: 'Lighthouse', platform: 'ios', files: { 'Comet.ipa': 100_000 } },
    desk: 'ios',
    command: 'ideviceinstaller',
    devkit: '00008110-000A2D3C1E90801E',
    deploying: 'Deploying to QA phone 2...',
    deployed: 'iOS deployment successful: Lighthouse',
  },
] as const

test.runIf(hasBrowser).each(phones)(
  '$name build is deployed from its card to a device, also after a reload of the page',
  async ({ build, desk, command, devkit, deploying, deployed }) => {
    const { room, page, press, says, offers, holdTool } = await openInstalled(build)
    const letGo = await holdTool(room[desk], { command })
    await press('Deploy')
    if (desk !== 'nintendoSwitch') {
      await page.getByRole('dialog').getByRole('radio').first().click()
      await press('Deploy')
    }
    await says(deploying)
    await page.reload()
    await says(deploying)
    await letGo()
    await says(deployed)
    await offers('Deploy')
    const devkits: SampleDevkit[] = await room[desk].devkits()
    expect(devkits.filter(({ packages }) => packages).map(({ address }) => address)).toEqual([devkit])
  },
)

test.runIf(hasBrowser)(
  'a new build is downloaded at night at its scheduled time, deployed to a devkit and started there',
  async () => {
    const DEVKIT = '192.0.2.40'
    const evening = lateEvening()
    const build = {
      platform: 'ps5',
      files: { 'Comet.pkg': 100_000 },
      content: { launchArguments: '-lang=en' },
    }
    const { room, page, release } = await openInstalled(build, { time: evening })
    await updateAtNight(page, async () => {
      await page.getByRole('checkbox', { name: 'Auto Deploy and Play' }).click()
      await page.getByRole('row').filter({ hasText: DEVKIT }).getByRole('radio').click()
    })

    release({ ...build, name: 'Overnight' })
    await sleepUntilUpdated(page, evening, page.getByText('Overnight', { exact: true }).first())
    const hasStarted = async () => {
      const started = (await room.ps5.runs()).filter(([tool]) => tool === 'run')
      expect(started).toEqual([['run', `/target:${DEVKIT}`, '/app', expect.any(String), '-lang=en']])
    }
    await vi.waitFor(hasStarted, { timeout: PATIENCE_MS, interval: 50 })
  },
)
