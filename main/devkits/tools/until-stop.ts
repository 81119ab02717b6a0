import { sleep } from '../../../shared/core/clock.ts'
import type { Hub } from '../../frame/hub.ts'

/** Most commands need less: who ends a game and then quits finds it ended. */
const GRACE_MS = 1000

/** Enough for a tool that then has to be ended by force. */
const PATIENCE_MS = 3000

/** What runs on behalf of the hub ends with it. */
export interface UntilStop {
  /** Aborts when the hub quits. */
  readonly signal: AbortSignal
  /** Aborts a moment later, for what changes something on a devkit. */
  readonly commandSignal: AbortSignal
  /** The hub waits for what has yet to end then: nobody else would insist on that. */
  waitFor(run: Promise<unknown>): void
}

export function untilStop({ machine, onStop }: Pick<Hub, 'machine' | 'onStop'>): UntilStop {
  const stopping = new AbortController()
  const graceOver = new AbortController()
  const running = new Set<Promise<unknown>>()
  async function stop(): Promise<void> {
    stopping.abort()
    await Promise.race([Promise.all(running), sleep(GRACE_MS, machine.clock, graceOver.signal)])
    graceOver.abort()
    await Promise.all(running)
  }
  onStop(stop, { patienceMs: PATIENCE_MS })
  return {
    signal: stopping.signal,
    commandSignal: graceOver.signal,
    waitFor(run) {
      running.add(run)
      void run.finally(() => running.delete(run))
    },
  }
}
