import type { Locator, Page, Route } from 'playwright-core'
import { expect, test } from 'vitest'

import { describeInBrowser } from './gallery-browser.ts'

const widthOf = async (element: Locator) => Math.round((await element.boundingBox())!.width)

async function drag(page: Page, handle: Locator, byX: number) {
  const box = (await handle.boundingBox())!
  const [x, y] = [box.x + box.width / 2, box.y + box.height / 2]
  await page.mouse.move(x, y)
  await page.mouse.down()
  await page.mouse.move(x + byX / 2, y, { steps: 5 })
  await page.mouse.move(x + byX, y, { steps: 5 })
  await page.mouse.up()
}

describeInBrowser('widgets in a real page', (open) => {
  test('a dragged column keeps its width, its cells follow, and a double click resets it', async () => {
    const page = await open('tables', { width: 1460, height: 900 })
    const table = page.locator('[data-table=ready]')
    const [head, others] = [table.locator('th').first(), table.locator('th:not(:first-child)')]
    const cell = table.locator('tbody td').first()
    const [before, neighbour] = [await widthOf(head), await widthOf(others.first())]

    await drag(page, table.locator('.tableResizer').first(), -60)
    await expect.poll(() => widthOf(head)).toBe(before - 60)
    expect([await widthOf(cell), await widthOf(others.first())]).toEqual([before - 60, neighbour])
    await page.mouse.move(5, 5)
    await table.locator('.tableResizer').first().dblclick()
    await expect.poll(() => widthOf(head)).toBe(before)
  })

  test('a long table contains only its visible rows, and scrolls to the last one', async () => {
    const page = await open('tables-speed', { width: 1460, height: 900 })
    await page.getByRole('button', { name: '5,000 cells' }).click()
    const rows = page.locator('.largeTable tbody tr:not(.tableSpacer)')
    await page.getByText('0, release candidate 0', { exact: true }).waitFor()
    expect(await rows.count()).toBeLessThan(60)
    await page.locator('.tableScroller').evaluate((scroller) => scroller.scrollTo(0, 1e9))
    await page.getByText('4999, release candidate 0', { exact: true }).waitFor()
    expect(await rows.count()).toBeLessThan(60)
    const [scroller, last] = [page.locator('.tableScroller'), rows.last()]
    const [box, row] = [(await scroller.boundingBox())!, (await last.boundingBox())!]
    expect(Math.round(row.y + row.height)).toBe(Math.round(box.y + box.height))
  })

  test('a table of column definitions scrolls if it is too high', async () => {
    const page = await open('tables', { width: 1460, height: 900 })
    const table = page.locator('.tanstackTable')
    expect((await table.boundingBox())!.height).toBe(340)
    await table.getByRole('row').last().scrollIntoViewIfNeeded()
    expect(await table.evaluate(({ scrollTop }) => scrollTop)).toBeGreaterThan(100)
  })

  test('tags can be sorted with the pointer and with the keyboard', async () => {
    const page = await open('records', { width: 1460, height: 900 })
    const list = page.getByRole('application')
    const handles = list.getByTitle(/^Move /)
    await handles.first().scrollIntoViewIfNeeded()
    const text = () => list.textContent()
    expect(await text()).toBe('Version-Platform-Configuration-Date')

    const [first, third] = [(await handles.first().boundingBox())!, (await handles.nth(2).boundingBox())!]
    await drag(page, handles.first(), third.x - first.x + 20)
    await expect.poll(text).toBe('Platform-Configuration-Version-Date')

    /** Presses a key and waits for the list's announcement to screen readers. */
    const press = async (key: string, told: string) => {
      await page.keyboard.press(key)
      await page.getByText(told).waitFor({ state: 'attached' })
    }
    /** Repeats the key, because the list ignores arrows while it measures its positions. */
    const move = async (key: string, told: string) => {
      const isTold = () => page.getByText(told).waitFor({ state: 'attached', timeout: 5000 })
      do await page.keyboard.press(key)
      while (
        !(await isTold().then(
          () => true,
          () => false,
        ))
      )
    }
    await handles.last().focus()
    await press('Space', 'moved over droppable area Date')
    await move('ArrowLeft', 'moved over droppable area Version')
    await press('Escape', 'cancelled')
    expect(await text()).toBe('Platform-Configuration-Version-Date')
    await handles.last().focus()
    await press('Space', 'moved over droppable area Date')
    await move('ArrowLeft', 'moved over droppable area Version')
    await press('Space', 'was dropped')
    await expect.poll(text).toBe('Platform-Configuration-Date-Version')
  })

  test('long names end with an ellipsis inside their panel, and a tooltip shows the full name', async () => {
    const page = await open('narrow', { width: 1460, height: 900 })
    const panel = (await page.locator('[data-panel=names]').boundingBox())!
    const bubble = page.locator('body > [role=tooltip]')
    const texts = ['Install harbour', 'is ready', 'D:\\kelvo', '0.14.2 / Windows', 'Crashed in']
    for (const text of texts) {
      const name = page.locator('[data-panel=names]').getByText(text)
      const box = (await name.boundingBox())!
      expect(box.x + box.width).toBeLessThanOrEqual(panel.x + panel.width)
      await name.hover()
      await expect.poll(() => bubble.textContent()).toBe(await name.textContent())
    }

    await page.getByRole('button', { name: 'Show more' }).waitFor()
    await page.getByRole('button', { name: 'Change the width' }).click()
    await page.getByRole('button', { name: 'Show more' }).waitFor({ state: 'detached' })
    await page.locator('[data-panel=names]').getByText(texts[0]!).hover()
    await bubble.waitFor({ state: 'detached' })
  })

  test('tabs scroll sideways if there is no space, and the current one is visible', async () => {
    const page = await open('narrow', { width: 1460, height: 900 })
    const isInSight = async (element: Locator) => {
      const [box, panel] = [
        await element.boundingBox(),
        await page.locator('[data-panel=rows]').boundingBox(),
      ]
      return box!.x >= panel!.x && box!.x + box!.width <= panel!.x + panel!.width
    }
    const last = page.getByRole('tab', { name: 'Nintendo Switch' })
    expect([await isInSight(last), await isInSight(page.locator('[aria-current=step]'))]).toEqual([
      false,
      true,
    ])
    await page.getByRole('tab', { name: 'Xbox' }).press('End')
    await page.keyboard.press('Enter')
    expect(await isInSight(last)).toBe(true)
    await page.locator('[data-panel=rows]').evaluate((panel) => (panel.style.width = '200px'))
    await expect.poll(() => isInSight(last)).toBe(true)
    await page.getByRole('tablist').hover()
    await page.mouse.wheel(0, -1000)
    await expect.poll(() => isInSight(page.getByRole('tab', { name: 'Xbox' }))).toBe(true)
  })

  test('a calendar can be opened and used with the keyboard, and opening it selects nothing', async () => {
    const page = await open('dates')
    for (const placeholder of ['Select a day', 'dd/mm/yyyy']) {
      const field = page.getByPlaceholder(placeholder)
      const before = await field.inputValue()
      await field.press('Enter')
      const calendar = page.getByRole('dialog')
      await calendar.waitFor()
      expect(await field.inputValue()).toBe(before)
      await page.keyboard.press('ArrowRight')
      await page.keyboard.press('Enter')
      await calendar.waitFor({ state: 'detached' })
      expect(await field.inputValue()).not.toBe(before)
      expect(await page.locator('input:focus').getAttribute('placeholder')).toBe(placeholder)
    }
  })

  test('a banner moves its text only if it does not fit in one line', async () => {
    const page = await open('messages', { width: 1200, height: 700 })
    const maintenance = page.locator('.bannerBox.maintenance').first()
    await maintenance.locator('.marquee').waitFor({ state: 'attached' })
    expect((await maintenance.boundingBox())!.height).toBe(36)
    await page.setViewportSize({ width: 2400, height: 700 })
    await maintenance.locator('.marquee').waitFor({ state: 'detached' })
  })

  test('the release notes run in a frame that has no access to the hub', async () => {
    const page = await open('messages')
    const script = `
      let reached = 'nothing'
      try { reached = parent.document.title } catch {}
      try { reached = localStorage.length } catch {}
      document.body.textContent = 'reached ' + reached`
    const isAsked = Promise.withResolvers<Route>()
    await page.route('https://docs.kelvo.example/**', (route) => isAsked.resolve(route))
    await page.getByRole('button', { name: 'Open the dialog' }).click()
    await page.getByRole('dialog').getByLabel('Loading').waitFor()
    const request = await isAsked.promise
    await request.fulfill({ contentType: 'text/html', body: `<body><script>${script}</script>` })
    await page.frameLocator('iframe').getByText('reached nothing').waitFor()
    await page.getByRole('dialog').getByText('Close').click()
    expect(await page.getByRole('dialog').count()).toBe(0)
  })
})
