import type { Page } from 'playwright-core'
import { afterAll, afterEach, beforeAll, describe, expect, test } from 'vitest'

import { hasBrowser } from '../harness/browser-hub.ts'
import { readAddress } from '../harness/use-screen.ts'
import { namesOf, startBadDay } from './bad-day.ts'
import type { BadDay } from './bad-day.ts'
import type { Screen } from './screens.ts'

/** Notices about the failure itself, which may stay visible for a while. */
const NOTICES = [
  'Your drive is full. Kelvo Hub cannot save your changes until there is room again.',
  'You have been logged out due to session timeout. Please login again.',
]

/**
 * Runs in the page. Returns everything that the member sees or has entered. Times and numbers are replaced, because
 * they may change.
 */
const LOOK = `(() => {
  const find = (selector) => [...document.querySelectorAll(selector)].filter((element) => element.checkVisibility())
  const nameOf = (element) => element.getAttribute('aria-label') ?? element.innerText
  const isLogLine = (line) => line.startsWith('[')
  const plain = (text) => text.replaceAll(/(?:a )?\\S+ \\w+ ago|\\d+/g, '#').trim()
  // On a busy machine, the SDK versions of PS5 devkits arrive late.
  const isWaiting = ({ innerText }) => innerText.trim() === '' || innerText.includes('Sdk Version -')
  return {
    isLoading: find('[aria-label=Loading]').length > 0 || find('main').some(isWaiting),
    text: document.body.innerText
      .split('\\n')
      .filter((line) => line.trim() && !isLogLine(line) && !${JSON.stringify(NOTICES)}.includes(line.trim()))
      .map(plain),
    fields: find('input, textarea').map((field) => (/checkbox|radio/.test(field.type) ? field.checked : field.value)),
    chosen: find('[aria-selected=true], [aria-pressed=true], [aria-expanded=true], [aria-current]').map(nameOf).map(plain),
    isScrolled: find('*').filter(({ scrollTop }) => scrollTop > 0).length,
  }
})()`

/**
 * Runs in the page. Ignores boxes with less to scroll, because they may fit again when a notice above them has gone.
 */
const SCROLL = `for (const box of document.querySelectorAll('*')) {
  const scrolls = /auto|scroll/.test(getComputedStyle(box).overflowY)
  if (scrolls && box.checkVisibility() && box.scrollHeight > box.clientHeight + 100) box.scrollTop = 35
}`

/** Fills in a search field or a form. */
async function typeSomewhere(page: Page): Promise<void> {
  const opened = page.locator(':is([role=dialog], .menuPanel:popover-open)').last()
  const place = (await opened.count()) > 0 ? opened : page.locator('main')
  const field = place.locator(':is(input:is([type=text], [type=search]), textarea):visible:enabled').first()
  if ((await field.count()) > 0) await field.fill('night')
}

/** While a vendor's tool runs, the page does not know everything about the devkits. The browser is a process, too. */
const runsTools = () => process.getActiveResourcesInfo().filter((kind) => kind === 'ProcessWrap').length > 1

const MOST_ALIKE = 4

/** Defines a test for each screen. All of them share one hub. */
export function describeSuddenTrouble(screens: readonly Screen[]): void {
  describe.runIf(hasBrowser)('without network, session or disk space:', () => {
    let day: BadDay
    beforeAll(async () => {
      day = await startBadDay()
    })
    afterAll(() => day?.stop())
    afterEach(() => day.heal())

    const look = () => day.page.evaluate<{ isLoading: boolean }>(LOOK)

    /** Waits until the page no longer changes. */
    async function lookAgain() {
      let seen = await look()
      await expect
        .poll(async () => {
          await day.settled(350)
          const before = seen
          seen = await look()
          return !seen.isLoading && !runsTools() && JSON.stringify(seen) === JSON.stringify(before)
        })
        .toBe(true)
      return seen
    }

    function countAlike(from: number): number {
      const calls = day.studio.requests.slice(from).filter(({ method }) => method !== 'HEAD')
      const alike = Map.groupBy(
        calls,
        ({ method, path, query }) => `${method} ${path} ${JSON.stringify(query)}`,
      )
      return Math.max(0, ...[...alike.values()].map(({ length }) => length))
    }

    test.each(namesOf(screens))('$screen', async (row) => {
      const { page, studio } = day
      await day.goToDoor(row)
      await day.enter(row)
      const whole = await lookAgain()
      await typeSomewhere(page)
      await page.evaluate(SCROLL)
      const used = await lookAgain()

      let asked = studio.requests.length
      await day.loseNetwork()
      await day.findNetwork()
      await expect.poll(look).toEqual(used)
      expect(countAlike(asked)).toBeLessThanOrEqual(MOST_ALIKE)

      await day.goToDoor(row)
      day.fillDisk()
      await day.refuseToken()
      await day.loseNetwork(() => day.enter(row))
      asked = studio.requests.length
      await day.findNetwork()
      await expect.poll(look).toEqual(whole)
      const renewals = studio.requests.slice(asked).filter(({ path }) => path === '/iam/v3/oauth/token')
      expect(renewals.length).toBeLessThanOrEqual(1)
      day.heal()

      if (row.presses.length > 0) return
      const address = await readAddress(page)
      await day.endSession()
      await page.getByText('You have been logged out due to session timeout. Please login again.').waitFor()
      await day.signIn('Ada Brandt')
      await expect.poll(look).toEqual(whole)
      expect(await readAddress(page)).toBe(address)
    })
  })
}
