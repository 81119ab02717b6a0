/** Every screen of the hub by keyboard alone. */
import { afterAll, beforeAll, describe, expect, test } from 'vitest'

import { PAGE_URL } from '../../main/shell/chromium/page-address.ts'
import { signInAs } from '../../scripts/sign-in-as.ts'
import { fillSampleStudio } from '../../studio/sample-studio.ts'
import { withIds } from '../../studio/sample/addresses.ts'
import { startStudio } from '../../studio/studio.ts'
import type { Studio } from '../../studio/studio.ts'
import { hasBrowser, startBrowserHub } from '../harness/browser-hub.ts'
import type { BrowserHub } from '../harness/browser-hub.ts'
import { pressFirst, untilSettled } from '../harness/use-screen.ts'
import { openTestRoom } from '../tools/devkits/test-room.ts'
import type { TestRoom } from '../tools/devkits/test-room.ts'
import { screens } from './screens.ts'
import { tabThrough } from './tab-through.ts'

describe.runIf(hasBrowser)('screens by keyboard', () => {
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
    await signInAs('Ada Brandt', running.hub, studio)
    await running.page.setViewportSize({ width: 1460, height: 900 })
    await running.page.emulateMedia({ reducedMotion: 'reduce' })
  })
  afterAll(async () => {
    await running?.stop()
    await studio?.stop()
    await room?.close()
  })

  const rows = screens.map(([address, ...presses]) => ({
    screen: [address, ...presses].join(' > '),
    address,
    presses,
  }))
  test.each(rows)(
    'every control of $screen can be reached, has a name and shows the focus',
    async ({ address, presses }) => {
      const { page } = running
      await page.goto(`${PAGE_URL}#${withIds(studio.world, address)}`)
      await page.reload()
      await untilSettled(page, studio)
      for (const name of presses) {
        await pressFirst(page, name)
        await untilSettled(page, studio)
      }
      const { faults } = await tabThrough(page)
      expect(faults).toEqual([])
      // Around a screen that has failed there would still be the frame.
      expect(await page.locator(':is(main, [role=dialog]) [data-visited]').count()).toBeGreaterThan(0)
    },
  )
})
