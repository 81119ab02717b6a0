/** The member's limit for downloads of plain builds: one number for the whole process, shared by all streams. */
import { sleep, systemClock } from '../../../shared/core/clock.ts'
import type { Clock } from '../../../shared/core/clock.ts'
import { BaseAppEvent } from '../../../shared/core/events.ts'
import type { Unsubscribe } from '../../../shared/core/events.ts'

export const DEFAULT_DOWNLOAD_SPEED_LIMIT = 0
export const SPEED_CONVERSION_VALUE = 1000

/** Timers are not precise enough for shorter waits, so these are skipped until they add up to more. */
const SHORTEST_WAIT_MS = 5

/**
 * Returns the milliseconds since its creation. Ignores it if the machine's clock is set back, because a download would
 * otherwise pause for hours.
 */
export function makeStopwatch(clock: Clock): () => number {
  let last = clock.now()
  let passedMs = 0
  return () => {
    const now = clock.now()
    passedMs += Math.max(0, now - last)
    last = now
    return passedMs
  }
}

export interface ThrottleGroup {
  readonly bytesPerSecond: number
  /** Resolves once the group's rate allows these bytes. Undefined if there is no need to wait. */
  take(bytes: number, signal?: AbortSignal): Promise<void> | undefined
}

export function makeThrottleGroup(bytesPerSecond: number, clock: Clock = systemClock): ThrottleGroup {
  const watch = makeStopwatch(clock)
  let freeAt = 0
  return {
    bytesPerSecond,
    take(bytes, signal) {
      const now = watch()
      freeAt = Math.max(now, freeAt) + (bytes * 1000) / bytesPerSecond
      const waitMs = freeAt - now
      return waitMs < SHORTEST_WAIT_MS ? undefined : sleep(waitMs, clock, signal)
    },
  }
}

export interface SpeedLimitValues {
  /** In units of 1000 bytes per second; 0 stands for no limit. */
  speedLimit: number
  /** Null without a limit. */
  throttleGroup: ThrottleGroup | null
}

export interface SpeedLimitState {
  readonly state: SpeedLimitValues
  setSpeedLimit(speedLimit: number | null | undefined): void
  subscribe(listener: (values: SpeedLimitValues) => void): Unsubscribe
}

export function makeSpeedLimitState(clock: Clock = systemClock): SpeedLimitState {
  const events = new BaseAppEvent<{ change: SpeedLimitValues }>()
  let state: SpeedLimitValues = { speedLimit: DEFAULT_DOWNLOAD_SPEED_LIMIT, throttleGroup: null }
  return {
    get state() {
      return state
    },
    setSpeedLimit(value) {
      const speedLimit = Math.max(0, value || 0)
      const rate = speedLimit * SPEED_CONVERSION_VALUE
      state = { speedLimit, throttleGroup: rate > 0 ? makeThrottleGroup(rate, clock) : null }
      events.emit('change', state)
    },
    subscribe: (listener) => events.subscribe('change', listener),
  }
}

interface SpeedLimitFile {
  load(): Promise<{ value: { speedLimit: number } | null }>
  save(values: SpeedLimitValues): Promise<unknown>
}

/** Restores the limit of the last session, and saves every change from then on. */
export async function speedLimitConfigInit(
  state: SpeedLimitState,
  file: SpeedLimitFile,
): Promise<Unsubscribe> {
  const { value } = await file.load()
  state.setSpeedLimit(value?.speedLimit)
  return state.subscribe((values) => void file.save(values))
}
