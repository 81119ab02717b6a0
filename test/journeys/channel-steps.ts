/** Steps in channels that several journeys share. */
import type { Locator, Page } from 'playwright-core'

import { untilAnswered } from '../harness/use-screen.ts'
import { button, choice, entry, heading, link } from './sample-desk.ts'

export async function openChannel(page: Page, name: string): Promise<void> {
  await link(page, 'Discover').click()
  await page.getByRole('link', { name }).last().click()
  await heading(page, name).waitFor()
}

export async function admit(page: Page, names: readonly string[]): Promise<void> {
  await button(page, 'Channel settings').click()
  await page.getByRole('tab', { name: 'Access' }).click()
  for (const name of names) {
    await page.getByRole('dialog').last().getByPlaceholder('Add people and groups').fill(name)
    await page.getByRole('option', { name }).click()
  }
  await button(page, 'Add').click()
  // The owner of the channel is also in this list.
  await page.getByRole('tab', { name: `Access (${names.length + 1})` }).waitFor()
  await button(page.getByRole('dialog'), 'Close').click()
}

export async function scheduleWeeklyPlaytest(page: Page, name: string): Promise<void> {
  await button(page, 'Create playtest').click()
  await entry(page, 'Scheduled Playtest').click()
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
  await choice(page, 'Repeat').click()
  await button(page, 'Done').click()
  await page.getByText('Repeat every 1 week on').waitFor()
  await button(page, 'Create').click()
  await heading(page, name).waitFor()
}

export async function joinAndInstall(page: Page, name: string): Promise<void> {
  await openChannel(page, name)
  await button(page, 'Subscribe').click()
  await button(page, 'Download').click()
  await button(page, 'Download anyway').click()
  await page.getByText('Build size').waitFor()
  await button(page.getByRole('dialog'), 'Download').click()
  await button(page, 'Play').waitFor()
}

/**
 * Schedules the updates of the only card on the page for half past eleven at night. `fillIn` can fill in the rest of
 * the form.
 */
export async function updateAtNight(page: Page, fillIn = async () => {}): Promise<void> {
  await button(page, 'Actions').click()
  await page.getByText('Track', { exact: true }).hover()
  await page.getByText('Configure Auto Update').click()
  await page.getByRole('checkbox', { name: 'Auto update' }).click()
  await page.getByRole('radio', { name: 'Download the new build daily at' }).click()
  await page.getByLabel('Hour').fill('11')
  await page.getByLabel('Minute').fill('30')
  await page.getByRole('button', { name: 'AM or PM' }).click()
  await choice(page, 'PM').click()
  await fillIn()
  await button(page, /^Save( Changes)?$/).click()
  await page.getByText('Auto Update Saved').waitFor()
}

/**
 * Yesterday at 23:20. The studio uses the real time. If the page were on the same day, a build from the last half hour
 * of that day would wait until the next night.
 */
export function lateEvening(): Date {
  const evening = new Date()
  evening.setDate(evening.getDate() - 1)
  evening.setHours(23, 20, 0, 0)
  return evening
}

const readClock = (page: Page) => page.evaluate(() => Date.now())

/**
 * Moves the page's clock ahead, one minute at a time, so that timers can run in between. Waits for open requests
 * before each step, because otherwise they would time out.
 */
export async function sleepUntil(page: Page, evening: Date, time: string): Promise<void> {
  const [hour = 0, minute = 0] = time.split(':').map(Number)
  const end = new Date(evening).setHours(hour, minute)
  while ((await readClock(page)) < end) {
    await page.clock.fastForward(60_000)
    await untilAnswered(page)
  }
}

/** The real time that the hub needs to check the tracks and to install the update. */
const WORK_MS = 10_000

/**
 * Moves the clock past the time of the update until its result is visible. The hub looks for updates once a minute.
 * The clock stops while the hub works, because otherwise its requests would time out.
 */
export async function sleepUntilUpdated(page: Page, evening: Date, updated: Locator): Promise<void> {
  // The exact minute in which the update starts differs between machines.
  await sleepUntil(page, evening, '23:43')
  const isThere = () =>
    updated.waitFor({ timeout: WORK_MS }).then(
      () => true,
      () => false,
    )
  const latest = new Date(evening).setHours(23, 55)
  while (!(await isThere()) && (await readClock(page)) < latest) await page.clock.fastForward(60_000)
  await updated.waitFor()
}
