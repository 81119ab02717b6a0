import type { Page } from 'playwright-core'

import { pressFirst, untilSettled } from '../../../test/harness/use-screen.ts'
import { screens } from '../../../test/page/screens.ts'
import type { Figure } from '../../bench.ts'
import { BETWEEN, CARDS_PAGE } from './busy-hub.ts'
import type { BusyHub } from './busy-hub.ts'
import { findLeaksOf } from './leaks.ts'

async function closeDialogs(page: Page): Promise<void> {
  await page.keyboard.press('Escape')
  const dialog = page.getByRole('dialog').last()
  while ((await dialog.count()) > 0) {
    await dialog
      .getByRole('button', { name: /^(Close|Cancel)$/ })
      .first()
      .click()
  }
}

async function goRound({ page, studio, go }: BusyHub): Promise<void> {
  for (const [address, ...presses] of [...screens, [CARDS_PAGE] as const]) {
    // Leaves the page first, because an open page would keep its current tab.
    await go(BETWEEN)
    await untilSettled(page, studio, { quietMs: 50 })
    await go(address)
    await untilSettled(page, studio, { quietMs: 50 })
    for (const name of presses) await pressFirst(page, name)
    if (presses.length > 0) await untilSettled(page, studio)
    await closeDialogs(page)
  }
}

/** The assistant is open during the round, with a long conversation. */
export async function goThroughScreens(busy: BusyHub): Promise<Figure[]> {
  await busy.open(BETWEEN)
  await busy.talk(30)
  return findLeaksOf(busy, 'a round through all screens leaves behind', () => goRound(busy))
}
