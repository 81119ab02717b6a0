/** Measures a play session with thousands of drops of the frame rate, in the real page. */
import { PAGE_URL } from '../../main/shell/chromium/page-address.ts'
import { tenantOf } from '../../studio/services/tenant-manager.ts'
import { startStudio } from '../../studio/studio.ts'
import { addHitch } from '../../studio/world/hitches.ts'
import { addPlaySession } from '../../studio/world/play-sessions.ts'
import { startBrowserHub } from '../../test/harness/browser-hub.ts'
import { signInAs } from '../../test/harness/sign-in-as.ts'
import type { Figure } from '../bench.ts'

const DROPS = 5000

/** Runs in the page. Selects the next drop and returns the time until the screen shows it. */
const CHOOSE_NEXT_MS = `new Promise((resolve) => {
  requestAnimationFrame(() => {
    const startMs = performance.now()
    const strip = document.querySelector('[role=group]')
    strip.dispatchEvent(new KeyboardEvent('keydown', { key: 'ArrowRight', bubbles: true, cancelable: true }))
    requestAnimationFrame(() => {
      const { port1, port2 } = new MessageChannel()
      port1.onmessage = () => resolve(performance.now() - startMs)
      port2.postMessage(null)
    })
  })
})`

async function chooseDrops(): Promise<Figure> {
  const studio = await startStudio()
  const { world } = studio
  tenantOf(world).defaultUserFlags = { kelvo_hitch_reporter: true }
  const ada = world.member('Ada Brandt', 'admin')
  const comet = world.game('Comet')
  const { row } = comet.build()
  const session = addPlaySession(world, row, ada)
  const startMs = Date.parse(session.session_started_at)
  for (let at = 0; at < DROPS; at++) {
    const occurred_at = new Date(startMs + at * 360).toISOString()
    addHitch(world, comet.id, row, { session_id: session.id, occurred_at, min_fps: at % 30 })
  }
  const { hub, page, stop } = await startBrowserHub({ studio: { buildVars: studio.hubVars } })
  try {
    await signInAs(ada.displayName, hub, studio)
    await page.goto(`${PAGE_URL}#/games/${comet.id}/sessions/${session.id}`)
    await page.reload()
    await page.getByRole('group').waitFor({ timeout: 60_000 })
    const times: number[] = []
    for (let run = 0; run < 15; run++) times.push(await page.evaluate<number>(CHOOSE_NEXT_MS))
    return {
      what: `choosing one of ${DROPS} FPS drops, until the screen shows it`,
      value: times.toSorted((a, b) => a - b)[Math.floor(times.length / 2)]!,
      unit: 'ms',
      atMost: 50,
    }
  } finally {
    await stop()
    await studio.stop()
  }
}

export default [chooseDrops]
