import { untilSettled } from '../../../test/harness/use-screen.ts'
import type { Figure } from '../../bench.ts'
import { BETWEEN } from './busy-hub.ts'
import type { BusyHub, Weight } from './busy-hub.ts'

const ROUNDS = Number(process.env['SHIFT_ROUNDS'] ?? 3)
/** After this time, the page must have dropped the cached data of a screen that the member has left. */
const FORGOTTEN_AFTER_MS = 10 * 60 * 1000

/** Repeats a task, and measures how much memory and other resources each round leaves behind for good. */
export async function findLeaksOf(
  { go, page, pass, studio, weigh }: BusyHub,
  what: string,
  goRound: () => Promise<void>,
): Promise<Figure[]> {
  async function goRounds(count: number): Promise<Weight> {
    for (let round = 0; round < count; round++) {
      await goRound()
      studio.requests.length = 0
    }
    await go(BETWEEN)
    await pass(FORGOTTEN_AFTER_MS)
    await untilSettled(page, studio)
    return weigh()
  }
  // The first round loads all code and fills the caches, so it does not count.
  const before = await goRounds(1)
  const after = await goRounds(ROUNDS)
  const grownBy = (kind: keyof Weight) => (after[kind] - before[kind]) / ROUNDS
  return [
    { what: `${what}: elements`, value: grownBy('nodes'), unit: '', atMost: 50 },
    { what: '… listeners', value: grownBy('listeners'), unit: '', atMost: 10 },
    { what: '… memory of the page', value: grownBy('pageMB'), unit: 'MB', atMost: 0.1 },
    { what: '… memory of the main process', value: grownBy('mainMB'), unit: 'MB', atMost: 0.5 },
    { what: '… timers', value: grownBy('timers'), unit: '', atMost: 0.5 },
    { what: '… open files', value: grownBy('files'), unit: '', atMost: 0.5 },
  ]
}
