/** Every screen of the hub with a studio that is first slow, then broken, and then works again. */
import { afterAll, afterEach, beforeAll, describe, expect, onTestFinished, test } from 'vitest'

import { hasBrowser } from '../harness/browser-hub.ts'
import { untilQuiet } from '../harness/use-screen.ts'
import { namesOf, startBadDay } from './bad-day.ts'
import type { BadDay } from './bad-day.ts'
import { screens } from './screens.ts'

const CONTENT = ':is(main, [role=dialog])'
const WAITING = `${CONTENT} [aria-label=Loading]`

/** Runs in the page. Records all lines that the page shows from now on, and whether it has shown a loading state. */
const LISTEN = `{
  window.said = new Set()
  window.hasWaited = false
  new MutationObserver(() => {
    window.hasWaited ||= document.querySelector('${WAITING}') !== null
    for (const line of document.body.innerText.split('\\n')) window.said.add(line.trim())
  }).observe(document, { subtree: true, childList: true, characterData: true })
}`

/** Texts for empty lists. They must not appear before the data has loaded. */
const EMPTY = /^(no|nothing)\b|\byet\b|\bempty\b/i
/** If a version cannot be loaded, its page shows this text below the error. */
const KNOWN = ['No latest stable build yet']

describe.runIf(hasBrowser)('screens with a slow or broken studio', () => {
  let day: BadDay
  beforeAll(async () => {
    day = await startBadDay()
  })
  afterAll(() => day?.stop())
  afterEach(() => day.heal())

  test.each(namesOf(screens))('$screen', async (row) => {
    const { page, studio } = day
    const waiting = page.locator(`${WAITING}:visible`)
    const told = page.locator(`${CONTENT} [role=alert]:visible`).filter({ hasText: /\w/ })
    await day.goToDoor(row)

    await page.evaluate(LISTEN)
    const answers = Promise.withResolvers<void>()
    onTestFinished(() => answers.resolve())
    const asked = studio.requests.length
    const heal = studio.faults.every('*', { until: answers.promise, status: 500 })
    await day.enter(row)
    await page.evaluate(untilQuiet(150))
    // Some screens show only data of the hub itself.
    if (studio.requests.length === asked) return

    await day.hurry(async () => {
      answers.resolve()
      await expect.poll(() => waiting.count()).toBe(0)
    })
    const hasFailed = (await told.count()) > 0
    if (hasFailed) expect(await page.evaluate('hasWaited')).toBe(true)
    heal()
    await expect
      .poll(async () => {
        // Some screens retry on their own, so the button may already be gone.
        const again = told.getByRole('button', { name: /^(Refresh|Retry)$/ }).first()
        if (hasFailed) await again.click({ timeout: 1000 }).catch(() => {})
        await day.settled()
        return told.count()
      })
      .toBe(0)

    const said = await page.evaluate<string[]>('[...said]')
    const shown = await page.locator('body').innerText()
    const untrue = said.filter((line) => EMPTY.test(line) && !shown.includes(line))
    expect(untrue.filter((line) => !KNOWN.includes(line))).toEqual([])
  })
})
