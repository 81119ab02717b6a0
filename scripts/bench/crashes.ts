/** The reports of crashes, in the real page. */
import { PAGE_URL } from '../../main/shell/chromium/page-address.ts'
import { startStudio } from '../../studio/studio.ts'
import { startBrowserHub } from '../../test/harness/browser-hub.ts'
import type { Figure } from '../bench.ts'
import { signInAs } from '../sign-in-as.ts'

const EVENTS = 5000

/** Runs in the page: turns the wheel over a list, and gives the longest time between two pictures. */
const SCROLL_MS = `new Promise((resolve) => {
  const list = document.querySelector('ul:has(> li [aria-current])')
  const { scrollHeight } = list
  let longestMs = 0
  let lastMs = performance.now()
  const turn = (frame) => {
    requestAnimationFrame((nowMs) => {
      if (frame > 1) longestMs = Math.max(longestMs, nowMs - lastMs)
      lastMs = nowMs
      list.scrollTop = (scrollHeight * frame) / 120
      if (frame < 120) turn(frame + 1)
      else resolve(longestMs)
    })
  }
  turn(0)
})`

async function scrollThroughEvents(): Promise<Figure> {
  const studio = await startStudio()
  const ada = studio.world.member('Ada Brandt', 'admin')
  const comet = studio.world.game('Comet')
  const crash = comet.crash('Lantern outlives its light', { build: comet.build(), times: EVENTS })
  const { hub, page, stop } = await startBrowserHub({ studio: { buildVars: studio.hubVars } })
  try {
    await signInAs(ada.displayName, hub, studio)
    const last = crash.events.at(-1)!.id
    await page.goto(`${PAGE_URL}#/games/${comet.id}/crash/issue/${crash.issueId}?eventId=${last}`)
    await page.reload()
    await page.locator('[aria-current=true][class*=subSidebarItem]').waitFor({ timeout: 300_000 })
    const times: number[] = []
    for (let run = 0; run < 3; run++) times.push(await page.evaluate<number>(SCROLL_MS))
    return {
      what: `scrolling through ${EVENTS} crashes of one cause: slowest picture`,
      value: Math.min(...times),
      unit: 'ms',
      atMost: 34,
    }
  } finally {
    await stop()
    await studio.stop()
  }
}

export default [scrollThroughEvents]
