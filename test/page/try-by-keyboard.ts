import type { Page } from 'playwright-core'
import { afterAll, beforeAll, describe, expect, test } from 'vitest'

import { withIds } from '../../studio/sample/addresses.ts'
import type { Studio } from '../../studio/studio.ts'
import { hasBrowser } from '../harness/browser-hub.ts'
import { startHubWithDevkits } from '../harness/sample-hub.ts'
import type { HubWithDevkits, SampleHub } from '../harness/sample-hub.ts'
import { canGo, enterFirst, goTo, pressFirst, readAddress, untilSettled } from '../harness/use-screen.ts'
import { findUnspoken } from './find-unspoken.ts'
import type { Screen } from './screens.ts'
import { tabThrough } from './tab-through.ts'

/** Everything on the current page that cannot be used with a keyboard or a screen reader. */
export async function findBarriers(page: Page): Promise<string[]> {
  const unspoken = await findUnspoken(page)
  const { faults } = await tabThrough(page)
  return [...unspoken, ...faults]
}

function startWalk({ page, studio }: Pick<SampleHub, 'page' | 'studio'>) {
  const barriers: Record<string, string[]> = {}
  let hasPressed = false
  return {
    barriers,
    async press(name: string | RegExp): Promise<void> {
      // A new page takes the focus when it opens.
      await untilSettled(page, studio)
      await enterFirst(page, name)
      hasPressed = true
    },
    /** Waits for the screen with this text, and tests it. */
    async meet(text: string): Promise<void> {
      await page.getByText(text).first().waitFor()
      await untilSettled(page, studio)
      const isLost = hasPressed && (await page.evaluate('document.activeElement === document.body'))
      const found = await findBarriers(page)
      if (isLost) found.push('the focus is lost')
      if (found.length > 0) barriers[text] = found
      hasPressed = false
    },
  }
}

type Walk = Omit<ReturnType<typeof startWalk>, 'barriers'>

/**
 * Goes from one screen to the next with the keyboard. Fails if any screen cannot be used with a keyboard or a screen
 * reader.
 */
export async function walk(
  desk: Pick<SampleHub, 'page' | 'studio'>,
  go: (walk: Walk) => Promise<void>,
): Promise<void> {
  const { barriers, ...steps } = startWalk(desk)
  await go(steps)
  expect(barriers).toEqual({})
}

const tell = (event: 'offline' | 'online') => `dispatchEvent(new Event('${event}'))`

/** The page is hidden while there is no network. Afterwards menus may be closed, but dialogs must still be open. */
async function loseNetwork(page: Page, studio: Studio): Promise<string[]> {
  const dialogs = page.locator('[aria-modal]:visible')
  const opened = await dialogs.count()
  if (opened === 0) return []
  const findNetwork = studio.faults.every('HEAD *', { drop: true })
  const isLost = page.getByText('No network connection')
  await page.evaluate(tell('offline'))
  // The page checks the connection again immediately, and then reports the outage.
  const lookAgain = () => page.evaluate(tell('online')).then(() => isLost.count())
  await expect.poll(lookAgain).toBe(1)
  findNetwork()
  await expect.poll(lookAgain).toBe(0)
  await untilSettled(page, studio, ON_THE_WAY)
  return (await dialogs.count()) === opened ? [] : ['a dialog closed when the network failed']
}

/** When a dialog closes, the focus must return to where it was before. */
async function leaveDialog(page: Page, studio: Studio): Promise<string[]> {
  const dialog = page.getByRole('dialog').last()
  if ((await dialog.count()) === 0) return []
  const exit = dialog.getByRole('button', { name: /^(Close|Cancel|No)$/ })
  if ((await exit.count()) > 0) await exit.first().press('Enter')
  else await page.keyboard.press('Escape')
  await untilSettled(page, studio, ON_THE_WAY)
  const isLost = await page.evaluate('document.activeElement === document.body')
  return isLost ? ['the focus is lost after the dialog closed'] : []
}

/** While moving between screens, a short wait is enough. */
const ON_THE_WAY = { quietMs: 150 }

/** Elements that can stay open on the next page: dialogs, menus and the assistant. */
const LEFT_OPEN = ':is([role=dialog], .menuPanel:popover-open, aside[tabindex])'

/**
 * Closes everything that the last screen has left open, and visits another page in between. Returns false if the page
 * must be loaded again instead.
 */
async function leaveScreen(page: Page, next: string): Promise<boolean> {
  const canLink = await page.evaluate<boolean>('"go" in window')
  const last = canLink ? await readAddress(page) : ''
  const [game] = /^.games.[^/]+/.exec(last) ?? []
  // A link to another game would not open that game.
  if (!game || !next.startsWith(game)) return false
  const opened = page.locator(LEFT_OPEN)
  for (let layers = await opened.count(); layers > 0; layers--) await page.keyboard.press('Escape')
  if ((await opened.count()) > 0) return false
  const between = ['access', 'versions', 'myBuilds'].find((name) => !`${last} ${next}`.includes(name))
  await page.evaluate("document.querySelector('h1').dataset.isLeft = ''")
  await goTo(page, `${game}/${between}`)
  await page.locator('[data-is-left]').waitFor({ state: 'detached' })
  return true
}

/** Follows a link if possible, because loading the page takes twice as long. */
async function openScreen({ page, studio, open }: HubWithDevkits, address: string): Promise<void> {
  const next = withIds(studio.world, address)
  const isNew = !(await leaveScreen(page, next))
  await (isNew ? open(next) : goTo(page, next))
  await untilSettled(page, studio, ON_THE_WAY)
  if (isNew) await page.evaluate(canGo)
}

/** Defines a test for each screen, as the given member. `prepare` sets up the data that the screens need. */
export function describeByKeyboard(
  screens: Readonly<Record<string, readonly Screen[]>>,
  prepare?: (desk: HubWithDevkits) => Promise<void>,
): void {
  describe.runIf(hasBrowser).each(Object.entries(screens))('by keyboard, as %s', (member, rows) => {
    let desk: HubWithDevkits

    beforeAll(async () => {
      desk = await startHubWithDevkits()
      await desk.signIn(member)
      await desk.page.setViewportSize({ width: 1460, height: 900 })
      await desk.page.emulateMedia({ reducedMotion: 'reduce' })
      await prepare?.(desk)
    })
    afterAll(() => desk?.stop())

    const named = rows.map(
      ([address, ...presses]) => [[address, ...presses].join(' > '), address, presses] as const,
    )
    test.each(named)(
      'every control on %s can be reached, has a name and shows the focus',
      async (_, address, presses) => {
        const { page, studio } = desk
        await openScreen(desk, address)
        // If the page does not exist, the hub would show another one, which might pass the test.
        expect(await readAddress(page)).toBe(withIds(studio.world, address))
        for (const name of presses) {
          await pressFirst(page, name)
          await untilSettled(page, studio)
        }
        if (presses.length === 0) await untilSettled(page, studio)
        expect(await findBarriers(page)).toEqual([])
        // Makes sure that the page has content, since the frame alone would also pass.
        expect(
          await page.locator(':is(main, [role=dialog], .menuPanel) [data-visited]').count(),
        ).toBeGreaterThan(0)
        expect(await loseNetwork(page, studio)).toEqual([])
        expect(await leaveDialog(page, studio)).toEqual([])
      },
    )
  })
}
