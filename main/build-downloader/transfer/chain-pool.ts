import { setImmediate } from 'node:timers/promises'

export interface ChainPool {
  /** Starts another chain unless the pool is full. */
  start(): void
  isIdle(): boolean
  isFull(): boolean
}

interface ChainPoolOptions {
  limit: number
  isActive(): boolean
  /** Does one piece of work. Returns false to end its chain. */
  job(): Promise<boolean>
  onEnd?(): void
}

/** Runs several chains of jobs at the same time. Each chain starts its next job when the previous one is done. */
export function makeChainPool({ limit, isActive, job, onEnd }: ChainPoolOptions): ChainPool {
  let running = 0

  async function runChain(): Promise<void> {
    running += 1
    try {
      while (isActive() && (await job())) await setImmediate()
    } finally {
      running -= 1
      onEnd?.()
    }
  }

  return {
    start() {
      if (running < limit && isActive()) void runChain()
    },
    isIdle: () => running === 0,
    isFull: () => running >= limit,
  }
}
