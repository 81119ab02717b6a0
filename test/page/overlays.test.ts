import type { Locator } from 'playwright-core'
import { expect, test } from 'vitest'

import { describeInBrowser } from './gallery-browser.ts'

const boxOf = async (element: Locator) => {
  const box = await element.boundingBox()
  if (!box) throw new Error('The element is not visible.')
  return { ...box, right: box.x + box.width, bottom: box.y + box.height }
}

const rounded = (...values: number[]) => values.map(Math.round)

describeInBrowser('overlays in a real page', (open) => {
  test("a viewport-aware tooltip is 14 px away from its anchor, and aligned with the anchor's outer edge", async () => {
    const page = await open('edges')
    for (const corner of ['top left', 'top right', 'bottom left', 'bottom right']) {
      const [vertical = '', horizontal = ''] = corner.split(' ')
      await page.locator(`[data-anchor="${corner}"]`).hover()
      const anchor = await boxOf(page.locator(`[data-anchor="${corner}"]`))
      const tip = await boxOf(page.locator(`.tip.${vertical}.${horizontal}`))
      const gap = vertical === 'top' ? tip.y - anchor.bottom : anchor.y - tip.bottom
      const isAtSide = gap < 0
      const sideGap = horizontal === 'left' ? tip.x - anchor.right : anchor.x - tip.right
      const edge = isAtSide
        ? vertical === 'top'
          ? tip.y - anchor.y
          : tip.bottom - anchor.bottom
        : horizontal === 'left'
          ? tip.x - anchor.x
          : tip.right - anchor.right
      expect([corner, ...rounded(isAtSide ? sideGap : gap, edge)]).toEqual([corner, 14, 0])
    }
  })

  test('a tooltip moves when its content grows', async () => {
    const page = await open('edges')
    const button = page.getByRole('button', { name: 'Copy', exact: true })
    await button.hover()
    const distance = async () => (await boxOf(button)).x - (await boxOf(page.locator('.forced'))).right
    expect(Math.round(await distance())).toBe(14)
    await button.click()
    await page.getByText('Copied to the clipboard').waitFor()
    expect(Math.round(await distance())).toBe(14)
  })

  test('a disabled button still shows the reason in a tooltip', async () => {
    const page = await open('edges')
    await page.getByRole('button', { name: 'Download' }).hover({ force: true })
    await page.getByRole('tooltip', { name: '' }).filter({ hasText: 'Subscribe first' }).waitFor()
  })

  test('a line that does not fit ends in dots, and a click shows the rest below it', async () => {
    const page = await open('edges')
    const outer = page.locator('.narrow')
    await outer.evaluate((element) => (element.style.width = '400px'))
    await page.getByText('...', { exact: true }).waitFor({ state: 'detached' })
    await outer.click()
    await outer.evaluate((element) => (element.style.width = '120px'))
    await page.getByText('...', { exact: true }).waitFor()
    await outer.click()
    const popOut = page.getByText('-lang=en').last()
    const [below, above] = [await boxOf(popOut.locator('..')), await boxOf(outer)]
    expect(rounded(below.x, below.y, below.width)).toEqual(rounded(above.x, above.bottom, 120))
    await page.mouse.click(5, 5)
    expect(await page.getByText('-lang=en').count()).toBe(1)
  })

  test('menus and calendars stay inside the window in every corner', async () => {
    const size = { width: 1000, height: 700 }
    const page = await open('edges', size)
    const openers = [
      [page.getByText(/^Build, /), page.locator('.dropdownLayer')],
      [page.getByRole('button', { name: 'Actions' }), page.getByRole('menuitem', { name: 'harbour-4821' })],
      [page.getByPlaceholder('dd/mm/yyyy'), page.locator('.popupBox')],
    ] as const
    for (const [opener, floating] of openers) {
      for (const corner of [0, 1, 2, 3]) {
        await opener.nth(corner).click()
        const box = await boxOf(floating)
        expect([box.x >= 0, box.y >= 0, box.right <= size.width, box.bottom <= size.height]).toEqual([
          true,
          true,
          true,
          true,
        ])
        await page.mouse.click(500, 20)
        await floating.waitFor({ state: 'detached' })
      }
    }
  })

  test('scrolling closes a layered menu', async () => {
    const page = await open('edges')
    await page.getByText('Build, top left').click()
    await page.locator('.dropdownLayer').waitFor()
    await page.mouse.wheel(0, 40)
    await page.locator('.dropdownLayer').waitFor({ state: 'detached' })
  })

  test('a shortened text shows its full text in a tooltip, and a complete one shows none', async () => {
    const page = await open('texts/text')
    await page.getByText('Nightly').first().hover()
    expect(await page.locator('body > [role=tooltip]').count()).toBe(0)
    await page.getByText('Release candidates').first().hover()
    const bubble = page.locator('body > [role=tooltip]')
    expect(await bubble.textContent()).toContain('night ferry')
    expect((await boxOf(bubble)).y).toBeGreaterThanOrEqual(8)
  })

  test("a toast appears above dialogs that were open before, and does not cover the assistant's text field", async () => {
    const page = await open('toasts/toast', { width: 1000, height: 700 })
    const scrim = '<div popover="manual" style="inset: 0; width: 100vw; height: 100vh"></div>'
    const field = '<div style="position: fixed; inset: 500px 0 0; anchor-name: --composer"></div>'
    await page.evaluate(`document.body.insertAdjacentHTML('beforeend', '${scrim}${field}')`)
    await page.evaluate(`document.querySelector('body > [popover]').showPopover()`)
    await page.getByRole('button', { name: 'Show one' }).first().dispatchEvent('click')
    const toast = page.getByRole('log')
    await toast.getByText('Successfully left').click()
    expect((await boxOf(toast)).bottom).toBe(500 - 16)
  })

  test('a toast with an endless text leaves room for two others', async () => {
    const page = await open('toasts/toast', { width: 1000, height: 700 })
    const toast = page.locator('[class*=toastNotificationPositive]')
    await toast
      .getByText('Successfully left')
      .evaluate((text) => (text.textContent = 'The tool has failed. '.repeat(500)))
    expect((await boxOf(toast)).height).toBeLessThan(700 / 3)
  })
})
