import type { Page } from 'playwright-core'
import { expect, test } from 'vitest'

import { describeInBrowser } from './gallery-browser.ts'

const widthsOf = (page: Page) =>
  page
    .locator('th')
    .evaluateAll((cells) => cells.map((cell) => Math.round(cell.getBoundingClientRect().width)))

async function dragHandle(page: Page, column: number, distance: number): Promise<void> {
  const box = await page.getByRole('button').nth(column).boundingBox()
  const [x, y] = [box!.x + box!.width / 2, box!.y + box!.height / 2]
  await page.mouse.move(x, y)
  await page.mouse.down()
  await page.mouse.move(x + distance, y, { steps: 5 })
  // The drag must also end if the mouse button is released outside the table.
  await page.mouse.move(x + distance, 600)
  await page.mouse.up()
}

describeInBrowser('columns that can be dragged', (open) => {
  test('keep their new width over a reload, without changing the others', async () => {
    const page = await open('page-utilities/columns', { width: 1400, height: 700 })
    const [first = 0, second, third] = await widthsOf(page)
    await dragHandle(page, 0, 60)
    await expect.poll(() => widthsOf(page)).toEqual([first + 60, second, third])
    expect(await page.locator('tr > :last-child.emptyTd').count()).toBe(3)

    await page.reload()
    await page.waitForSelector('table.resized')
    expect((await widthsOf(page))[0]).toBe(first + 60)
  })

  test('never get narrower than their title, and a double click resets them', async () => {
    const page = await open('page-utilities/columns', { width: 1400, height: 700 })
    const before = await widthsOf(page)
    await dragHandle(page, 1, -1000)
    const title = await page.getByText('Affected users').boundingBox()
    await expect.poll(async () => (await widthsOf(page))[1]).toBe(Math.round(title!.width + 21))
    await page.getByRole('button').nth(1).dblclick()
    await expect.poll(() => widthsOf(page)).toEqual(before)
    expect(await page.locator('.emptyTd, .resized, .resized-th').count()).toBe(0)
  })

  test('keep their width when the window is resized, while the others follow the window', async () => {
    const page = await open('page-utilities/columns', { width: 1400, height: 700 })
    const [first = 0, second = 0] = await widthsOf(page)
    await dragHandle(page, 0, 40)
    await page.setViewportSize({ width: 1200, height: 700 })
    await expect.poll(async () => (await widthsOf(page))[1]).toBeLessThan(second)
    expect((await widthsOf(page))[0]).toBe(first + 40)
  })
})
