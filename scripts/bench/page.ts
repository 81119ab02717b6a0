/** What it costs the page to follow a long list of installed builds, as "My builds" does. */
import path from 'node:path'

import { downloadManager } from '../../main/build-downloader/manager/download-manager.ts'
import { sleep } from '../../shared/core/clock.ts'
import type { Control } from '../../shared/installers/control.ts'
import type { Progress } from '../../shared/installers/progress.ts'
import { startBrowserHub } from '../../test/harness/browser-hub.ts'
import type { BrowserHub } from '../../test/harness/browser-hub.ts'
import { openProxies } from '../../test/harness/proxies-page.ts'
import type { Figure } from '../bench.ts'

const BUILDS = 300
/**
 * For each build, so the hub holds 300 × 1000 = 300,000 blocks in all.
 */
const BLOCKS = 1000
const ROUNDS = 30
const ROUND_MS = 100

/**
 * Makes the progress of one build whose blocks with an even index are written: 500 of 1000, or
 * 32,768,000 of 65,536,000 bytes.
 */
function halfInstalled(controlId: string): Progress {
  const blocks = Array.from({ length: BLOCKS }, (_, at) => [
    `block${at}`,
    { written: at % 2 === 0, size: 65_536, sourceIsRemote: true, tempFileName: 'a', reconstructed: false },
  ])
  const file = { committed: false, isDelta: true, size: BLOCKS * 65_536, blocks: Object.fromEntries(blocks) }
  return {
    v: '1-lazy',
    status: 'installing',
    buildId: controlId,
    appVersion: '1.0',
    obsoleteFiles: {},
    files: { 'game.pak': file },
  }
}

/**
 * Fills the hub before the page starts to watch, so the page finds all builds already there. The
 * returned pairs are used again to send progress later.
 */
async function fillHub({ hub, folder }: BrowserHub): Promise<(readonly [Control, Progress])[]> {
  const manager = hub.use(downloadManager)
  const builds = Array.from({ length: BUILDS }, (_, at) => {
    // The index fills the last group, so build 7 gets an id that ends in 000000000007. The ids are
    // unique, as the page counts the builds by them.
    const controlId = `00000000-0000-4000-8000-${String(at).padStart(12, '0')}`
    return [{ controlId, appDirectory: path.join(folder, controlId) }, halfInstalled(controlId)] as const
  })
  for (const [control, progress] of builds) {
    manager.controls.set(control.controlId, control)
    // Awaited one by one, so all progress is stored before the measurement begins.
    await manager.progressCache.hardSync(control, progress)
  }
  return builds
}

/** Runs in the page: keeps the longest time in which it could do nothing else. */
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

/** Runs in the page, as when all cards are mounted in one go. */
const watchAll = (ids: string[]) => `
  window.known = new Set()
  const { downloadManagerProxy: downloads } = proxies
  for (const id of ${JSON.stringify(ids)}) {
    downloads.activityPubSub.subscribe(id, () => {})
    downloads.installationStatusPubSub.subscribe(id, () => known.add(id))
    downloads.installationPreparationPubSub.subscribe(id, () => {})
    downloads.verificationPubSub.subscribe(id, () => {})
  }
`

/**
 * Measures two phases with one meter: first the page subscribes to all builds, then all of them
 * report progress again and again.
 */
async function followBuilds(): Promise<Figure[]> {
  const hub = await startBrowserHub()
  try {
    const builds = await fillHub(hub)
    const { page } = hub
    await openProxies(page)
    // The meter has to run before the page subscribes, or the stall of the subscribing itself
    // would be missed.
    await page.evaluate(MEASURE_STALLS)
    // Reading the meter also sets it back to zero, so each phase reports its own longest stall.
    const takeLongestStall = () => page.evaluate<number>('takeLongestStall()')

    const startMs = performance.now()
    await page.evaluate(watchAll(builds.map(([{ controlId }]) => controlId)))
    // The set in the page holds ids, so several messages about one build count once. The wait ends
    // when each of the 300 builds has reported its status.
    await page.waitForFunction(`known.size === ${BUILDS}`)
    const knownMs = performance.now() - startMs
    const beginStallMs = await takeLongestStall()

    const { progressCache } = hub.hub.use(downloadManager)
    for (let round = 0; round < ROUNDS; round++) {
      // Not awaited, so that all 300 builds report at once, which is the hardest case for the
      // page.
      for (const [control, progress] of builds) void progressCache.sync(control, progress)
      // With 30 rounds of 100 ms, this phase lasts at least 3 s.
      await sleep(ROUND_MS)
    }
    const followStallMs = await takeLongestStall()
    return [
      {
        what: `page begins to watch ${BUILDS} builds: longest stall`,
        value: beginStallMs,
        unit: 'ms',
        atMost: 100,
      },
      { what: '… until it knows the state of each', value: knownMs, unit: 'ms', atMost: 1000 },
      { what: 'all of them tell of progress: longest stall', value: followStallMs, unit: 'ms', atMost: 50 },
    ]
  } finally {
    await hub.stop()
  }
}

export default [followBuilds]
