import type { Page } from 'playwright-core'
import { expect, test } from 'vitest'

import { describeInBrowser } from './gallery-browser.ts'

/** Whether the element, or what is drawn around it, wears the ring of the focus. */
const ring = `
  let element = document.activeElement
  const isRinged = (shown) => {
    const { outlineStyle, boxShadow } = getComputedStyle(shown)
    return outlineStyle !== 'none' || boxShadow.includes('0px 0px 0px 2px inset')
  }
  let places = [element, element.nextElementSibling]
  while ((element = element.parentElement)) places.push(element)
  places.some((place) => place && isRinged(place))`

/** Presses Tab from the first control to the last, and lists those that are nameless or look as at rest. */
async function findFaults(page: Page): Promise<{ count: number; faults: string[] }> {
  const faults: string[] = []
  for (let count = 0; ; count += 1) {
    await page.keyboard.press('Tab')
    const focused = page.locator(':focus:not([data-visited])')
    if ((await focused.count()) === 0) return { count, faults }
    const [description = ''] = (await focused.ariaSnapshot()).split('\n')
    if (!description.includes('"')) faults.push(`without a name: ${description}`)
    if (!(await page.evaluate(ring))) faults.push(`without a ring: ${description}`)
    await page.evaluate(`document.activeElement.setAttribute('data-visited', '')`)
  }
}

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
    const { count, faults } = await findFaults(page)
    expect(faults).toEqual([])
    expect(count).toBeGreaterThanOrEqual(least)
  })
})
