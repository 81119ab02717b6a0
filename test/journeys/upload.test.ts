/** From a folder on a developer's desk to the disk of a colleague, in two real hubs. */
import { readdir, readFile } from 'node:fs/promises'
import path from 'node:path'

import type { Page } from 'playwright-core'
import { expect, test } from 'vitest'

import { sessionManager } from '../../main/frame/session/session.ts'
import { PAGE_URL } from '../../main/shell/chromium/page-address.ts'
import { SessionHelper } from '../../shared/session/session.ts'
import { startStudio } from '../../studio/studio.ts'
import type { Member } from '../../studio/world/rows.ts'
import { hasBrowser, startBrowserHub } from '../harness/browser-hub.ts'
import { makeGameFolder } from '../harness/game-folder.ts'

const FILES = {
  'Comet.sh': '#!/bin/sh\n',
  'Content/Level1.pak': 'a level '.repeat(10_000),
  'Content/Level2.pak': 'another '.repeat(20_000),
}

/** As the desktop does when a member drags a folder from it. */
async function dropFolder(page: Page, folder: string, name: string): Promise<void> {
  const place = (await page.getByText(name, { exact: true }).first().boundingBox())!
  const desktop = await page.context().newCDPSession(page)
  const data = { items: [], files: [folder], dragOperationsMask: 1 }
  for (const type of ['dragEnter', 'dragOver', 'dragOver', 'dragOver', 'drop'] as const) {
    await desktop.send('Input.dispatchDragEvent', { type, x: place.x + 4, y: place.y + 4, data })
    // The cards get ready for what comes over them.
    await page.evaluate('new Promise((resolve) => requestAnimationFrame(resolve))')
  }
}

async function readFolder(folder: string): Promise<Record<string, string>> {
  const files = Object.keys(FILES).map(async (file) => [
    file,
    await readFile(path.join(folder, file), 'utf8'),
  ])
  return Object.fromEntries(await Promise.all(files)) as Record<string, string>
}

test.runIf(hasBrowser)(
  'a folder that a developer drops on a channel is installed by a colleague, byte for byte',
  async () => {
    const desk = await makeGameFolder(FILES)
    const studio = await startStudio()
    const ada = studio.world.member('Ada Brandt', 'developer')
    const luis = studio.world.member('Luis Ferreira', 'user')
    const comet = studio.world.game('Comet')
    const first = comet.build({ platform: 'linux', name: 'First' })
    const channel = comet.channel('Nightly').subscribe(ada, luis)
    channel.track('Desktop', first)

    async function openChannel(member: Member) {
      const hub = await startBrowserHub({
        studio: { buildVars: studio.hubVars },
        libsDir: desk.tool.libsDir,
      })
      await hub.hub.use(sessionManager).setSession(SessionHelper.intoDestructured(studio.signIn(member))!)
      await hub.page.goto(`${PAGE_URL}#/games/${comet.id}/channels/distribution/${channel.id}`)
      await hub.page.reload()
      return hub
    }
    const hubs: Awaited<ReturnType<typeof openChannel>>[] = []
    try {
      const developer = await openChannel(ada)
      hubs.push(developer)
      const { page } = developer
      await page.getByText('First').waitFor()
      await dropFolder(page, desk.folder, 'Tracks')
      await page.getByRole('radio', { name: 'Smart Build' }).click()
      await page.getByPlaceholder('Enter track name').fill('Winter')
      await page.getByPlaceholder('Enter build name').fill('Second')
      await desk.tool.order({ command: 'upload', afterFiles: 1, until: desk.sign })
      await page.getByRole('button', { name: 'Upload', exact: true }).click()

      // The page finds its upload again when it is loaded anew.
      const cancel = page.getByRole('button', { name: 'Cancel' })
      const winter = page.getByRole('article').filter({ hasText: 'Winter' })
      await winter.and(page.getByRole('article').filter({ has: cancel })).waitFor()
      await page.reload()
      await winter.and(page.getByRole('article').filter({ has: cancel })).waitFor()
      await desk.giveSign()
      await winter.getByRole('button', { name: 'Download' }).waitFor()

      const colleague = await openChannel(luis)
      hubs.push(colleague)
      const card = colleague.page.getByRole('article').filter({ hasText: 'Second' })
      await card.getByRole('button', { name: 'Download' }).click()
      await colleague.page.getByText('Build size').waitFor()
      await colleague.page.getByRole('dialog').getByRole('button', { name: 'Download' }).click()
      await card.getByRole('button', { name: 'Play', exact: true }).waitFor()
      const builds = path.join(colleague.folder, 'Kelvo Hub/builds')
      const [installed = ''] = await readdir(builds)
      expect(await readFolder(path.join(builds, installed))).toEqual(FILES)
    } finally {
      for (const hub of hubs) await hub.stop()
      await studio.stop()
      await desk.remove()
    }
  },
)
