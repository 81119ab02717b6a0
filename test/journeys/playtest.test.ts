/** A build's way to its players, and their feedback to the studio. */
import type { Page } from 'playwright-core'
import { expect, test } from 'vitest'

import { enterState } from '../../studio/world/playtest-course.ts'
import { hasBrowser } from '../harness/browser-hub.ts'
import { admit, joinAndInstall, openChannel, scheduleWeeklyPlaytest } from './channel-steps.ts'
import { button, heading, openSampleDesk } from './sample-desk.ts'

const channelLink = (page: Page, name: string) => page.getByRole('link', { name })

async function startInComet() {
  const desk = await openSampleDesk()
  return {
    ...desk,
    /** Opens the page that lists the game's channels. */
    async openAs(name: string) {
      await desk.openAs(name, '/games/{Comet}/channels/discover')
      await channelLink(desk.page, 'Nightly').last().waitFor()
    },
  }
}

async function createPrivateChannel(page: Page, name: string): Promise<void> {
  await button(page, 'Create a Distribution Channel').click()
  await page.getByLabel('Channel name').fill(name)
  await page.getByText('Private').click()
  await button(page, 'Create').click()
  await heading(page, name).waitFor()
}

async function addTrack(page: Page, name: string): Promise<void> {
  await button(page, 'Add track').click()
  await page.getByLabel('Track name').fill(name)
  for (const [field, choice] of Object.entries({
    Platform: 'Linux (x64)',
    Version: '0.9.3',
    Build: 'Comet 0.9.3 hotfix',
  })) {
    await page.getByLabel(field).fill(choice)
    await page.getByRole('option', { name: choice }).click()
  }
  await button(page, 'Add').click()
  await page.getByText('Comet 0.9.3 hotfix').waitFor()
}

test.runIf(hasBrowser)(
  'an admin creates a private channel with a build, and only members with access see it',
  async () => {
    const { page, openAs } = await startInComet()
    await openAs('Ada Brandt')
    await createPrivateChannel(page, 'Storm rehearsal')
    await addTrack(page, 'Desktop')
    await admit(page, ['Jonas Weller', 'Dario Conti', 'Playtesters'])

    // Luis is a member of the group "Playtesters".
    await openAs('Luis Ferreira')
    expect(await channelLink(page, 'Storm rehearsal').count()).toBe(1)
    await openAs('Petra Novak')
    expect(await channelLink(page, 'Storm rehearsal').count()).toBe(0)
  },
)

test.runIf(hasBrowser)(
  'an admin schedules weekly playtests of a channel, and archives the channel',
  async () => {
    const { page, openAs } = await startInComet()
    await openAs('Ada Brandt')
    await openChannel(page, 'Nightly')
    await scheduleWeeklyPlaytest(page, 'Storm night')
    await openChannel(page, 'Nightly')
    await button(page, 'Channel settings').click()
    await button(page, 'Archive channel for everyone').click()
    await button(page, 'Yes').click()
    await button(page, 'Unarchive').waitFor()
  },
)

test.runIf(hasBrowser)(
  'a player finds a playtest, installs its build, sees its state change and reads their feedback after its end',
  async () => {
    const { studio, page, openAs } = await startInComet()
    await openAs('Luis Ferreira')
    await joinAndInstall(page, 'Friday playtest')
    expect(await button(page, /Start Playtest|Channel settings|Create a Distribution Channel/).count()).toBe(
      0,
    )

    // The notification shows that the page is connected to the studio's events. A colleague then starts and ends the
    // playtest.
    await button(page, 'Notification 1').waitFor()
    const friday = studio.world.channels.find(({ name }) => name === 'Friday playtest')!
    enterState(studio.world, friday, { state: 'in_progress' })
    await page.getByText('In progress').waitFor()
    enterState(studio.world, friday, { state: 'completed' })
    await page.getByRole('tab', { name: 'Feedback', disabled: false }).click()
    await page.getByRole('row', { name: /Luis Ferreira.*The rope went through the pier/ }).waitFor()
  },
)
