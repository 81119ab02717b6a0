/** An upload from a developer's folder to a colleague's disk, in real hubs. */
import { readdir, readFile } from 'node:fs/promises'
import path from 'node:path'

import type { Page } from 'playwright-core'
import { expect, onTestFinished, test } from 'vitest'

import { sessionManager } from '../../main/frame/session/session.ts'
import { PAGE_URL } from '../../main/shell/chromium/page-address.ts'
import { SessionHelper } from '../../shared/session/session.ts'
import { startStudio } from '../../studio/studio.ts'
import type { Member } from '../../studio/world/rows.ts'
import { hasBrowser, startBrowserHub } from '../harness/browser-hub.ts'
import { chooseSmartBuild, dropFolder } from '../harness/drop-folder.ts'
import { makeGameFolder } from '../harness/game-folder.ts'

/**
 * Serves as the source of the dropped folder and as the expected content of the installed one. The
 * levels have 80,000 and 160,000 bytes.
 */
const FILES = {
  'Comet.sh': '#!/bin/sh\n',
  'Content/Level1.pak': 'a level '.repeat(10_000),
  'Content/Level2.pak': 'another '.repeat(20_000),
}

async function startStudioWithDesk() {
  const desk = await makeGameFolder(FILES)
  // Vitest runs these callbacks in reverse order, so hubs that a test registers later stop first,
  // then the studio, and the folder is removed last.
  onTestFinished(desk.remove)
  const studio = await startStudio()
  onTestFinished(() => studio.stop())
  const ada = studio.world.member('Ada Brandt', 'developer')
  const luis = studio.world.member('Luis Ferreira', 'user')
  const comet = studio.world.game('Comet')
  const channel = comet.channel('Nightly').subscribe(ada, luis)
  channel.track('Desktop', comet.build({ platform: 'linux', name: 'First' }))

  async function openChannel(member: Member) {
    const hub = await startBrowserHub({
      studio: { buildVars: studio.hubVars },
      libsDir: desk.tool.libsDir,
    })
    // Stores a session from the studio directly in the hub, which saves the way through the login
    // page.
    await hub.hub.use(sessionManager).setSession(SessionHelper.intoDestructured(studio.signIn(member))!)
    await hub.page.goto(`${PAGE_URL}#/games/${comet.id}/channels/distribution/${channel.id}`)
    // The new address differs only after the "#", which does not load the page again. The reload
    // makes it start with the stored session.
    await hub.page.reload()
    await hub.page.getByText('First').waitFor()
    return hub
  }
  return { desk, studio, ada, luis, openChannel }
}

/** Returns the card of the new track, which shows the upload. */
async function uploadToNewTrack(page: Page, folder: string) {
  await dropFolder(page, folder, 'Tracks')
  await chooseSmartBuild(page)
  await page.getByPlaceholder('Enter track name').fill('Winter')
  await page.getByPlaceholder('Enter version name').fill('2.0')
  await page.getByPlaceholder('Enter build name').fill('Second')
  await page.getByRole('button', { name: 'Upload', exact: true }).click()
  const card = page.getByRole('article').filter({ hasText: 'Winter' })
  // Cancel is there while the upload runs. Locators search anew on each use, so the caller can
  // repeat this check after a reload.
  const showsUpload = () => card.getByRole('button', { name: 'Cancel' }).waitFor()
  await showsUpload()
  return { card, showsUpload }
}

async function readFolder(folder: string): Promise<Record<string, string>> {
  // Reads the files named in FILES. A missing one rejects and so fails the test.
  const files = Object.keys(FILES).map(async (file) => [
    file,
    await readFile(path.join(folder, file), 'utf8'),
  ])
  return Object.fromEntries(await Promise.all(files)) as Record<string, string>
}

test.runIf(hasBrowser)(
  'a colleague installs exactly the files that a developer has dropped on a channel',
  async () => {
    const { desk, ada, luis, openChannel } = await startStudioWithDesk()
    const developer = await openChannel(ada)
    onTestFinished(developer.stop)
    // Ordered before the upload starts: the tool stops after one file until the sign is given.
    // This keeps the upload unfinished during the reload, however fast the machine is.
    await desk.tool.order({ command: 'upload', afterFiles: 1, until: desk.sign })
    const { card, showsUpload } = await uploadToNewTrack(developer.page, desk.folder)
    // The upload must survive the reload, and the page must find it again.
    await developer.page.reload()
    await showsUpload()
    await desk.giveSign()
    await card.getByRole('button', { name: 'Download' }).waitFor()

    const { page, folder, stop } = await openChannel(luis)
    onTestFinished(stop)
    const track = page.getByRole('article').filter({ hasText: 'Second' })
    await track.getByRole('button', { name: 'Download' }).click()
    await page.getByText('Build size').waitFor()
    // Limited to the dialog, because the track behind it has a Download button too.
    await page.getByRole('dialog').getByRole('button', { name: 'Download' }).click()
    await track.getByRole('button', { name: 'Play', exact: true }).waitFor()
    const builds = path.join(folder, 'Kelvo Hub/builds')
    // If nothing is installed, the name is empty, the path is the builds folder itself, and
    // reading the files there fails.
    const [installed = ''] = await readdir(builds)
    expect(await readFolder(path.join(builds, installed))).toEqual(FILES)
  },
)

test.runIf(hasBrowser)(
  'a hub that quits during an upload removes everything that it has created in the studio',
  async () => {
    const { desk, studio, ada, openChannel } = await startStudioWithDesk()
    const { page, stop } = await openChannel(ada)
    // The tool waits after the first file, so the hub certainly quits in the middle of the upload.
    await desk.tool.order({ command: 'upload', afterFiles: 1, end: 'waits' })
    await uploadToNewTrack(page, desk.folder)
    // Awaited here and not left to the end of the test, since the checks below need the hub's
    // clean-up to be complete.
    await stop()
    // Only the track from startStudioWithDesk is left. "Winter" is gone, and so is its version 2.0
    // in the next check.
    expect(studio.world.tracks.map(({ name }) => name)).toEqual(['Desktop'])
    expect(studio.world.versions.map((version) => version.version_string)).toEqual(['1.0'])
  },
)
