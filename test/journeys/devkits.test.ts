/** How builds get from their cards to devkits. */
import { writeFile } from 'node:fs/promises'
import path from 'node:path'

import { expect, test } from 'vitest'
import type { TestContext } from 'vitest'

import { PAGE_URL } from '../../main/shell/chromium/page-address.ts'
import { signInAs } from '../../scripts/sign-in-as.ts'
import { packageFiles } from '../../studio/sample/package-files.ts'
import { startStudio } from '../../studio/studio.ts'
import type { GameBuilder } from '../../studio/world/builders.ts'
import { hasBrowser, startBrowserHub } from '../harness/browser-hub.ts'
import type { Desk, SampleDevkit } from '../tools/devkits/desk.ts'
import { openTestRoom } from '../tools/devkits/test-room.ts'
import { placeDiffer } from '../tools/differ/place-differ.ts'
import type { ToolOrder } from '../tools/orders.ts'

type SampleBuild = Parameters<GameBuilder['build']>[0]

/** The card of a build that is installed and still to be sent to a devkit. */
async function openInstalled(onTestFinished: TestContext['onTestFinished'], sample: SampleBuild) {
  const studio = await startStudio()
  const ada = studio.world.member('Ada Brandt', 'admin')
  const comet = studio.world.game('Comet')
  const nightly = comet.channel('Nightly').subscribe(ada)
  nightly.track('Debug', comet.build(sample))
  const room = await openTestRoom()
  await placeDiffer(room.hub.libsDir)
  const { hub, page, stop } = await startBrowserHub({
    studio: { buildVars: studio.hubVars },
    ...room.hub,
    buildVars: { ...room.hub.buildVars, PAGE_PLATFORM: 'win32' },
  })
  onTestFinished(async () => {
    await stop()
    await studio.stop()
    await room.close()
  })
  const button = (name: string) => page.getByRole('button', { name, exact: true }).last()
  const press = (name: string) => button(name).click()
  let gates = 0

  await signInAs('Ada Brandt', hub, studio)
  await page.goto(`${PAGE_URL}#/games/${comet.id}/channels/distribution/${nightly.id}`)
  await page.reload()
  await press('Download')
  await page.getByText('Build size').waitFor()
  await press('Download')
  return {
    room,
    page,
    press,
    offers: (name: string) => button(name).waitFor(),
    says: (text: string) => page.getByText(text, { exact: true }).first().waitFor(),
    /** Holds the next run of a vendor's tool until it is let go. */
    async holdTool<Devkit extends SampleDevkit>(desk: Desk<Devkit>, order: ToolOrder) {
      const until = path.join(room.hub.libsDir, `gate ${++gates}`)
      await desk.order({ ...order, until })
      return () => writeFile(until, '')
    },
  }
}

test.runIf(hasBrowser)(
  'a PS5 build goes to the default devkit, is played there and stopped, also over a reload of the page',
  async ({ onTestFinished }) => {
    const DEVKIT = '192.0.2.40'
    const { room, page, press, offers, says, holdTool } = await openInstalled(onTestFinished, {
      platform: 'ps5',
      files: { 'Comet.pkg': 100_000 },
      content: { launchArguments: '-lang=en' },
    })
    const letGo = await holdTool(room.ps5, { command: 'package install' })
    await press('Deploy')
    await says(`Deploying ${DEVKIT}`)
    await page.reload()
    await says(`Deploying ${DEVKIT}`)
    await letGo()
    await says(`PS5 deployment successful: Comet to ${DEVKIT}`)
    await says('Current build is running')
    await press('Kill Process')

    await press('Play')
    await says('Current build is running')
    await press('Kill Process')
    await offers('Play')
    const started = (await room.ps5.runs()).filter(([tool]) => tool === 'run')
    const run = ['run', `/target:${DEVKIT}`, '/app', expect.any(String), '-lang=en']
    expect(started).toEqual([run, run])
  },
)

test.runIf(hasBrowser)(
  'an Xbox build goes to the chosen devkit, is stopped there, and a devkit that is pulled away is told',
  async ({ onTestFinished }) => {
    const DEVKIT = '10.20.0.51'
    const { room, page, press, offers, says, holdTool } = await openInstalled(onTestFinished, {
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
