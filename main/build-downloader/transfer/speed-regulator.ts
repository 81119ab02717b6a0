import { sleep, systemClock } from '../../../shared/core/clock.ts'
import type { Clock } from '../../../shared/core/clock.ts'
import { BaseAppEvent } from '../../../shared/core/events.ts'

const CYCLE_MS = 250
const SAMPLES = 40
/** The lag is calculated with kilobytes of 1024 bytes, but the throttle with kilobytes of 1000. */
const LAG_KILOBYTE = 1024

interface SpeedRecord {
  bytes: number
  /** Does not include bytes from the local network, to which the member's limit does not apply. */
  limitedBytes: number
  start: number
  end: number
}

/** Bytes per millisecond. */
export const getSpeedFromRecord = ({ bytes, start, end }: Pick<SpeedRecord, 'bytes' | 'start' | 'end'>) =>
  bytes / (end - start || 1)

/** Measures the speed of one install, and tells its streams to pause if they are faster than the limit. */
export class StreamSpeedRegulator extends BaseAppEvent<{ lag: number }> {
  /** In kilobytes per second; 0 stands for no limit. */
  speedLimit = 0
  /** In bytes per millisecond, the newest first. */
  pastSpeed: number[] = []
  currentRecord: SpeedRecord
  lagCalculationRunning = false
  private knownSpeed: number | null = null
  private readonly clock: Clock

  constructor(clock: Clock = systemClock) {
    super()
    this.clock = clock
    this.currentRecord = this.openRecord()
  }

  setSpeedLimit(speedLimit: number): void {
    this.speedLimit = speedLimit
  }

  registerBytesStream(bytes: number, { isLimited = true } = {}): void {
    this.currentRecord.bytes += bytes
    if (isLimited) this.currentRecord.limitedBytes += bytes
  }

  /** Bytes per second. Newer samples count more. */
  getSpeed(): number {
    if (this.knownSpeed !== null) return this.knownSpeed
    let sum = 0
    let weights = 0
    for (const [age, sample] of this.pastSpeed.entries()) {
      const weight = 0.5 ** (age / 10)
      sum += sample * weight
      weights += weight
    }
    return (this.knownSpeed = weights === 0 ? 0 : (sum / weights) * 1000)
  }

  async scheduleLagCalculation(): Promise<void> {
    if (this.lagCalculationRunning) return
    this.lagCalculationRunning = true
    const record = this.closeRecord()
    const lagMs = this.lagOf(record)
    if (lagMs > 0) this.emit('lag', lagMs)
    await sleep(CYCLE_MS, this.clock)
    this.knownSpeed = null
    this.lagCalculationRunning = false
  }

  private lagOf({ limitedBytes, start, end }: SpeedRecord): number {
    if (this.speedLimit <= 0) return 0
    return limitedBytes / ((LAG_KILOBYTE * this.speedLimit) / 1000) - (end - start)
  }

  private closeRecord(): SpeedRecord {
    const now = this.clock.now()
    const { start } = this.currentRecord
    // If the machine's clock was set back, assume the usual time.
    const record = { ...this.currentRecord, end: now < start ? start + CYCLE_MS : now }
    this.pastSpeed = [getSpeedFromRecord(record), ...this.pastSpeed].slice(0, SAMPLES)
    this.currentRecord = this.openRecord()
    return record
  }

  private openRecord(): SpeedRecord {
    const now = this.clock.now()
    return { bytes: 0, limitedBytes: 0, start: now, end: now }
  }
}
