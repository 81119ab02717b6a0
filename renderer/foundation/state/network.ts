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
    // Any answer will do, so none needs to be readable.
    const signal = AbortSignal.timeout(PATIENCE_MS)
    await fetch(url, { method: 'HEAD', mode: 'no-cors', cache: 'no-store', signal })
    return true
  } catch {
    return false
  }
}

/** The system says when a cable is back, but not when the studio's own server is. */
async function waitForNetwork(clock: Clock): Promise<void> {
  const online = new AbortController()
  window.addEventListener('online', () => online.abort(), { signal: online.signal })
  await sleep(PAUSE_MS, clock, online.signal)
  online.abort()
}

/** For whoever waits for something that no call of the page would fail for. */
export const lookForNetwork = (): void => void APIParamCallEvents.emit('noNetwork', null)

/**
 * Tells the page when the studio cannot be reached, and when it can again. One call that finds no network proves
 * nothing: its address may be the only one that is gone. A call goes on trying for half a minute, and members learn
 * after its first failure why nothing comes; but no page goes for a network that is back in a moment.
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
