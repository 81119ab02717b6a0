/** A hub on which everything goes wrong that can: its studio, the network, the member's session, the disk. */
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

/**
 * Runs in the page before anything else. While the test is in a hurry, the page waits for next to nothing. Messages
 * leave half a second later then, which is too soon for a test on a busy machine, so the page counts them.
 */
const HURRY = `{
  const later = window.setTimeout
  window.setTimeout = (run, ms = 0, ...rest) => later(run, window.isInHurry && ms >= 1000 ? ms / 500 : ms, ...rest)
  window.toldMessages = 0
  const count = (node) => node.querySelectorAll?.('${MESSAGE}').length ?? 0
  new MutationObserver((changes) => {
    for (const { addedNodes } of changes) for (const node of addedNodes) window.toldMessages += count(node)
  }).observe(document, { subtree: true, childList: true })
}`

/** Runs in the page, all at once: a message may leave by itself before a click of the test reaches it. */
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

  /** Begins again, with a page that knows nothing yet. */
  async function start(address: string): Promise<void> {
    // Another query, since a page stays where only the rest of its address changes.
    await page.goto(`${PAGE_URL}?start=${starts++}#${withIds(studio.world, address)}`)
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
  /** Also those that say how something went well. */
  const messages = page.locator(MESSAGE)

  return {
    ...desk,
    settled,
    start,
    hurry,
    /** Where one thing is left to do before the screen opens. */
    async goToDoor({ address, presses }: BadDayRow): Promise<void> {
      const [game] = /\{[^}]*\}/.exec(address) ?? ['{Comet}']
      const neighbour = `/games/${game}/${address.endsWith('/access') ? 'versions' : 'access'}`
      await start(presses.length > 0 ? address : neighbour)
      for (const name of presses.slice(0, -1)) {
        await pressFirst(page, name)
        // The next one is in what this one opens.
        await page.getByRole('dialog').waitFor()
      }
    },
    async enter({ address, presses }: BadDayRow): Promise<void> {
      const last = presses.at(-1)
      await (last ? pressFirst(page, last) : goTo(page, withIds(studio.world, address)))
    },
    /** Whatever is under way fails, and the page learns of it. */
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
    /** Since the page was opened or the messages were closed, also those that have left. */
    countMessages: () => page.evaluate<number>('toldMessages'),
    async closeMessages(): Promise<void> {
      await page.evaluate(CLOSE_MESSAGES)
      await expect.poll(() => messages.count()).toBe(0)
    },
    /** As when it has run out. */
    async refuseToken(): Promise<void> {
      const session = await running.hub.use(sessionManager).safeGetSession()
      revokeSampleToken(studio.world, session!.access_token)
    },
    /** Nothing renews it, so the member has to sign in again. */
    async endSession(): Promise<void> {
      studio.faults.next('POST /iam/v3/oauth/token', { status: 400 })
      await running.hub.use(sessionManager).refreshSession()
      await page.getByRole('button', { name: 'Log in' }).waitFor()
    },
    /** For the hub's own files. */
    fillDisk: () => disk.refuse({ folder: running.hub.userDataDir, changes: Infinity, code: 'ENOSPC' }),
    heal(): void {
      studio.faults.clear()
      disk.refuse(nothingRefused)
    },
  }
}
export type BadDay = Awaited<ReturnType<typeof startBadDay>>
