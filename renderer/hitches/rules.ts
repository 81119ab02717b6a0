/** Rules that the pages of hitches and of play sessions share. */
import type { HitchSession } from '../../shared/api/hitches/records.ts'
import { Enum } from '../../shared/core/enum.ts'
import type { NameOf } from '../../shared/core/enum.ts'

export const SessionStatus = Enum('clean', 'hasHitches', 'crashed')
export type SessionStatus = NameOf<typeof SessionStatus>

/** A crash is more important than hitches. */
export function deriveSessionStatus({
  has_crash,
  hitch_count,
}: Pick<HitchSession, 'has_crash' | 'hitch_count'>): SessionStatus {
  if (has_crash) return SessionStatus.crashed
  return hitch_count > 0 ? SessionStatus.hasHitches : SessionStatus.clean
}

export type FpsSeverity = 'critical' | 'warning' | 'normal'

/** Uses the unrounded value: 29.99 is a warning, even if it is shown as 30. */
export function judgeFps(fps: number): FpsSeverity {
  if (fps < 20) return 'critical'
  return fps < 30 ? 'warning' : 'normal'
}

const twoDigits = (value: number): string => String(value).padStart(2, '0')

/** Formats 725 seconds as "12m 05s" and 3,725 as "1h 02m 05s". Days are shown as hours. */
export function formatDuration(seconds: number): string {
  const whole = Number.isFinite(seconds) && seconds > 0 ? Math.trunc(seconds) : 0
  const hours = Math.trunc(whole / 3600)
  const minutes = Math.trunc((whole % 3600) / 60)
  const rest = `${twoDigits(whole % 60)}s`
  return hours > 0 ? `${hours}h ${twoDigits(minutes)}m ${rest}` : `${minutes}m ${rest}`
}
