import type { Locator, Page } from 'playwright-core'
import { expect, test } from 'vitest'

import { describeInBrowser } from './gallery-browser.ts'

const size = { width: 1000, height: 700 }

/** The innermost open menu or similar box. */
const floating = (page: Page) => page.locator('.floating:popover-open:not([role=tooltip])').last()

const boxOf = async (element: Locator) => {
  const { x, y, width, height } = (await element.boundingBox())!
  return { left: x, top: y, right: x + width, bottom: y + height, width, height }
}

/** Returns the corners of the box that are outside the window or covered by something else. */
const coveredCorners = (box: Locator) =>
  box.evaluate((element) => {
    const { left, top, right, bottom } = element.getBoundingClientRect()
    const corners = [left + 6, right - 6].flatMap((x) => [top + 6, bottom - 6].map((y) => [x, y] as const))
    return corners.filter(([x, y]) => !element.contains(element.ownerDocument.elementFromPoint(x, y)))
  })

/** The vertical distance between a toggle and the box that it has opened. */
async function gapBetween(toggle: Locator, box: Locator) {
  const [one, other] = [await boxOf(toggle), await boxOf(box)]
  return Math.round(Math.max(one.top - other.bottom, other.top - one.bottom))
}

describeInBrowser('menus in tables, dialogs and pages', (open) => {
  test('menus in table cells are completely visible, from the first row to the last', async () => {
    const page = await open('places', size)
    for (const name of ['Actions', 'Platform: 2', 'Show more']) {
      for (const row of [0, 14]) {
        await page.getByRole('button', { name }).nth(row).click()
        expect([name, row, await coveredCorners(floating(page))]).toEqual([name, row, []])
        await page.mouse.click(200, 10)
        await floating(page).waitFor({ state: 'detached' })
      }
    }
  })

  test('menus in a scrolling dialog are completely visible, and follow their field', async () => {
    const page = await open('places', size)
    await page.getByRole('button', { name: 'Actions' }).nth(2).click()
    await page.getByRole('menuitem', { name: 'Rename' }).click()
    const fields = ['Head', 'Platform', 'Labels', 'Type here...', 'Due date', 'Start time'].map((name) =>
      page.getByRole('dialog').getByLabel(name, { exact: true }),
    )
    for (const field of [...fields, page.getByRole('dialog').locator('.dropdownField')]) {
      await field.click()
      const box = floating(page)
      // The box gets its position in the next frame, which may be late on a busy machine.
      await expect.poll(() => coveredCorners(box)).toEqual([])
      await field.evaluate((element) => element.closest('[class*=dialogBody]')!.scrollBy(0, -12))
      // A text input may be up to 6 px smaller than its field.
      await expect.poll(async () => [4, 10].includes(await gapBetween(field, box))).toBe(true)
      await page.keyboard.press('Escape')
      await box.waitFor({ state: 'detached' })
    }
  })

  test('a menu opens below its toggle with the same width, or above or to the left at the edge of the window', async () => {
    const page = await open('edges', size)
    const places: Record<string, unknown> = {}
    for (const corner of ['top left', 'top right', 'bottom left', 'bottom right']) {
      const toggle = page.getByRole('button', { name: `Build, ${corner}` })
      await toggle.click()
      const [field, menu] = [await boxOf(toggle), await boxOf(floating(page))]
      places[corner] = [menu.top > field.top ? menu.top - field.bottom : field.top - menu.bottom, menu.width]
      expect([menu.top > field.top, menu.left === field.left]).toEqual([
        corner.startsWith('top'),
        corner.endsWith('left'),
      ])
      await page.keyboard.press('Escape')
    }
    expect(Object.values(places)).toEqual(Array(4).fill([4, 260]))
  })

  test('a tooltip opens on the given side, or on the opposite one at the edge of the window', async () => {
    const page = await open('edges', size)
    const bubble = page.getByRole('tooltip').filter({ hasText: 'The newest of the track' })
    const pointAt = async (corner: string) => {
      const anchor = page.getByText(`Build, ${corner}`)
      await anchor.hover()
      return [await boxOf(anchor), await boxOf(bubble)] as const
    }
    const [leftAnchor, turned] = await pointAt('top left')
    const [rightAnchor, kept] = await pointAt('bottom right')
    const gaps = [turned.left - leftAnchor.right, rightAnchor.left - kept.right]
    expect(gaps.map(Math.round)).toEqual([6, 6])
  })

  test('a click on the label of an option selects it, even if the page around the menu takes the focus', async () => {
    const page = await open('places', size)
    await page.locator('body').evaluate((body) => (body.tabIndex = -1))
    const toggle = page.getByRole('button', { name: 'Platform: 2' }).first()
    await toggle.click()
    const choice = floating(page).getByRole('checkbox').first()
    const before = await choice.getAttribute('aria-checked')
    await floating(page).locator('.checkboxLabel').first().click()
    expect(await choice.getAttribute('aria-checked')).toBe(before === 'true' ? 'false' : 'true')
  })

  test('a menu can be used with the keyboard, and its toggle gets the focus back after the dialog that an entry has opened', async () => {
    const page = await open('places', size)
    const toggle = page.getByRole('button', { name: 'Actions' }).nth(3)
    const focused = () => page.locator(':focus').textContent()
    await toggle.focus()
    await page.keyboard.press('ArrowDown')
    expect(await focused()).toBe('Rename')
    await page.keyboard.press('End')
    expect(await focused()).toBe('Delete')
    await page.keyboard.press('c')
    expect(await focused()).toBe('Copy link')
    await page.keyboard.press('Escape')
    expect(await toggle.evaluate((element) => element === element.ownerDocument.activeElement)).toBe(true)

    await page.keyboard.press('ArrowDown')
    await page.keyboard.press('Enter')
    await page.getByRole('dialog').getByTitle('Close').click()
    await page.getByRole('dialog').waitFor({ state: 'detached' })
    expect(await toggle.evaluate((element) => element === element.ownerDocument.activeElement)).toBe(true)
  })
})
