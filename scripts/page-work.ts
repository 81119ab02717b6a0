import type { Page } from 'playwright-core'

/**
 * Returns a function that gives the CPU time of the page's main thread so far, in ms. Other programs do not increase
 * it.
 */
export async function watchPageWork(page: Page): Promise<() => Promise<number>> {
  const session = await page.context().newCDPSession(page)
  await session.send('Performance.enable', { timeDomain: 'threadTicks' })
  return async () => {
    const { metrics } = await session.send('Performance.getMetrics')
    return 1000 * metrics.find(({ name }) => name === 'TaskDuration')!.value
  }
}

/** Runs in the page. */
const MEASURE_STALLS = `
  let longestMs = 0
  let lastMs = performance.now()
  const { port1, port2 } = new MessageChannel()
  port1.onmessage = () => {
    const nowMs = performance.now()
    longestMs = Math.max(longestMs, nowMs - lastMs)
    lastMs = nowMs
    port2.postMessage(null)
  }
  port2.postMessage(null)
  window.takeLongestStall = () => {
    const takenMs = longestMs
    longestMs = 0
    return takenMs
  }
`

/** Returns a function that gives the longest time since its last call in which the page was blocked. */
export async function watchStalls(page: Page): Promise<() => Promise<number>> {
  await page.evaluate(MEASURE_STALLS)
  return () => page.evaluate<number>('takeLongestStall()')
}
