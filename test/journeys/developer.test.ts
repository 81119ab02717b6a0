/** A developer's day: uploads a build, examines a crash in the meantime, and tries the game on a devkit. */
import { expect, onTestFinished, test } from 'vitest'

import { hasBrowser } from '../harness/browser-hub.ts'
import { dropFolder } from '../harness/drop-folder.ts'
import { makeGameFolder } from '../harness/game-folder.ts'
import { startHubWithDevkits } from '../harness/sample-hub.ts'
import { placeDiffer } from '../tools/differ/place-differ.ts'
import { openChannel } from './channel-steps.ts'
import { button, topDialog, heading, link } from './sample-desk.ts'

async function openDesk() {
  const desk = await startHubWithDevkits({ sendsToMany: false })
  const { room } = desk
  const files = { 'Comet.sh': '#!/bin/sh\n', 'Content/Storm.pak': 'a storm '.repeat(9000) }
  const game = await makeGameFolder(files, room.hub.libsDir)
  onTestFinished(async () => {
    await desk.stop()
    await game.remove()
  })
  await placeDiffer(room.hub.libsDir)
  return { ...desk, game }
}

test.runIf(hasBrowser)(
  'a developer reads a crash and deploys a build during an upload, and then edits the release notes',
  async () => {
    const { studio, page, openAs, game } = await openDesk()
    const { world } = studio
    await openAs('Jonas Weller', '/games/{Comet}/channels/distribution/{Nightly}')
    await game.tool.order({ command: 'upload', afterFiles: 1, until: game.sign })
    await page.getByText('Add track').waitFor()
    await dropFolder(page, game.folder, 'Add track')
    await page.getByRole('radio', { name: 'Smart Build' }).click()
    await page.getByPlaceholder('Enter track name').fill('Storm')
    await page.getByPlaceholder('Enter version name').fill('0.9.4')
    await page.getByPlaceholder('Enter build name').fill('Comet storm')
    await button(page, 'Upload').click()
    await button(page, 'AI Assistant').click()

    await page.getByRole('textbox', { name: 'Ask anything or send /help to show all commands' }).click()
    await page.keyboard.type('What crashes most?')
    await page.keyboard.press('Enter')
    await link(page, 'Assertion failed: Fleet.Num() > 0').click()
    await heading(page, 'Assertion failed: Fleet.Num() > 0').waitFor()
    await button(page, 'AI Assistant').click()
    await page.getByText('Scene::Draw').first().waitFor()

    // Returns to the game's builds.
    await button(page, 'Comet').click()
    await button(page, 'Harbor Lights').waitFor()
    await button(page, 'Comet').last().click()
    await openChannel(page, 'Consoles and phones')
    await button(page, 'Subscribe').click()
    const ps5 = page.getByRole('article').filter({ hasText: 'Comet 0.9.3 PS5' })
    await button(ps5, 'Download').click()
    await page.getByText('Build size').waitFor()
    await button(topDialog(page), 'Download').click()
    await button(ps5, 'Deploy').click()
    await page.getByText('PS5 deployment successful: Comet to 192.0.2.40').waitFor()
    await button(ps5, 'Kill Process').click()
    await button(ps5, 'Play').waitFor()

    await game.giveSign()
    await link(page, 'Versions').click()
    await link(page, '0.9.4').click()
    await page.getByRole('article').getByText('Comet storm').waitFor()
    await link(page, 'Manage').click()
    const storm = world.builds.find(({ build_name }) => build_name === 'Comet storm')!
    await button(page, 'Edit Release Notes').click()
    // A colleague changes the build's status while the form is open.
    Object.assign(storm, { is_stable: 'stable', build_status: 'stable' })
    await page.getByRole('textbox').last().fill('Thunder, at last')
    await button(page, 'Save').click()
    await expect
      .poll(() => storm)
      .toMatchObject({ build_status: 'stable', release_notes: 'Thunder, at last' })
  },
)
