/** Measures the page of a member with 300 installed builds in a real browser. */
import { startGallery } from '../../test/page/gallery.ts'
import type { Measurement } from '../bench.ts'
import { requireBrowser } from '../browser.ts'

/** Runs in the page. Measures from the press until the rows are painted. */
const SHOW_MS = `new Promise((resolve) => {
  const button = [...document.querySelectorAll('button')].find((one) => one.textContent === 'Show 300 builds')
  const startedMs = performance.now()
  button.click()
  requestAnimationFrame(() => setTimeout(() => resolve(performance.now() - startedMs)))
})`

/** Only the fastest run counts, since other programs may slow down the rest. */
const RUNS = 5

const showBuilds: Measurement = async () => {
  const executablePath = requireBrowser()
  if (!executablePath) throw new Error('The benchmark needs an installed Chromium, Chrome or Edge.')
  // React's development build would take several times as long.
  process.env['NODE_ENV'] = 'production'
  const gallery = await startGallery(executablePath)
  try {
    const times: number[] = []
    for (let run = 0; run < RUNS; run++) {
      const page = await gallery.open('my-builds', { width: 1460, height: 900 })
      times.push(await page.evaluate<number>(SHOW_MS))
      await page.close()
    }
    return {
      what: '300 installed builds, from their data to the screen',
      value: Math.min(...times),
      unit: 'ms',
      atMost: 50,
    }
  } finally {
    await gallery.stop()
  }
}

export default [showBuilds]
