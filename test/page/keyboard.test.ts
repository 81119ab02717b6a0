import type { Locator } from 'playwright-core'
import { expect, test } from 'vitest'

import { findNameless } from './find-unspoken.ts'
import { describeInBrowser } from './gallery-browser.ts'
import { tabThrough, tabThroughEach } from './tab-through.ts'

describeInBrowser('the gallery with the keyboard', (open) => {
  const openWide = async (name: string) => {
    const page = await open(name, { width: 1460, height: 900 })
    await page.emulateMedia({ reducedMotion: 'reduce' })
    return page
  }

  test.each([
    ['choices', 14],
    ['fields', 20],
    ['menus', 12],
    ['navigation', 20],
    ['messages', 20],
    ['dates', 15],
    ['tables', 40],
  ])(
    'every control of the page "%s" can be reached with the keyboard, has a name and shows the focus',
    async (name, least) => {
      const { count, faults } = await tabThrough(await openWide(name))
      expect(faults).toEqual([])
      expect(count).toBeGreaterThanOrEqual(least)
    },
  )

  /** Screens that are rare, or visible only for a moment. */
  test.each([
    ['before-the-pages', 45],
    ['channels/header', 25],
    ['channels/recurrence', 30],
    ['devkits', 30],
    ['installation/card-dialogs', 30],
    ['installation/cards', 250],
    ['my-builds', 25],
    ['playtest-launcher', 15],
    ['playtests/alert', 8],
    ['tickets', 45],
    ['toasts/toast', 5],
    ['dialogs/dialog', 15],
    ['app/records', 20],
    ['screen', 25],
  ])('every state on the page "%s" works with the keyboard, too', async (name, least) => {
    const page = await openWide(name)
    // Closes the menus that this page opens automatically.
    await page.mouse.click(1, 1)
    // Removes the cards in states that end before the keyboard could be used.
    await page
      .locator(
        '[data-state="Files dragged over"], [data-state="Shown by the tour"], [data-state$="pointed at"]',
      )
      .evaluateAll((cards) => cards.forEach((card) => card.remove()))
    expect(await findNameless(page)).toEqual([])
    const { count, faults } = await tabThroughEach(page)
    expect(faults).toEqual([])
    expect(count).toBeGreaterThanOrEqual(least)
  })

  test('arrows, Home, End and first letters move through options and tabs', async () => {
    const walk = async (start: Locator, keys: readonly string[]) => {
      await start.focus()
      const places: (string | null)[] = []
      for (const key of keys) {
        await start.page().keyboard.press(key)
        places.push(await start.page().locator(':focus').textContent())
      }
      return places
    }
    const menus = await openWide('menus')
    await menus.mouse.click(1, 1)
    const field = menus.locator('button[aria-haspopup=menu]').filter({ hasText: 'Newest' }).first()
    expect(await walk(field, ['ArrowDown', 'End', 'Home', 'l', 'ArrowUp', 'Escape'])).toEqual([
      'Newest',
      'Queued',
      'Newest',
      'Largest file size',
      'Name',
      'Newest',
    ])
    const row = (await openWide('navigation')).getByRole('tablist').first()
    const tabs = row.getByRole('tab', { disabled: false })
    const names = await tabs.allTextContents()
    expect(await walk(tabs.first(), ['End', 'ArrowRight', 'ArrowRight', 'Home'])).toEqual([
      names.at(-1),
      names[0],
      names[1],
      names[0],
    ])
  })
})
