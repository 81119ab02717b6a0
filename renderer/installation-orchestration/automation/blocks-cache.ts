/**
 * A server in the studio's own network that caches build blocks. The member enters its address, and the downloader
 * uses it as long as it answers correctly.
 */
import { verifyAddress } from '../../../shared/api/local-blocks-cache/local-blocks-cache.ts'
import { sleep, systemClock } from '../../../shared/core/clock.ts'
import type { Clock } from '../../../shared/core/clock.ts'
import { BaseAppEvent } from '../../../shared/core/events.ts'
import type { Unsubscribe } from '../../../shared/core/events.ts'
import { isRight } from '../../../shared/core/result.ts'

type Checked = Awaited<ReturnType<typeof verifyAddress>>

/** Null until the address has been checked. */
export type AddressCheck = null | { t: 'verifying' } | { t: 'done'; result: Checked }

export interface BlocksCacheState {
  address: string | null
  verification: AddressCheck
}

const CHECK_MS = 5000
const LONGEST_CHECK_MS = 10_000

/** A server that accepts the connection but does not answer counts as unreachable. */
export async function checkBlocksCache(address: string, clock: Clock): Promise<Checked> {
  const limit = new AbortController()
  const stopTimer = clock.after(LONGEST_CHECK_MS, () => limit.abort())
  const result = await verifyAddress({ address, signal: limit.signal })
  stopTimer()
  return result
}

interface Options {
  clock?: Clock
  /** Null stops using a cache. */
  tellDownloader(address: string | null): void
}

export function makeBlocksCache({ clock = systemClock, tellDownloader }: Options) {
  const events = new BaseAppEvent<{ changed: null }>()
  let state: BlocksCacheState = { address: null, verification: null }
  let used: string | null = null
  let stopChecking: Unsubscribe = () => {}

  function change(next: BlocksCacheState): void {
    state = next
    const chosen = chooseAddress(used, state)
    if (chosen !== used) tellDownloader((used = chosen))
    events.emit('changed', null)
  }

  /** Checks the address at once, and then every few seconds. */
  function keepChecking(address: string): Unsubscribe {
    const life = new AbortController()
    async function work(): Promise<void> {
      while (!life.signal.aborted) {
        change({ address, verification: { t: 'verifying' } })
        const result = await checkBlocksCache(address, clock)
        // The address has been replaced, so this result no longer matters.
        if (life.signal.aborted) return
        change({ address, verification: { t: 'done', result } })
        await sleep(CHECK_MS, clock, life.signal)
      }
    }
    void work()
    return () => life.abort()
  }

  return {
    getState: () => state,
    subscribe: (listener: () => void) => events.subscribe('changed', listener),
    setAddress(address: string | null): void {
      stopChecking()
      change({ address, verification: null })
      stopChecking = address === null ? () => {} : keepChecking(address)
    },
    stop: () => stopChecking(),
  }
}

/** During a check the downloader keeps its current address. */
function chooseAddress(used: string | null, { address, verification }: BlocksCacheState): string | null {
  if (address === null) return null
  if (verification?.t !== 'done') return used
  return isRight(verification.result) ? address : null
}
