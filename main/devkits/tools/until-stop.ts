import type { Hub } from '../../frame/hub.ts'

/** What runs on behalf of the hub ends with it. */
export interface UntilStop {
  /** Aborts when the hub quits. */
  readonly signal: AbortSignal
  /** The hub waits for what has yet to end then: nobody else would insist on that. */
  waitFor(run: Promise<unknown>): void
}

export function untilStop({ onStop }: Pick<Hub, 'onStop'>): UntilStop {
  const stopping = new AbortController()
  const running = new Set<Promise<unknown>>()
  onStop(() => {
    stopping.abort()
    return Promise.all(running)
  })
  return {
    signal: stopping.signal,
    waitFor(run) {
      running.add(run)
      void run.finally(() => running.delete(run))
    },
  }
}
