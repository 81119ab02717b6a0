/** Where the drops of a play session stand along its time, and how tall each is. */
import type { HitchListItem, HitchSession } from '../../../shared/api/hitches/records.ts'
import { cutLongText } from '../../foundation/helpers/helpers.ts'
import {
  COMMON_FORMAT_TIME,
  COMMON_FORMAT_TIMESTAMP_AM_PM,
  formatDate,
} from '../../foundation/dates/dates.ts'

/** The session as far as the timeline needs it. */
export type RecordedSession = Pick<HitchSession, 'started_at' | 'duration_seconds' | 'has_crash'>

type SessionTime = Pick<RecordedSession, 'started_at' | 'duration_seconds'>

export interface PlacedHitch {
  hitch: HitchListItem
  /** From the left end of the strip. */
  percent: number
  heightPx: number
  /** Several lines. */
  description: string
}

const [SHORTEST_PX, TALLEST_PX] = [14, 48]

/** From here on a drop is as short as they get. */
const SMOOTH_FPS = 30

const within = (value: number, most: number): number => Math.min(Math.max(value, 0), most)

/** Oldest first. */
export function placeHitches(hitches: readonly HitchListItem[], session: SessionTime): PlacedHitch[] {
  const timed = hitches
    .map((hitch) => ({ hitch, atMs: Date.parse(hitch.occurred_at) }))
    .sort((a, b) => a.atMs - b.atMs)
  const sessionMs = Date.parse(session.started_at)
  // Drops of a session without a readable start still stand apart.
  const startMs = Number.isNaN(sessionMs) ? (timed[0]?.atMs ?? 0) : sessionMs
  const lengthMs = session.duration_seconds * 1000
  return timed.map(({ hitch, atMs }) => ({
    hitch,
    percent: lengthMs > 0 ? within(((atMs - startMs) / lengthMs) * 100, 100) : 0,
    heightPx: SHORTEST_PX + (TALLEST_PX - SHORTEST_PX) * within(1 - hitch.min_fps / SMOOTH_FPS, 1),
    description: describe(hitch),
  }))
}

const describe = (hitch: HitchListItem): string =>
  [
    formatDate(hitch.occurred_at, COMMON_FORMAT_TIMESTAMP_AM_PM),
    `Min FPS: ${hitch.min_fps} | Duration: ${hitch.duration_ms}ms`,
    hitch.bottleneck && `Bottleneck: ${hitch.bottleneck}`,
    hitch.level_name && `Level: ${cutLongText(hitch.level_name)}`,
  ]
    .filter(Boolean)
    .join('\n')

const PARTS = 5

/** The times of day at both ends and between them; none where the start cannot be read. */
export function findTicks({ started_at, duration_seconds }: SessionTime): string[] {
  const startMs = Date.parse(started_at)
  if (Number.isNaN(startMs)) return []
  return Array.from({ length: PARTS + 1 }, (_, at) =>
    formatDate(startMs + (duration_seconds * 1000 * at) / PARTS, COMMON_FORMAT_TIME),
  )
}
