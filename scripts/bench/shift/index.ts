/**
 * A long shift, in minutes: a member with 300 builds and an assistant that has said a lot goes through all screens again
 * and again, leaves the hub alone, hears news all day, and sleeps: eight hours with the laptop closed, then a week in
 * which new builds come each night. `SHIFT_ROUNDS=100 npm run bench -- shift` looks for leaks that are small.
 */
import type { Figure, Measurement } from '../../bench.ts'
import { startBusyHub } from './busy-hub.ts'
import type { BusyHub } from './busy-hub.ts'
import { comeAndGo } from './coming-and-going.ts'
import { sleepLate, sleepThroughWeek } from './nights.ts'
import { hearNews, restOn } from './rest.ts'
import { goThroughScreens } from './rounds.ts'

const onBusyHub =
  (
    measure: (busy: BusyHub) => Promise<Figure[]>,
    options?: Parameters<typeof startBusyHub>[0],
  ): Measurement =>
  async () => {
    const busy = await startBusyHub(options)
    try {
      return await measure(busy)
    } finally {
      await busy.stop()
    }
  }

export default [
  onBusyHub(goThroughScreens),
  onBusyHub(comeAndGo, { hasDevkits: false }),
  onBusyHub(restOn),
  onBusyHub(hearNews),
  onBusyHub(sleepLate),
  onBusyHub(sleepThroughWeek, { hasDevkits: false }),
]
