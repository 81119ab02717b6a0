import type { Page } from 'playwright-core'

import { pressFirst, untilSettled } from '../../../test/harness/use-screen.ts'
import { screens } from '../../../test/page/screens.ts'
import type { Figure } from '../../bench.ts'
import { BETWEEN, CARDS_PAGE } from './busy-hub.ts'
import type { BusyHub } from './busy-hub.ts'
import type { Weight } from './weigh.ts'

const ROUNDS = Number(process.env['SHIFT_ROUNDS'] ?? 3)
/** What was read for a screen may stay this long after it, for whoever comes back. */
const FORGOTTEN_AFTER_MS = 10 * 60 * 1000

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
    // A page that is open already keeps its tabs as they are.
    await go(BETWEEN)
    await untilSettled(page, studio, { quietMs: 50 })
    await go(address)
    await untilSettled(page, studio, { quietMs: 50 })
    for (const name of presses) await pressFirst(page, name)
    if (presses.length > 0) await untilSettled(page, studio)
    await closeDialogs(page)
  }
  await go(BETWEEN)
  await untilSettled(page, studio)
  studio.requests.length = 0
}

/** Goes through all screens again and again, and finds what stays of each round for good. */
export async function findLeaks(busy: BusyHub): Promise<Figure[]> {
  async function goRounds(count: number): Promise<Weight> {
    for (let round = 0; round < count; round++) await goRound(busy)
    await busy.pass(FORGOTTEN_AFTER_MS)
    await untilSettled(busy.page, busy.studio)
    return busy.weigh()
  }
  await busy.open(BETWEEN)
  await busy.talk(30)
  // It loads everything, and what is kept for each screen is as large as it gets.
  const before = await goRounds(1)
  const after = await goRounds(ROUNDS)
  const grownBy = (what: keyof Weight) => (after[what] - before[what]) / ROUNDS
  return [
    {
      what: 'a round through all screens leaves behind: elements',
      value: grownBy('nodes'),
      unit: '',
      atMost: 50,
    },
    { what: '… listeners', value: grownBy('listeners'), unit: '', atMost: 10 },
    { what: '… memory of the page', value: grownBy('pageMB'), unit: 'MB', atMost: 0.1 },
    { what: '… memory of the main process', value: grownBy('mainMB'), unit: 'MB', atMost: 0.5 },
    { what: '… timers', value: grownBy('timers'), unit: '', atMost: 0.5 },
    { what: '… open files', value: grownBy('files'), unit: '', atMost: 0.5 },
  ]
}
