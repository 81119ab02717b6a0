/** A hub for which everything can fail: the studio, the network, the member's session, the disk. */
import { expect } from 'vitest'

import { sessionManager } from '../../main/frame/session/session.ts'
import { PAGE_URL } from '../../main/shell/chromium/page-address.ts'
import { withIds } from '../../studio/sample/addresses.ts'
import { revokeSampleToken } from '../../studio/world/sessions.ts'
import { prepareDiskTroubles } from '../harness/killable-hub/disk-troubles.ts'
import { startHubWithDevkits } from '../harness/sample-hub.ts'
import { canGo, goTo, pressFirst, untilSettled } from '../harness/use-screen.ts'
import type { Screen } from './screens.ts'

const MESSAGE = '[class*=toastNotification--]'

/** Most calls of the page wait for their reply in steps of this length, see `ANSWER_PATIENCE_MS`. */
const ANSWER_STEP_MS = 12_000

/**
 * Runs in the page before its own code. With `isInHurry`, long timers of the page fire almost at once, but replies may
 * still take their time, as they do on a busy machine. Messages then disappear after half a second, before a test on
 * such a machine can see them, so the page counts them.
 */
const HURRY = `{
  const later = window.setTimeout
  const isHurried = (ms) => window.isInHurry && ms >= 1000 && ms !== ${ANSWER_STEP_MS}
  window.setTimeout = (run, ms = 0, ...rest) => later(run, isHurried(ms) ? ms / 500 : ms, ...rest)
  window.toldMessages = 0
  const count = (node) => node.querySelectorAll?.('${MESSAGE}').length ?? 0
  new MutationObserver((changes) => {
    for (const { addedNodes } of changes) for (const node of addedNodes) window.toldMessages += count(node)
  }).observe(document, { subtree: true, childList: true })
}`

/** Runs in the page, in a single step, because a message may disappear before Playwright could click its button. */
const CLOSE_MESSAGES = `{
  for (const button of document.querySelectorAll('${MESSAGE} button[title=Close]')) button.click()
  window.toldMessages = 0
}`

const nothingRefused = { folder: '', changes: 0, code: '' }

export const namesOf = (screens: readonly Screen[]) =>
  screens.map(([address, ...presses]) => ({
    screen: [address, ...presses].join(' > '),
    address,
    presses,
  }))

export type BadDayRow = ReturnType<typeof namesOf>[number]

export async function startBadDay() {
  const disk = await prepareDiskTroubles()
  const desk = await startHubWithDevkits()
  const { studio, running, page } = desk
  await desk.signIn('Ada Brandt')
  await page.emulateMedia({ reducedMotion: 'reduce' })
  await page.addInitScript(HURRY)
  let starts = 0

  const settled = (quietMs = 150) => untilSettled(page, studio, { quietMs })

  /** Loads the page again, without any cached data. */
  async function start(address: string): Promise<void> {
    // The query must change, because the browser does not reload a page if only the part after the "#" changes.
    await page.goto(`${PAGE_URL}?start=${starts++}#${withIds(studio.world, address)}`)
    // On a busy machine, the page may be quiet for a while before it asks for anything.
    await page.getByRole('main').filter({ hasText: /\w/ }).first().waitFor()
    await settled()
    await page.evaluate(canGo)
  }

  async function hurry<T>(work: () => Promise<T>): Promise<T> {
    await page.evaluate('window.isInHurry = true')
    const result = await work()
    await page.evaluate('window.isInHurry = false')
    return result
  }

  const isLost = page.getByText('No network connection')
  /** Includes messages about successes. */
  const messages = page.locator(MESSAGE)

  return {
    ...desk,
    settled,
    start,
    hurry,
    /** Goes to the last step before the screen opens. `enter` then opens it. */
    async goToDoor({ address, presses }: BadDayRow): Promise<void> {
      const [game] = /\{[^}]*\}/.exec(address) ?? ['{Comet}']
      const neighbour = `/games/${game}/${address.endsWith('/access') ? 'versions' : 'access'}`
      await start(presses.length > 0 ? address : neighbour)
      for (const name of presses.slice(0, -1)) {
        await pressFirst(page, name)
        // The next button is in the dialog that this one opens.
        await page.getByRole('dialog').waitFor()
      }
    },
    async enter({ address, presses }: BadDayRow): Promise<void> {
      const last = presses.at(-1)
      await (last ? pressFirst(page, last) : goTo(page, withIds(studio.world, address)))
    },
    /** All open requests fail, and the page notices that the network is gone. */
    async loseNetwork(meanwhile = async () => {}): Promise<void> {
      studio.faults.every('*', { drop: true })
      studio.dropEventSockets()
      await meanwhile()
      await hurry(async () => {
        await page.evaluate('dispatchEvent(new Event("offline"))')
        await isLost.waitFor()
      })
    },
    async findNetwork(): Promise<void> {
      studio.faults.clear()
      await hurry(async () => {
        await page.evaluate('dispatchEvent(new Event("online"))')
        await isLost.waitFor({ state: 'detached' })
      })
    },
    messages,
    /**
     * The number of messages since the page was loaded or `closeMessages` was called, including those that have
     * disappeared.
     */
    countMessages: () => page.evaluate<number>('toldMessages'),
    async closeMessages(): Promise<void> {
      await page.evaluate(CLOSE_MESSAGES)
      await expect.poll(() => messages.count()).toBe(0)
    },
    /** Revokes the access token, as if it had expired. */
    async refuseToken(): Promise<void> {
      const session = await running.hub.use(sessionManager).safeGetSession()
      revokeSampleToken(studio.world, session!.access_token)
    },
    /** The session cannot be renewed, so the member must sign in again. */
    async endSession(): Promise<void> {
      const accept = studio.faults.every('POST /iam/v3/oauth/token', { status: 400 })
      const { refreshSession } = running.hub.use(sessionManager)
      // The first call may join a renewal that the studio has already accepted.
      for (let attempt = 0; attempt < 2; attempt++) await refreshSession()
      await page.getByRole('button', { name: 'Log in' }).waitFor()
      accept()
    },
    /** Only for the hub's own files. */
    fillDisk: () => disk.refuse({ folder: running.hub.userDataDir, changes: Infinity, code: 'ENOSPC' }),
    heal(): void {
      studio.faults.clear()
      disk.refuse(nothingRefused)
    },
  }
}
export type BadDay = Awaited<ReturnType<typeof startBadDay>>
