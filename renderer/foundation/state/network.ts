import { sleep, systemClock } from '../../../shared/core/clock.ts'
import type { Clock } from '../../../shared/core/clock.ts'
import type { Unsubscribe } from '../../../shared/core/events.ts'
import { APIParamCallEvents, meansNoNetwork } from '../../../shared/request/api-param-call.ts'
import { fetchGuardEvents } from '../../../shared/request/guards.ts'
import { changeApp } from './app-state.ts'
import type { AppStateContainer } from './app-state.ts'

const PAUSE_MS = 3000
const PATIENCE_MS = 10_000

async function isReachable(url: string): Promise<boolean> {
  try {
    // Any answer proves that the network works, so it need not be readable.
    const signal = AbortSignal.timeout(PATIENCE_MS)
    await fetch(url, { method: 'HEAD', mode: 'no-cors', cache: 'no-store', signal })
    return true
  } catch {
    return false
  }
}

/**
 * Waits for the system's "online" event, but not forever: the system does not know when the studio's own server is
 * back.
 */
async function waitForNetwork(clock: Clock): Promise<void> {
  const online = new AbortController()
  window.addEventListener('online', () => online.abort(), { signal: online.signal })
  await sleep(PAUSE_MS, clock, online.signal)
  online.abort()
}

/** Starts a check of the network, for code that waits for something other than a backend call. */
export const lookForNetwork = (): void => void APIParamCallEvents.emit('noNetwork', null)

/**
 * Updates `hasNoNetwork` when the studio becomes unreachable and when it is back. One failed call is no proof, because
 * only its own address may be down. Calls retry for half a minute, so the check starts at their first failure, to tell
 * members early why nothing loads. It runs twice, so that a short outage does not hide the page.
 */
export function followNetwork(
  container: AppStateContainer,
  baseUrl: string,
  clock: Clock = systemClock,
): Unsubscribe {
  let isLooking = false
  async function look({ hasTried }: { hasTried: boolean }): Promise<void> {
    if (isLooking) return
    isLooking = true
    for (let isCertain = hasTried; !(await isReachable(baseUrl)); isCertain = true) {
      if (isCertain && !container.state.app.hasNoNetwork) void changeApp(container, { hasNoNetwork: true })
      await waitForNetwork(clock)
    }
    isLooking = false
    if (container.state.app.hasNoNetwork) void changeApp(container, { hasNoNetwork: false })
  }

  const suspect = () => void look({ hasTried: false })
  window.addEventListener('offline', suspect)
  const stops = [
    () => window.removeEventListener('offline', suspect),
    fetchGuardEvents.subscribe('error', (failure) => {
      if (meansNoNetwork(failure)) suspect()
    }),
    APIParamCallEvents.subscribe('noNetwork', () => look({ hasTried: true })),
  ]
  return () => stops.forEach((stop) => stop())
}
