/** Every screen of the hub on a bad day: the studio is slow, then it is broken, then it is well again. */
import { afterAll, afterEach, beforeAll, describe, expect, onTestFinished, test } from 'vitest'

import { hasBrowser } from '../harness/browser-hub.ts'
import { untilQuiet } from '../harness/use-screen.ts'
import { namesOf, startBadDay } from './bad-day.ts'
import type { BadDay } from './bad-day.ts'
import { screens } from './screens.ts'

const CONTENT = ':is(main, [role=dialog])'
const WAITING = `${CONTENT} [aria-label=Loading]`

/** Runs in the page: from now on each line that it shows is kept, if only for a moment, and whether it has waited. */
const LISTEN = `{
  window.said = new Set()
  window.hasWaited = false
  new MutationObserver(() => {
    window.hasWaited ||= document.querySelector('${WAITING}') !== null
    for (const line of document.body.innerText.split('\\n')) window.said.add(line.trim())
  }).observe(document, { subtree: true, childList: true, characterData: true })
}`

/** What a page says when there is nothing. */
const EMPTY = /^(no|nothing)\b|\byet\b|\bempty\b/i
/** The page of a version that cannot be read says it below the reason. */
const KNOWN = ['No latest stable build yet']

describe.runIf(hasBrowser)('screens on a bad day', () => {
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
    // Some screens show only what the hub itself knows.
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
        // What asks again by itself may be faster.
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
