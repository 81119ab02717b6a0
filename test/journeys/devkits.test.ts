/** How builds get from their cards to devkits. */
import { writeFile } from 'node:fs/promises'
import path from 'node:path'

import { expect, test } from 'vitest'

import { PAGE_URL } from '../../main/shell/chromium/page-address.ts'
import { signInAs } from '../../scripts/sign-in-as.ts'
import { startStudio } from '../../studio/studio.ts'
import { hasBrowser, startBrowserHub } from '../harness/browser-hub.ts'
import { openTestRoom } from '../tools/devkits/test-room.ts'
import { placeDiffer } from '../tools/differ/place-differ.ts'

const DEVKIT = '192.0.2.40'

test.runIf(hasBrowser)(
  'a PS5 build goes to the default devkit, is played there and stopped, also over a reload of the page',
  async ({ onTestFinished }) => {
    const studio = await startStudio()
    const ada = studio.world.member('Ada Brandt', 'admin')
    const comet = studio.world.game('Comet')
    const build = comet.build({
      name: 'First',
      platform: 'ps5',
      files: { 'Comet.pkg': 100_000 },
      content: { launchArguments: '-lang=en' },
    })
    const nightly = comet.channel('Nightly').subscribe(ada)
    nightly.track('Debug', build)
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
    const press = (name: string) => page.getByRole('button', { name, exact: true }).last().click()
    const says = (text: string) => page.getByText(text, { exact: true }).first().waitFor()

    await signInAs('Ada Brandt', hub, studio)
    await page.goto(`${PAGE_URL}#/games/${comet.id}/channels/distribution/${nightly.id}`)
    await page.reload()
    await press('Download')
    await page.getByText('Build size').waitFor()
    await press('Download')

    const gate = path.join(room.hub.libsDir, 'gate')
    await room.ps5.order({ command: 'package install', until: gate })
    await press('Deploy')
    await says(`Deploying ${DEVKIT}`)
    await page.reload()
    await says(`Deploying ${DEVKIT}`)
    await writeFile(gate, '')
    await says(`PS5 deployment successful: Comet to ${DEVKIT}`)
    await says('Current build is running')
    await press('Kill Process')

    await press('Play')
    await says('Current build is running')
    await press('Kill Process')
    await page.getByRole('button', { name: 'Play', exact: true }).waitFor()
    const started = (await room.ps5.runs()).filter(([tool]) => tool === 'run')
    const run = ['run', `/target:${DEVKIT}`, '/app', expect.any(String), '-lang=en']
    expect(started).toEqual([run, run])
  },
)
