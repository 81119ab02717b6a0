/** The welcome and the tour for members who are new to a studio, with only the keyboard. */
import type { Page } from 'playwright-core'
import { expect, test } from 'vitest'

import { tenantOf } from '../../studio/services/tenant-manager.ts'
import { hasBrowser } from '../harness/browser-hub.ts'
import { tabTo } from '../harness/tab-to.ts'
import { openSampleDesk } from './sample-desk.ts'

const SIZES = { usual: { width: 1460, height: 800 }, smallest: { width: 1000, height: 700 } }

async function startAs(name: string, size: keyof typeof SIZES) {
  const desk = await openSampleDesk()
  await desk.signIn(name)
  // Reads the page from `desk.running` on each call, since a restart brings a new one. The size is
  // also set again each time.
  const open = async () => {
    const { page } = desk.running
    await page.setViewportSize(SIZES[size])
    await desk.open('/games')
    return page
  }
  return { studio: desk.studio, open, restart: () => desk.running.restart().then(open) }
}

/** Waits until the control has the focus, and then presses Enter. */
async function enter(page: Page, name: string): Promise<void> {
  // Combining both locators makes this fail if the tour has not moved the focus to the control by
  // itself. `press` below moves the focus there instead.
  await page.getByRole('button', { name, exact: true }).and(page.locator(':focus')).waitFor()
  await page.keyboard.press('Enter')
}

/** Reaches the control with the Tab key, and then presses Enter. */
async function press(page: Page, name: string): Promise<void> {
  await tabTo(page.getByRole('button', { name, exact: true }))
  await page.keyboard.press('Enter')
}

/** Completes the tour, and returns the titles of its steps. */
async function takeTour(page: Page): Promise<string[]> {
  const titles: string[] = []
  for (;;) {
    // The number of collected titles gives the next step: with none it waits for "1 of ", with two
    // for "3 of ". A tour that skips or repeats a step therefore runs into the timeout.
    const bubble = page.getByRole('dialog').filter({ hasText: `${titles.length + 1} of ` })
    await bubble.waitFor()
    titles.push((await bubble.getByRole('heading').textContent())!)
    const { x, y, width, height } = (await bubble.boundingBox())!
    const window = page.viewportSize()!
    // The bubble must keep 8 pixels from each edge of the window. At a width of 1000, its right
    // side may reach 992 at most.
    expect([x >= 8, y >= 8, x + width <= window.width - 8, y + height <= window.height - 8]).not.toContain(
      false,
    )
    // count() does not wait, which is enough here because the bubble is already visible.
    const isLast = (await bubble.getByRole('button', { name: 'Finish' }).count()) > 0
    await enter(page, isLast ? 'Finish' : 'Next')
    if (isLast) return titles
  }
}

/**
 * The tour has no such step on macOS, so the expected titles and counts below depend on the
 * platform.
 */
const ofDevices = process.platform === 'darwin' ? [] : ['Devices']

test.skipIf(!hasBrowser)(
  'an unfinished tour starts again with the hub, and a finished one never starts by itself',
  async () => {
    const { studio, open, restart } = await startAs('Remy Castell', 'smallest')
    // Looks the state up on each call, so it can be polled. It is undefined as long as the studio
    // has no record.
    const newest = () => tenantOf(studio.world, 'fernhollow').onboardingStates[0]?.state_name
    let page = await open()
    await press(page, 'Start Quick Tour')
    for (const step of ['1 of', '2 of']) {
      await page.getByText(step).waitFor()
      await enter(page, 'Next')
    }
    // Next was pressed on two steps, and the second is the game switcher, so this is the state to
    // expect. The poll gives the record time to arrive.
    await expect.poll(newest).toBe('TOUR_GAME_SWITCHER')

    page = await restart()
    // takeTour begins by waiting for "1 of ", so this also proves that the tour does not go on at
    // the third step. textContent joins a heading's parts without a space, as in "AccessAdmin
    // Only".
    expect(await takeTour(page)).toEqual([
      'Explore Your Studio Sidebar',
      'Game Switcher',
      'Main Menu',
      'Discover',
      'AccessAdmin Only',
      'Version',
      'My Builds',
      ...ofDevices,
      'Revisit The Tour',
    ])
    await page.getByText('Ready to set up your game in Kelvo?').waitFor()

    await enter(page, 'Help')
    await press(page, 'Take the tour')
    await page.getByText('1 of').waitFor()
    await enter(page, 'Next')
    await page.getByText('2 of').waitFor()
    page = await restart()
    await page.getByText('Ready to set up your game in Kelvo?').waitFor()
    // Leaving a repeated tour halfway must not replace the finished state, or the tour would start
    // again with the hub.
    expect(newest()).toBe('TOUR_FINISH')
    expect(await page.getByText('1 of').count()).toBe(0)
  },
)

test.skipIf(!hasBrowser)('members who follow a channel also see the steps about tracks', async () => {
  const { open } = await startAs('Selma Arslan', 'usual')
  const page = await open()
  await press(page, 'Start Quick Tour')
  const titles = await takeTour(page)
  expect(titles).toHaveLength(11 + ofDevices.length)
  // Positions 5 to 7 of the tour, counted from 1.
  expect(titles.slice(4, 7)).toEqual(['Subscribed Channels', 'Tracks', 'Individual Track'])
})

test.skipIf(!hasBrowser)(
  'a studio that the member has joined also welcomes them, but only once',
  async () => {
    const { studio, open, restart } = await startAs('Ada Brandt', 'usual')
    let page = await open()
    await page.getByRole('button', { name: 'lanternworks' }).click()
    await press(page, 'Start Quick Tour')
    expect(await takeTour(page)).not.toContain('AccessAdmin Only')
    await enter(page, 'Help')

    page = await restart()
    await page.getByRole('button', { name: 'Quarkfall' }).waitFor()
    const newest = (namespace?: string) => tenantOf(studio.world, namespace).onboardingStates[0]?.state_name
    // Each studio keeps its own state: the tour was finished in the joined one, and the member's
    // usual studio has no record.
    expect([newest('lanternworks'), newest()]).toEqual(['TOUR_FINISH', undefined])
  },
)
