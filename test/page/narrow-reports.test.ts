import type { Locator } from 'playwright-core'
import { afterAll, beforeAll, describe, expect, test } from 'vitest'

import { hitchesOf } from '../../studio/world/hitches.ts'
import { hasBrowser } from '../harness/browser-hub.ts'
import { startSampleHub } from '../harness/sample-hub.ts'
import type { SampleHub } from '../harness/sample-hub.ts'

/** The last one is the smallest window at a zoom of 125 %. */
const WIDTHS = [1460, 1280, 1200, 1140, 1000, 800]

async function edgesOf(element: Locator) {
  const { x, width } = (await element.boundingBox())!
  return { width, right: Math.round(x + width) }
}

describe.runIf(hasBrowser)('reports in narrow windows', () => {
  let desk: SampleHub
  beforeAll(async () => {
    desk = await startSampleHub()
    await desk.signIn('Ada Brandt')
  })
  afterAll(() => desk?.stop())

  test.each([
    { list: 'hitches/list', name: 'Level / Map' },
    { list: 'hitches/aggregated', name: 'Level / Map' },
    { list: 'sessions', name: 'User' },
    { list: 'crash/issue', name: 'Crash' },
    { list: 'crash/event', name: 'Event' },
  ])('$list shows its last column, and leaves enough space for "$name"', async ({ list, name }) => {
    const { page, open } = desk
    await open(`/games/{Harbor Lights}/${list}`)
    await page.locator('tbody tr').first().waitFor()
    for (const width of WIDTHS) {
      await page.setViewportSize({ width, height: 700 })
      const table = await edgesOf(page.locator('.scrollTable'))
      const last = await edgesOf(page.locator('th:visible').last())
      const named = await edgesOf(page.getByRole('columnheader', { name, exact: true }))
      expect(last.right, `at ${width}`).toBeLessThanOrEqual(table.right)
      expect(named.width, `at ${width}`).toBeGreaterThan(90)
    }
  })

  test('a duration with many digits still shows its unit', async () => {
    const { page, open, studio } = desk
    for (const hitch of hitchesOf(studio.world)) hitch.duration_ms += 0.123456789012
    await open('/games/{Harbor Lights}/hitches/list')
    const row = page.locator('tbody tr').first()
    const cell = await edgesOf(row.getByRole('cell', { name: '.1234567' }))
    const unit = await edgesOf(row.getByText('ms', { exact: true }))
    expect(unit.right).toBeLessThan(cell.right)
  })

  test('the button above a crash does not cover the text beside it', async () => {
    const { page, open } = desk
    await page.setViewportSize({ width: WIDTHS.at(-1)!, height: 560 })
    await open('/games/{Harbor Lights}/crash/issue/{Undo of a deleted}')
    await page.getByRole('button', { name: 'Analyze' }).waitFor()
    const message = page.getByText('Message', { exact: true })
    expect(await message.evaluate((word) => word.scrollWidth - word.clientWidth)).toBe(0)
  })
})
