/** Uses the widgets in a real browser, as a member would. */
import type { Page } from 'playwright-core'

import { startGallery } from '../../test/page/gallery.ts'
import type { Figure, Measurement } from '../bench.ts'
import { requireBrowser } from '../browser.ts'

async function measure(run: (page: Page) => Promise<readonly Figure[]>): Promise<readonly Figure[]> {
  const executablePath = requireBrowser()
  if (!executablePath) throw new Error('The benchmark needs an installed Chromium, Chrome or Edge.')
  const gallery = await startGallery(executablePath)
  try {
    const page = await gallery.open('tables-speed', { width: 1460, height: 800 })
    return await run(page)
  } finally {
    await gallery.stop()
  }
}

const press = (page: Page, name: string) => page.getByRole('button', { name }).click()

/** Reads a figure that the page itself has measured. */
const ask = <Value>(page: Page, what: 'layoutReads' | 'framesMs') =>
  page.evaluate<Value>(`window.speedWatch.${what}`)

/** Returns the times between frames while `act` runs, the longest first. */
async function watchFrames(page: Page, act: () => Promise<unknown>): Promise<number[]> {
  const before = (await ask<number[]>(page, 'framesMs')).length
  await act()
  const frames = (await ask<number[]>(page, 'framesMs')).slice(before)
  return frames
    .slice(1)
    .map((timeMs, index) => timeMs - frames[index]!)
    .toSorted((a, b) => b - a)
}

const drawCells: Measurement = () =>
  measure(async (page) => {
    const before = await ask<number>(page, 'layoutReads')
    await press(page, 'Draw 2,000 cells')
    await page.getByText('99, release candidate 19', { exact: true }).waitFor({ state: 'attached' })
    const reads = (await ask<number>(page, 'layoutReads')) - before
    // The 20 column heads measure their width together, once.
    return [{ what: 'layout reads while 2,000 table cells render', value: reads, unit: '', atMost: 100 }]
  })

const dragColumn: Measurement = () =>
  measure(async (page) => {
    await press(page, 'Draw 12 × 5,000 cells')
    await page.getByText('0, release candidate 0', { exact: true }).waitFor()
    const handle = (await page.locator('.tableResizer').first().boundingBox())!
    const [x, y] = [handle.x + handle.width - 2, handle.y + 8]
    await page.mouse.move(x, y)
    await page.mouse.down()
    const frames = await watchFrames(page, async () => {
      for (let step = 0; step < 120; step += 1) await page.mouse.move(x + 200 * Math.sin(step / 20), y)
    })
    await page.mouse.up()
    return [
      {
        what: 'slowest frame of 100 while a column of 12 × 5,000 cells is dragged',
        value: frames[Math.floor(frames.length / 100)]!,
        unit: 'ms',
        // Two frames of a 60 Hz screen.
        atMost: 34,
      },
    ]
  })

const filterLines: Measurement = () =>
  measure(async (page) => {
    const startedMs = performance.now()
    const frames = await watchFrames(page, async () => {
      await press(page, 'Filter 100,000 lines')
      await page.getByText('5000 lines').waitFor()
    })
    const tookMs = performance.now() - startedMs
    return [
      {
        what: '100,000 log lines filtered, from the click to the result',
        value: tookMs,
        unit: 'ms',
        atMost: 1000,
      },
      { what: '… longest time without a frame', value: frames[0]!, unit: 'ms', atMost: 50 },
    ]
  })

export default [drawCells, dragColumn, filterLines]
