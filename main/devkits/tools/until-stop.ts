import { waitAtMost } from '../../../shared/core/clock.ts'
import type { Hub } from '../../frame/hub.ts'

/** Enough for most commands, such as stopping a game right before the quit. */
const GRACE_MS = 1000

/** Includes the time to kill a tool. */
const PATIENCE_MS = 3000

/** Ends the tools that run when the hub quits. */
export interface UntilStop {
  /** Aborts when the hub quits. */
  readonly signal: AbortSignal
  /** Aborts a moment later, so that changes on a devkit can still be finished. */
  readonly commandSignal: AbortSignal
  /** Makes a quitting hub wait until this run has ended. */
  waitFor(run: Promise<unknown>): void
}

export function untilStop({ machine, onStop }: Pick<Hub, 'machine' | 'onStop'>): UntilStop {
  const stopping = new AbortController()
  const graceOver = new AbortController()
  const running = new Set<Promise<unknown>>()
  async function stop(): Promise<void> {
    stopping.abort()
    await waitAtMost(GRACE_MS, Promise.all(running), machine.clock)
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
