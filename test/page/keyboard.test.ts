import { expect, test } from 'vitest'

import { describeInBrowser } from './gallery-browser.ts'
import { tabThrough } from './tab-through.ts'

describeInBrowser('both kits by keyboard', (open) => {
  test.each([
    ['choices', 14],
    ['fields', 20],
    ['menus', 12],
    ['navigation', 20],
    ['messages', 20],
    ['dates', 15],
    ['tables', 40],
  ])('every control of the page "%s" can be reached, has a name and shows the focus', async (name, least) => {
    const page = await open(name, { width: 1460, height: 900 })
    await page.emulateMedia({ reducedMotion: 'reduce' })
    const { count, faults } = await tabThrough(page)
    expect(faults).toEqual([])
    expect(count).toBeGreaterThanOrEqual(least)
  })
})
