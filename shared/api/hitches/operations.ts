/*
 * Describes the requests that read hitches, open a ticket for one and change the hitch settings.
 * Each `operation` pairs a method and path template with the codec for its reply, and the braces
 * in the path are filled from the call's arguments. The reading requests turn their filter
 * arguments into the query. Changing the settings takes two requests in order: the game's whole
 * configuration is fetched, then posted back with three fields replaced.
 */
import { isLeft } from '../../core/result.ts'
import { fetchGameConfig } from '../config/operations.ts'
import { GlobalGameConfigCodec } from '../config/records.ts'
import type { GlobalGameConfig } from '../config/records.ts'
import { describedBy, operation, rest } from '../operation/operation.ts'
import { newTicketBody } from '../tickets/requests.ts'
import {
  AggregatedHitchListResponseCodec,
  HitchCodec,
  HitchListResponseCodec,
  HitchSessionListResponseCodec,
  HitchThirdPartyIssueCodec,
} from './records.ts'
import type { Bottleneck, HitchPolicy } from './records.ts'

/**
 * The braces have no dollar sign, so they stay in the string as placeholders and are filled for
 * each call.
 */
const GAME = 'profiling/namespaces/{namespace}/games/{gameId}'

export interface SortedRange {
  offset?: number
  limit?: number
  /** A column and a direction, such as "duration_ms:desc". */
  sortBy?: string
}

/**
 * Shared by the hitch list and the averages per level. Range and sorting are kept apart in
 * `SortedRange`, because the averages take neither.
 */
export interface HitchFilter {
  versionId?: string
  buildId?: string
  level?: string
  bottleneck?: Bottleneck
  startTime?: string
  endTime?: string
  search?: string
}

export const fetchHitchList = operation(`GET ${GAME}/hitches`, HitchListResponseCodec, {
  query: rest<HitchFilter & SortedRange & { sessionId?: string }>(),
})

/**
 * The reply has the player's position and the time of each thread, which the items of
 * `fetchHitchList` don't declare.
 */
export const fetchHitch = operation(`GET ${GAME}/hitches/{hitchId}`, HitchCodec)

export const fetchAggregatedHitches = operation(
  `GET ${GAME}/hitches-aggregate`,
  AggregatedHitchListResponseCodec,
  { query: rest<HitchFilter>() },
)

/**
 * The names differ from `HitchFilter` (`build` and `version`, not `buildId` and `versionId`), so a
 * filter for hitches can't be reused for sessions.
 */
export interface HitchSessionFilter extends SortedRange {
  build?: string
  version?: string
  has_hitch?: boolean
  has_crash?: boolean
  search?: string
}

export const fetchHitchSessions = operation(`GET ${GAME}/sessions/hitches`, HitchSessionListResponseCodec, {
  query: rest<HitchSessionFilter>(),
})

/** Creates a ticket for the hitch in the studio's issue tracker. */
export const createHitchThirdPartyIssue = operation(
  `POST ${GAME}/hitches/{hitchId}/thirdpartyplatforms/{platformId}`,
  HitchThirdPartyIssueCodec,
  { body: newTicketBody },
)

/**
 * The body is the configuration itself, not an object with a `config` property. It has to be
 * complete, which is why `updateHitchPolicy` fetches it first.
 */
const saveGameConfig = operation(
  'POST config/namespaces/{namespace}/games/{gameId}/configs',
  GlobalGameConfigCodec,
  { body: ({ config }: { config: GlobalGameConfig }) => config },
)

/**
 * Changes only the hitch settings. The rest of the game's configuration is sent back as fetched, including fields that
 * the hub doesn't know.
 */
export const updateHitchPolicy = describedBy(
  saveGameConfig,
  async ({ hitchPolicy, ...game }: Parameters<typeof fetchGameConfig>[0] & { hitchPolicy: HitchPolicy }) => {
    const current = await fetchGameConfig(game)
    // Without the current configuration there is nothing complete to send, so the failure goes to
    // the caller and nothing is posted.
    if (isLeft(current)) return current
    // Picked one by one, so that any other property of `hitchPolicy` stays out of the
    // configuration.
    const { enable_hitch_reporter, hitch_min_fps, hitch_min_duration_ms } = hitchPolicy
    // The three settings come after the spread and therefore win: with `hitch_min_fps` 30 in the
    // fetched configuration and 20 in `hitchPolicy`, 20 is sent.
    return saveGameConfig({
      ...game,
      config: { ...current.right, enable_hitch_reporter, hitch_min_fps, hitch_min_duration_ms },
    })
  },
)
