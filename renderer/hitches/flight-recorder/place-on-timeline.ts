/** Computes the position and the height of the hitches on a session's timeline. */
import type { HitchListItem, HitchSession } from '../../../shared/api/hitches/records.ts'
import { cutLongText } from '../../foundation/helpers/helpers.ts'
import {
  COMMON_FORMAT_TIME,
  COMMON_FORMAT_TIMESTAMP_AM_PM,
  formatDate,
} from '../../foundation/dates/dates.ts'

/** The parts of a session that the timeline needs. */
export type RecordedSession = Pick<HitchSession, 'started_at' | 'duration_seconds' | 'has_crash'>

type SessionTime = Pick<RecordedSession, 'started_at' | 'duration_seconds'>

export interface PlacedHitch {
  hitch: HitchListItem
  /** The distance from the left end of the timeline. */
  percent: number
  heightPx: number
  /** A text of several lines. */
  description: string
}

const [SHORTEST_PX, TALLEST_PX] = [14, 48]

/** Hitches with at least this frame rate get the shortest marker. */
const SMOOTH_FPS = 30

const within = (value: number, most: number): number => Math.min(Math.max(value, 0), most)

/** Sorted by time, oldest first. */
export function placeHitches(hitches: readonly HitchListItem[], session: SessionTime): PlacedHitch[] {
  const timed = hitches
    .map((hitch) => ({ hitch, atMs: Date.parse(hitch.occurred_at) }))
    .sort((a, b) => a.atMs - b.atMs)
  const sessionMs = Date.parse(session.started_at)
  // Without a valid start time, the timeline starts with the first hitch.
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

/** The labels of the timeline, from its start to its end. Empty without a valid start time. */
export function findTicks({ started_at, duration_seconds }: SessionTime): string[] {
  const startMs = Date.parse(started_at)
  if (Number.isNaN(startMs)) return []
  return Array.from({ length: PARTS + 1 }, (_, at) =>
    formatDate(startMs + (duration_seconds * 1000 * at) / PARTS, COMMON_FORMAT_TIME),
  )
}
