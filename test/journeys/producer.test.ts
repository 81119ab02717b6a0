/**
 * A producer's day: creates a game, gives colleagues access and schedules a weekly playtest, while others work on the
 * same game.
 */
import { expect, test } from 'vitest'
import type { Page } from 'playwright-core'

import { hasBrowser } from '../harness/browser-hub.ts'
import { admit, scheduleWeeklyPlaytest } from './channel-steps.ts'
import { button, topDialog, heading, link, openSampleDesk } from './sample-desk.ts'

async function setUpGame(page: Page, name: string): Promise<void> {
  await button(page, 'Comet').click()
  await button(page, 'Comet').first().click()
  await button(page, 'New Game').click()
  await button(page, 'Use Game Setup Wizard').click()
  // A colleague has left a set-up unfinished.
  await button(page, 'Start New Setup').click()
  await page.getByLabel('Game Name').fill(name)
  await page.getByRole('checkbox', { name: 'Linux', exact: true }).click()
  await button(page, 'Next').click()
  await page.getByRole('checkbox', { name: 'Version' }).click()
  await button(page, 'Next').click()
  await page.getByRole('checkbox', { name: 'Release' }).click()
  await button(page, 'Next').click()
  await button(page, 'Finish').click()
  await button(page, 'Finish Setup').click()
  await page.getByText('A new game successfully added!').waitFor()
  await button(page, 'Finish Setup').click()
}

test.runIf(hasBrowser)(
  'a producer sets up a game, gives members access and schedules playtests, and a member joins one',
  async () => {
    const { studio, page, openAs } = await openSampleDesk()
    await openAs('Ada Brandt', '/games')
    await setUpGame(page, 'Ferrow Isle')
    // The sidebar shows the new channel.
    await heading(page, 'Linux').waitFor()
    await page.getByRole('link', { name: 'Linux', exact: true }).and(page.locator('[aria-current]')).waitFor()

    // A build server delivers the first build, and a colleague changes the channel's description.
    const isle = studio.world.game('Ferrow Isle')
    const linux = studio.world.channels.find(({ game_id }) => game_id === isle.id)!
    const track = studio.world.tracks.find(({ channel_id }) => channel_id === linux.id)!
    const build = isle.build({ platform: 'linux', name: 'First walk', playable: true })
    track.builds.unshift({ build_id: build.id, track_id: track.id, time: studio.world.time() })
    linux.description = 'Whatever the island has'
    await button(page, 'Refresh page').click()
    await page.getByText('First walk').waitFor()
    await page.getByText('Whatever the island has').waitFor()

    await admit(page, ['Playtesters'])
    await scheduleWeeklyPlaytest(page, 'Storm night')
    await button(page, /subscriber/).click()
    await button(page, 'Invite subscribers').click()
    await topDialog(page).getByPlaceholder('Search people or group').fill('Luis')
    await page.getByRole('option', { name: 'Luis Ferreira' }).click()
    await button(page, 'Send invitation').click()
    await page.getByText('Success Invite to Storm night').waitFor()

    await openAs('Luis Ferreira', '/games')
    await button(page, 'Ferrow Isle').click()
    await button(page, 'Notification 1').click()
    await page.getByRole('tab', { name: 'Invitation' }).click()
    await button(topDialog(page), 'Subscribe').click()
    await heading(page, 'Storm night').waitFor()
    await page.getByRole('row', { name: 'Luis Ferreira' }).waitFor()
    expect(await link(page, 'Access').count()).toBe(0)
  },
)
