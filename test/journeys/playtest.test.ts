/** How a build comes to its players, and what they say of it back to the studio. */
import type { Locator, Page } from 'playwright-core'
import { expect, test } from 'vitest'

import { PAGE_URL } from '../../main/shell/chromium/page-address.ts'
import { signInAs } from '../../scripts/sign-in-as.ts'
import { fillSampleStudio } from '../../studio/sample-studio.ts'
import { withIds } from '../../studio/sample/addresses.ts'
import { startStudio } from '../../studio/studio.ts'
import { enterState } from '../../studio/world/playtest-course.ts'
import { hasBrowser, startBrowserHub } from '../harness/browser-hub.ts'

const button = (place: Page | Locator, name: string | RegExp) =>
  place.getByRole('button', { name, exact: true })
const heading = (page: Page, name: string) => page.getByRole('heading', { name, exact: true })
const channelLink = (page: Page, name: string) => page.getByRole('link', { name })

async function startInComet(onEnd: (stop: () => Promise<void>) => void) {
  const studio = await startStudio()
  fillSampleStudio(studio, { hasBanner: false })
  const { hub, page, stop } = await startBrowserHub({ studio: { buildVars: studio.hubVars } })
  onEnd(async () => {
    await stop()
    await studio.stop()
  })
  /** On the page that lists the game's channels. */
  async function openAs(name: string) {
    await signInAs(name, hub, studio)
    await page.goto(`${PAGE_URL}#${withIds(studio.world, '/games/{Comet}/channels/discover')}`)
    await page.reload()
    await channelLink(page, 'Nightly').last().waitFor()
  }
  return { studio, page, openAs }
}

async function openChannel(page: Page, name: string): Promise<void> {
  await page.getByRole('link', { name: 'Discover' }).click()
  await channelLink(page, name).last().click()
  await heading(page, name).waitFor()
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

async function admit(page: Page, names: readonly string[]): Promise<void> {
  await button(page, 'Channel settings').click()
  await page.getByRole('tab', { name: 'Access' }).click()
  for (const name of names) {
    await page.getByRole('dialog').last().getByPlaceholder('Add people and groups').fill(name)
    await page.getByRole('option', { name }).click()
  }
  await button(page, 'Add').click()
  // The channel's owner is one of them.
  await page.getByRole('tab', { name: `Access (${names.length + 1})` }).waitFor()
  await button(page.getByRole('dialog'), 'Close').click()
}

async function scheduleWeeklyPlaytest(page: Page, name: string): Promise<void> {
  await button(page, 'Create playtest').click()
  await button(page, 'Scheduled Playtest').click()
  await page.getByLabel('Channel name').fill(name)
  await page.getByLabel('Start date').click()
  await button(page, /next month/i).click()
  await button(page, / 15th, /).click()
  await page.getByLabel('End date').click()
  await button(page, / 15th, /).click()
  await page.getByLabel('Start time').click()
  await button(page, 'Hour 6').click()
  await page.getByLabel('End time').click()
  await button(page, 'Hour 8').click()
  await page.getByLabel('Repetition').click()
  await button(page, 'Repeat').click()
  await button(page, 'Done').click()
  await page.getByText('Repeat every 1 week on').waitFor()
  await button(page, 'Create').click()
  await heading(page, name).waitFor()
}

async function joinAndInstall(page: Page, name: string): Promise<void> {
  await openChannel(page, name)
  await button(page, 'Subscribe').click()
  await button(page, 'Download').click()
  await button(page, 'Download anyway').click()
  await page.getByText('Build size').waitFor()
  await button(page.getByRole('dialog'), 'Download').click()
  await button(page, 'Play').waitFor()
}

test.runIf(hasBrowser)(
  'an admin makes a private channel with a build, which only those see who are let in',
  async ({ onTestFinished }) => {
    const { page, openAs } = await startInComet(onTestFinished)
    await openAs('Ada Brandt')
    await createPrivateChannel(page, 'Storm rehearsal')
    await addTrack(page, 'Desktop')
    await admit(page, ['Jonas Weller', 'Dario Conti', 'Playtesters'])

    // Luis is one of the group.
    await openAs('Luis Ferreira')
    expect(await channelLink(page, 'Storm rehearsal').count()).toBe(1)
    await openAs('Petra Novak')
    expect(await channelLink(page, 'Storm rehearsal').count()).toBe(0)
  },
)

test.runIf(hasBrowser)(
  'an admin plans weekly playtests of a channel, and archives it',
  async ({ onTestFinished }) => {
    const { page, openAs } = await startInComet(onTestFinished)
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
  'a player finds a playtest, installs its build, follows its course and reads their feedback after its end',
  async ({ onTestFinished }) => {
    const { studio, page, openAs } = await startInComet(onTestFinished)
    await openAs('Luis Ferreira')
    await joinAndInstall(page, 'Friday playtest')
    expect(await button(page, /Start Playtest|Channel settings|Create a Distribution Channel/).count()).toBe(
      0,
    )

    // The bell counts what the playtest has told, so the page hears the rest. Somebody else runs it.
    await button(page, 'Notification 1').waitFor()
    const friday = studio.world.channels.find(({ name }) => name === 'Friday playtest')!
    enterState(studio.world, friday, { state: 'in_progress' })
    await page.getByText('In progress').waitFor()
    enterState(studio.world, friday, { state: 'completed' })
    await page.getByRole('tab', { name: 'Feedback', disabled: false }).click()
    await page.getByRole('row', { name: /Luis Ferreira.*The rope went through the pier/ }).waitFor()
  },
)
