/** Every screen of the hub on a bad day: the studio is slow, then it is broken, then it is well again. */
import { afterAll, afterEach, beforeAll, describe, expect, onTestFinished, test } from 'vitest'

import { sessionManager } from '../../main/frame/session/session.ts'
import { PAGE_URL } from '../../main/shell/chromium/page-address.ts'
import { withIds } from '../../studio/sample/addresses.ts'
import type { Studio } from '../../studio/studio.ts'
import { revokeToken } from '../../studio/world/sessions.ts'
import { hasBrowser } from '../harness/browser-hub.ts'
import type { BrowserHub } from '../harness/browser-hub.ts'
import { startHubWithDevkits } from '../harness/sample-hub.ts'
import type { HubWithDevkits } from '../harness/sample-hub.ts'
import { canGo, goTo, pressFirst, untilQuiet, untilSettled } from '../harness/use-screen.ts'
import { screens } from './screens.ts'

/** Runs in the page before anything else. While the test is in a hurry, the page waits for next to nothing. */
const HURRY = `{
  const later = window.setTimeout
  window.setTimeout = (run, ms = 0, ...rest) => later(run, window.isInHurry && ms >= 1000 ? ms / 500 : ms, ...rest)
}`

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

const quickly = { quietMs: 150 }

describe.runIf(hasBrowser)('screens on a bad day', () => {
  let desk: HubWithDevkits
  let studio: Studio
  let running: BrowserHub
  let starts = 0

  beforeAll(async () => {
    desk = await startHubWithDevkits()
    ;({ studio, running } = desk)
    await desk.signIn('Ada Brandt')
    await running.page.emulateMedia({ reducedMotion: 'reduce' })
    await running.page.addInitScript(HURRY)
  })
  afterAll(() => desk?.stop())

  afterEach(() => studio.faults.clear())

  /** Begins anew, with a page that knows nothing yet. */
  async function start(address: string): Promise<void> {
    const { page } = running
    // Another query, since a page stays where only the rest of its address changes.
    await page.goto(`${PAGE_URL}?start=${starts++}#${withIds(studio.world, address)}`)
    await untilSettled(page, studio, quickly)
    await page.evaluate(canGo)
  }

  async function hurry(work: () => Promise<void>): Promise<void> {
    await running.page.evaluate('window.isInHurry = true')
    await work()
    await running.page.evaluate('window.isInHurry = false')
  }

  const rows = screens.map(([address, ...presses]) => ({
    screen: [address, ...presses].join(' > '),
    address,
    presses,
  }))
  test.each(rows)('$screen', async ({ address, presses }) => {
    const { page } = running
    const waiting = page.locator(`${WAITING}:visible`)
    const told = page.locator(`${CONTENT} [role=alert]:visible`).filter({ hasText: /\w/ })
    const [game] = /\{[^}]*\}/.exec(address) ?? ['{Comet}']
    const last = presses.at(-1)
    await start(last ? address : `/games/${game}/${address.endsWith('/access') ? 'versions' : 'access'}`)
    for (const name of presses.slice(0, -1)) {
      await pressFirst(page, name)
      // The next one is in what this one opens.
      await page.getByRole('dialog').waitFor()
    }

    await page.evaluate(LISTEN)
    const answers = Promise.withResolvers<void>()
    onTestFinished(() => answers.resolve())
    const asked = studio.requests.length
    const heal = studio.faults.every('*', { until: answers.promise, status: 500 })
    await (last ? pressFirst(page, last) : goTo(page, withIds(studio.world, address)))
    await page.evaluate(untilQuiet(quickly.quietMs))
    // Some screens show only what the hub itself knows.
    if (studio.requests.length === asked) return

    await hurry(async () => {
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
        await untilSettled(page, studio, quickly)
        return told.count()
      })
      .toBe(0)

    const said = await page.evaluate<string[]>('[...said]')
    const shown = await page.locator('body').innerText()
    const untrue = said.filter((line) => EMPTY.test(line) && !shown.includes(line))
    expect(untrue.filter((line) => !KNOWN.includes(line))).toEqual([])
  })

  /** As when it has run out. */
  async function refuseToken(): Promise<void> {
    const session = await running.hub.use(sessionManager).safeGetSession()
    revokeToken(studio.world, session!.access_token)
  }

  test('a session that has run out is renewed once for all who ask', async () => {
    const { page } = running
    await start('/games/{Comet}/access')
    await refuseToken()
    const asked = studio.requests.length
    await goTo(page, withIds(studio.world, '/games/{Comet}/channels/distribution/{Nightly}'))
    await page.getByText('Comet server 0.9.3').first().waitFor()
    const renewals = studio.requests.slice(asked).filter(({ path }) => path === '/iam/v3/oauth/token')
    expect(renewals).toHaveLength(1)
  })

  test('a form outlives a lost network, and a session that cannot be renewed leads to the sign-in', async () => {
    const { page } = running
    await start('/games/{Comet}/channels/distribution/{Nightly}')
    await pressFirst(page, 'Add track')
    const field = page.getByRole('dialog').getByRole('textbox').first()
    await field.fill('Night shift')
    studio.faults.every('*', { drop: true })
    const isLost = page.getByText('No network connection')
    await hurry(async () => {
      await page.evaluate('dispatchEvent(new Event("offline"))')
      await isLost.waitFor()
    })
    expect(await field.isVisible()).toBe(false)
    studio.faults.clear()
    await isLost.waitFor({ state: 'detached' })
    expect(await field.inputValue()).toBe('Night shift')

    await refuseToken()
    studio.faults.every('POST /iam/v3/oauth/token', { status: 400 })
    await goTo(page, withIds(studio.world, '/games/{Comet}/access'))
    await page.getByText('You have been logged out due to session timeout. Please login again.').waitFor()
    await page.getByRole('button', { name: 'Log in' }).waitFor()
  })
})
