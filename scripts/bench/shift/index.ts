/**
 * Simulates a long shift within minutes. A member with 300 builds and a long conversation with the assistant goes
 * through all screens repeatedly, leaves the hub idle, and gets news all day. The laptop is closed for eight hours,
 * then for a week of nights that each bring new builds. `SHIFT_ROUNDS=100 npm run bench -- shift` finds small leaks.
 */
import type { Figure, Measurement } from '../../bench.ts'
import { startBusyHub } from './busy-hub.ts'
import type { BusyHub } from './busy-hub.ts'
import { comeAndGo } from './coming-and-going.ts'
import { sleepOneNight, sleepThroughWeek } from './nights.ts'
import { receiveEvents, measureIdleHub } from './rest.ts'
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
  onBusyHub(measureIdleHub),
  onBusyHub(receiveEvents),
  onBusyHub(sleepOneNight),
  onBusyHub(sleepThroughWeek, { hasDevkits: false }),
]
