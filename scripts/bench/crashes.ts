/** Measures the crash reports in the real page. */
import type { Page } from 'playwright-core'

import { PAGE_URL } from '../../main/shell/chromium/page-address.ts'
import { startStudio } from '../../studio/studio.ts'
import type { CrashOptions } from '../../studio/world/builders.ts'
import { startBrowserHub } from '../../test/harness/browser-hub.ts'
import { signInAs } from '../../test/harness/sign-in-as.ts'
import type { Figure } from '../bench.ts'
import { watchPageWork } from '../page-work.ts'

/** Opens the only crash of a game. */
async function withCrash<T>(options: Partial<CrashOptions>, measure: (page: Page) => Promise<T>): Promise<T> {
  const studio = await startStudio()
  const ada = studio.world.member('Ada Brandt', 'admin')
  const comet = studio.world.game('Comet')
  const crash = comet.crash('Lantern outlives its light', { build: comet.build(), ...options })
  const { hub, page, stop } = await startBrowserHub({ studio: { buildVars: studio.hubVars } })
  try {
    await signInAs(ada.displayName, hub, studio)
    const last = crash.events.at(-1)!.id
    await page.goto(`${PAGE_URL}#/games/${comet.id}/crash/issue/${crash.issueId}?eventId=${last}`)
    await page.reload()
    await page.locator('[aria-current=true][class*=subSidebarItem]').waitFor({ timeout: 300_000 })
    return await measure(page)
  } finally {
    await stop()
    await studio.stop()
  }
}

/** Runs in the page. Scrolls through a list and returns the longest time between two frames. */
const scrollMs = (list: string) => `new Promise((resolve) => {
  const list = document.querySelector('${list}')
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

/** Returns the shortest time, since other programs may slow down some of the runs. */
async function bestOf(runs: number, measure: () => Promise<number>): Promise<number> {
  const times: number[] = []
  for (let run = 0; run < runs; run++) times.push(await measure())
  return Math.min(...times)
}

const OPEN_LIST = '[role=tabpanel]:not([hidden]) ul'
const A_PICTURE_LATE = { unit: 'ms', atMost: 34 }
const EVENTS = 5000

const scrollThroughEvents = (): Promise<Figure> =>
  withCrash({ times: EVENTS }, async (page) => ({
    what: `scrolling through ${EVENTS} crashes of one cause: slowest frame`,
    value: await bestOf(3, () => page.evaluate<number>(scrollMs('ul:has(> li [aria-current])'))),
    ...A_PICTURE_LATE,
  }))

const LINES = 100_000

/** Runs in the page while a member types. Records the longest time between two frames. */
const WATCH_PICTURES = `
  let lastMs = performance.now()
  window.slowestPictureMs = 0
  const watch = (nowMs) => {
    window.slowestPictureMs = Math.max(window.slowestPictureMs, nowMs - lastMs)
    lastMs = nowMs
    requestAnimationFrame(watch)
  }
  requestAnimationFrame(watch)
`

const readLog = (): Promise<Figure[]> =>
  withCrash({ logLines: LINES }, async (page) => {
    await page.getByRole('tab', { name: 'Log' }).click()
    await page.getByText('Comet starts').waitFor()
    const box = page.getByPlaceholder('Search Log')
    const matches = page.locator('.searchNavigator > span')
    await page.evaluate(WATCH_PICTURES)

    const type = async () => {
      await box.fill('')
      await matches.waitFor({ state: 'detached' })
      await page.evaluate('slowestPictureMs = 0')
      await box.pressSequentially('slot_12', { delay: 60 })
      await matches.waitFor()
      return page.evaluate<number>('slowestPictureMs')
    }
    const workMs = await watchPageWork(page)
    const search = async () => {
      await box.fill('')
      await matches.waitFor({ state: 'detached' })
      const beforeMs = await workMs()
      await box.fill('lamp')
      await matches.waitFor()
      return (await workMs()) - beforeMs
    }
    const scroll = () => page.evaluate<number>(scrollMs(OPEN_LIST))
    return [
      {
        what: `search in ${LINES} lines of a log: CPU time of the page`,
        value: await bestOf(5, search),
        unit: 'ms',
        atMost: 50,
      },
      { what: '… typing there: slowest frame', value: await bestOf(3, type), ...A_PICTURE_LATE },
      { what: '… scrolling there: slowest frame', value: await bestOf(3, scroll), ...A_PICTURE_LATE },
    ]
  })

const FRAMES = 20_000

/** Endless recursion leaves such a stack behind. */
const scrollThroughStack = (): Promise<Figure> => {
  const frame = { function: 'Scene::Draw', location: 'Source/Scene.cpp', module: 'Comet', is_ignored: false }
  const callstack = Array.from({ length: FRAMES }, (_, at) => ({ ...frame, line_number: at }))
  return withCrash({ callstack }, async (page) => {
    await page.getByText('Scene::Draw').first().waitFor()
    return {
      what: `scrolling through a stack of ${FRAMES} frames: slowest frame`,
      value: await bestOf(3, () => page.evaluate<number>(scrollMs(OPEN_LIST))),
      ...A_PICTURE_LATE,
    }
  })
}

const CONTEXT_MEGABYTES = 10
const contextLine = '  <Setting name="r.Shadow.Distance">4000</Setting>\n'
const context = contextLine.repeat((CONTEXT_MEGABYTES * 1024 * 1024) / contextLine.length)

/** Runs in the page. Records when the file has been read. */
const NOTE_END = `
  const { read } = ReadableStreamDefaultReader.prototype
  ReadableStreamDefaultReader.prototype.read = async function () {
    const result = await read.call(this)
    if (result.done) window.readMs = performance.now()
    return result
  }
`

/** Runs in the page. Measures from then until the text is on the screen. */
const APPEARS_MS = `new Promise((resolve) => {
  const look = () => {
    const { textContent } = document.querySelector('[role=tabpanel]:not([hidden])')
    if (textContent.startsWith('  <Setting')) setTimeout(() => resolve(performance.now() - readMs))
    else requestAnimationFrame(look)
  }
  look()
})`

const openContext = async (): Promise<Figure> => {
  const { promise: isOpen, resolve: open } = Promise.withResolvers<void>()
  const value = await withCrash({}, async (page) => {
    await page.route('**/crash.xml*', async (route) => {
      await isOpen
      await route.fulfill({ body: context, headers: { 'access-control-allow-origin': '*' } })
    })
    await page.addInitScript(NOTE_END)
    await page.reload()
    await page.getByRole('tab', { name: 'Crash Context' }).click()
    open()
    return page.evaluate<number>(APPEARS_MS)
  })
  return { what: `a crash context of ${CONTEXT_MEGABYTES} MB appears`, value, unit: 'ms', atMost: 300 }
}

export default [scrollThroughEvents, readLog, scrollThroughStack, openContext]
