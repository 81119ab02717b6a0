/** Crash statistics. For crashes over time, see `QueryResult`. */
import { list, nullable, number, record, text } from '../../core/codec.ts'
import { Enum } from '../../core/enum.ts'
import type { NameOf } from '../../core/enum.ts'

/** The time between two points of the crash graph. */
export const CrashCountIntervalType = Enum('month', 'quarter', 'year', 'minute', 'hour', 'day', 'week')
export type CrashCountInterval = NameOf<typeof CrashCountIntervalType>

export const PlatformSummaryCodec = record(
  { platform_id: number, platform_name: text, issues: number, crash: number, users: number },
  'PlatformSummary',
)

export const GameCrashSummaryCodec = record(
  {
    game_id: text,
    game_name: text,
    crash: number,
    issues: number,
    users: number,
    platform_summary: nullable(list(PlatformSummaryCodec)),
  },
  'GameCrashSummary',
)

export const NamespaceCrashSummaryCodec = record(
  {
    total_issue: number,
    total_crash: number,
    game_summary: list(GameCrashSummaryCodec),
    platform_summary: list(PlatformSummaryCodec),
  },
  'NamespaceCrashSummary',
)

export const UserCrashSummaryCodec = record(
  {
    /** The machines on which the user's game crashed. */
    users: list(record({ computer_name: text, user_name: text })),
    total_crash: number,
    total_session: number,
    last_occurrence: text,
    game_name: text,
  },
  'UserCrashSummary',
)
