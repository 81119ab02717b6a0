import { readdirSync } from 'node:fs'
import { setFlagsFromString } from 'node:v8'
import { runInNewContext } from 'node:vm'

import type { CDPSession, Page } from 'playwright-core'

import { PAGE_URL } from '../../../main/shell/chromium/page-address.ts'
import { fillSampleStudio } from '../../../studio/sample-studio.ts'
import { hostPlatform } from '../../../studio/sample/platforms.ts'
import { withIds } from '../../../studio/sample/addresses.ts'
import { startStudio } from '../../../studio/studio.ts'
import { startBrowserHub } from '../../../test/harness/browser-hub.ts'
import { openTestRoom } from '../../../test/tools/devkits/test-room.ts'
import { requireBrowser } from '../../browser.ts'
import { signInAs } from '../../sign-in-as.ts'

const CARDS = 200

/** Runs in the page: leads to an address as a link does. The page's router is known to React alone. */
const GO = `window.go = (address) => {
  const root = document.getElementById('root')
  const fibers = [root[Object.keys(root).find((key) => key.startsWith('__reactContainer'))]]
  for (const { memoizedProps, sibling, child } of fibers) {
    if (memoizedProps?.navigator?.push) return memoizedProps.navigator.push(address)
    fibers.push(...[sibling, child].filter(Boolean))
  }
}`

/**
 * The sample studio with a channel of 200 cards, and Ada's hub. Devkits of all kinds come with a page that takes itself
 * for one of Windows, as only there cards offer them; it starts no game of another system.
 */
export async function startBusyHub({ hasDevkits = true } = {}) {
  if (!requireBrowser()) throw new Error('A shift is measured in an installed Chromium, Chrome or Edge.')
  const studio = await startStudio()
  fillSampleStudio(studio, { hasBanner: false })
  const comet = studio.world.game('Comet')
  const ada = studio.world.members.find(({ displayName }) => displayName === 'Ada Brandt')!
  const build = comet.version('2.0').build({ name: 'Long day', platform: hostPlatform, playable: true })
  const busy = comet.channel('Long day').subscribe(ada)
  for (let at = 0; at < CARDS; at++) busy.track(`Team ${at}`, build)

  const room = await openTestRoom()
  const { hub, page, stop } = await startBrowserHub({
    studio: { buildVars: studio.hubVars },
    ...room.hub,
    buildVars: { ...room.hub.buildVars, ...(hasDevkits && { PAGE_PLATFORM: 'win32' }) },
  })
  await signInAs(ada.displayName, hub, studio)
  const cdp = await page.context().newCDPSession(page)
  await cdp.send('Performance.enable', { timeDomain: 'threadTicks' })

  return {
    studio,
    comet,
    ada,
    hub,
    page,
    /** Begins anew at an address. */
    async open(address: string) {
      await page.goto(`${PAGE_URL}#${withIds(studio.world, address)}`)
      await page.reload()
      await page.getByRole('navigation').first().waitFor()
      await page.evaluate(GO)
    },
    /** The hub stays as it is, and shows another page. */
    go: (address: string) => page.evaluate(`go(${JSON.stringify(withIds(studio.world, address))})`),
    weigh: () => weigh(page, cdp),
    async stop() {
      await stop()
      await studio.stop()
      await room.close()
    },
  }
}
export type BusyHub = Awaited<ReturnType<typeof startBusyHub>>

setFlagsFromString('--expose-gc')
const collectGarbage = runInNewContext('gc') as () => void

/** What the hub holds once nothing is left that could go. */
async function weigh(page: Page, cdp: CDPSession) {
  // What the console has shown is kept for whoever opens the developer tools.
  await cdp.send('Runtime.enable')
  await cdp.send('Runtime.discardConsoleEntries')
  for (let time = 0; time < 3; time++) {
    await cdp.send('HeapProfiler.collectGarbage')
    collectGarbage()
  }
  const { nodes, jsEventListeners } = await cdp.send('Memory.getDOMCounters')
  const { metrics } = await cdp.send('Performance.getMetrics')
  const find = (name: string) => metrics.find((metric) => metric.name === name)!.value
  return {
    nodes,
    listeners: jsEventListeners,
    pageMB: find('JSHeapUsedSize') / 1e6,
    mainMB: process.memoryUsage().heapUsed / 1e6,
    timers: process.getActiveResourcesInfo().filter((name) => name === 'Timeout').length,
    files: process.platform === 'linux' ? readdirSync('/proc/self/fd').length : 0,
  }
}
export type Weight = Awaited<ReturnType<typeof weigh>>
