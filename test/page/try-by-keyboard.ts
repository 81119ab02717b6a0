import type { Page } from 'playwright-core'
import { afterAll, beforeAll, describe, expect, test } from 'vitest'

import { PAGE_URL } from '../../main/shell/chromium/page-address.ts'
import { signInAs } from '../../scripts/sign-in-as.ts'
import { fillSampleStudio } from '../../studio/sample-studio.ts'
import { withIds } from '../../studio/sample/addresses.ts'
import { startStudio } from '../../studio/studio.ts'
import type { Studio } from '../../studio/studio.ts'
import { hasBrowser, startBrowserHub } from '../harness/browser-hub.ts'
import type { BrowserHub } from '../harness/browser-hub.ts'
import { pressFirst, readAddress, untilSettled } from '../harness/use-screen.ts'
import { openTestRoom } from '../tools/devkits/test-room.ts'
import type { TestRoom } from '../tools/devkits/test-room.ts'
import { findUnspoken } from './find-unspoken.ts'
import type { Screen } from './screens.ts'
import { tabThrough } from './tab-through.ts'

/** What members who use keys, or listen, would miss on the page as it is now. */
export async function findBarriers(page: Page): Promise<string[]> {
  const unspoken = await findUnspoken(page)
  const { faults } = await tabThrough(page)
  return [...unspoken, ...faults]
}

/** Whoever closes a dialog goes on where they were. */
async function leaveDialog(page: Page, studio: Studio): Promise<string[]> {
  const dialog = page.getByRole('dialog').last()
  if ((await dialog.count()) === 0) return []
  const exit = dialog.getByRole('button', { name: /^(Close|Cancel|No)$/ })
  if ((await exit.count()) > 0) await exit.first().press('Enter')
  else await page.keyboard.press('Escape')
  await untilSettled(page, studio)
  const isLost = await page.evaluate('document.activeElement === document.body')
  return isLost ? ['the focus is lost with the dialog'] : []
}

/** Where the screens are: a studio, its devkits and the hub of a member who has signed in. */
export interface Desk {
  studio: Studio
  room: TestRoom
  running: BrowserHub
}

/** Defines a test for each of the screens, as the member sees them. `prepare` does first what they take for granted. */
export function describeByKeyboard(
  screens: Readonly<Record<string, readonly Screen[]>>,
  prepare?: (desk: Desk) => Promise<void>,
): void {
  describe.runIf(hasBrowser).each(Object.entries(screens))('by keyboard, as %s', (member, rows) => {
    let studio: Studio
    let room: TestRoom
    let running: BrowserHub

    beforeAll(async () => {
      studio = await startStudio()
      fillSampleStudio(studio, { hasBanner: false })
      room = await openTestRoom()
      running = await startBrowserHub({
        studio: { buildVars: studio.hubVars },
        ...room.hub,
        env: { ...room.hub.env, KELVO_HUB_ENABLE_FEATURE_MULTIPLE_DEVICE: 'true' },
        buildVars: { ...room.hub.buildVars, PAGE_PLATFORM: 'win32' },
      })
      await signInAs(member, running.hub, studio)
      await running.page.setViewportSize({ width: 1460, height: 900 })
      await running.page.emulateMedia({ reducedMotion: 'reduce' })
      await prepare?.({ studio, room, running })
    })
    afterAll(async () => {
      await running?.stop()
      await studio?.stop()
      await room?.close()
    })

    const named = rows.map(
      ([address, ...presses]) => [[address, ...presses].join(' > '), address, presses] as const,
    )
    test.each(named)(
      'nothing on %s is out of reach or without a name, and the focus can be seen',
      async (_, address, presses) => {
        const { page } = running
        const wanted = withIds(studio.world, address)
        await page.goto(`${PAGE_URL}#${wanted}`)
        await page.reload()
        await untilSettled(page, studio)
        // Where there is no such page, the hub shows another one, which may be without a fault.
        expect(await readAddress(page)).toBe(wanted)
        for (const name of presses) {
          await pressFirst(page, name)
          await untilSettled(page, studio)
        }
        expect(await findBarriers(page)).toEqual([])
        // Around a screen that has failed there would still be the frame.
        expect(
          await page.locator(':is(main, [role=dialog], .menuPanel) [data-visited]').count(),
        ).toBeGreaterThan(0)
        expect(await leaveDialog(page, studio)).toEqual([])
      },
    )
  })
}
