/** A developer examines problems on players' machines. */
import type { Page } from 'playwright-core'
import { expect, test } from 'vitest'

import { tenantOf } from '../../studio/services/tenant-manager.ts'
import { hasBrowser } from '../harness/browser-hub.ts'
import { tabTo } from '../harness/tab-to.ts'
import { openSampleDesk } from './sample-desk.ts'

async function openCrashes() {
  const desk = await openSampleDesk()
  await desk.openAs('Ada Brandt', '/games/{Harbor Lights}/crash')
  return desk
}

const openCrash = (page: Page) => page.locator('li:has(> [aria-current=true])')

test.runIf(hasBrowser)('a crash is found with only the keyboard', async () => {
  const { page } = await openCrashes()
  const link = (name: string) => page.getByRole('link', { name })
  await link('Assertion failed: hullIndex').waitFor()
  await tabTo(page.getByRole('button', { name: 'All Environments' }))
  for (const key of ['ArrowDown', 'End', 'Enter']) await page.keyboard.press(key)
  await link('Assertion failed: hullIndex').waitFor({ state: 'detached' })
  await tabTo(link('Save file locked by another process'))
  await page.keyboard.press('Enter')

  await page.getByRole('heading', { name: 'Save file locked by another process' }).waitFor()
  await tabTo(page.locator('li[data-index="1"] > button'))
  await page.keyboard.press('Enter')
  await expect.poll(() => openCrash(page).getAttribute('data-index')).toBe('1')
})

test.runIf(hasBrowser)('the log line before the crash is found with only the keyboard', async () => {
  const { page, open } = await openCrashes()
  await open('/games/{Harbor Lights}/crash/issue/{The night shift}')
  await tabTo(page.getByRole('tab', { name: 'Callstack' }))
  const log = page.getByRole('tab', { name: 'Log' })
  while (!(await log.evaluate((tab) => tab.matches(':focus')))) await page.keyboard.press('ArrowRight')
  await page.keyboard.press('Enter')
  await tabTo(page.getByPlaceholder('Search Log'))
  await page.keyboard.type('crash: error')
  await page.getByText('1/1').waitFor()
  // Only the visible lines and a few around them are in the page.
  await page.locator('mark', { hasText: 'Crash: Error' }).waitFor()
})

test.runIf(hasBrowser)(
  'a drop of the frame rate is followed from its level to its play session with only the keyboard',
  async () => {
    const { page, open } = await openCrashes()
    await open('/games/{Harbor Lights}/hitches/aggregated')
    await tabTo(page.getByRole('link', { name: 'Ferry_Deck' }))
    await page.keyboard.press('Enter')
    await tabTo(page.getByRole('button', { name: 'View Clip' }).first())
    await page.keyboard.press('Enter')
    const drop = page.getByRole('dialog')
    await drop.getByText('Ferry_Deck').waitFor()
    // Checks that the page's policy allows the clip to play.
    const readTime = "document.querySelector('video')?.currentTime ?? 0"
    await expect.poll(() => page.evaluate<number>(readTime)).toBeGreaterThan(0)
    await tabTo(drop.getByRole('link', { name: /^[0-9a-f]{8}$/ }))
    await page.keyboard.press('Enter')

    await tabTo(page.getByRole('group', { name: 'FPS drop timeline' }))
    await page.keyboard.press('ArrowRight')
    await page.getByText('Thread Breakdown').waitFor()
  },
)

test.runIf(hasBrowser)('text from a malicious game is only shown, and never runs', async () => {
  const { page, open } = await openCrashes()
  const title = await page.title()
  await open('/games/{Harbor Lights}/crash/event')
  await page.getByRole('link', { name: '<img src="x"' }).first().waitFor()
  await open('/games/{Harbor Lights}/crash/issue/{<img src="x"}')
  await openCrash(page).waitFor()
  // The tabs are final as soon as those for missing files are disabled.
  await page.locator('[role=tab]:disabled').first().waitFor()
  for (const tab of await page.locator('[role=tab]:enabled').all()) await tab.click()
  await page.getByRole('tab', { name: 'Log' }).click()
  await page.getByPlaceholder('Search Log').fill('overflow')
  // The word occurs more than a hundred thousand times in a single line.
  await page.getByTitle('Previous match').click()
  await page.getByText('116509/116509').waitFor()
  expect(await page.title()).toBe(title)
})

test.runIf(hasBrowser)(
  'a studio that the member has joined shows its own crashes and drops of the frame rate',
  async () => {
    const { page, open, studio } = await openCrashes()
    // This version has no tour for new members.
    tenantOf(studio.world, 'lanternworks').status.version = '2024.4.0'
    await page.getByRole('button', { name: 'lanternworks' }).click()
    await page.getByText('Tidewalker').waitFor()
    await open('/games/{Tidewalker}/crash')
    await page.getByRole('link', { name: 'The tide came in twice' }).click()
    await page.getByText('4 Events').waitFor()
    await open('/games/{Tidewalker}/hitches')
    await page.getByText('Sandbank').waitFor()
  },
)
