/** Hitches: drops of the frame rate that were recorded while somebody played a game. */
import { boolean, list, number, oneOf, optional, optionalOrNull, record, text } from '../../core/codec.ts'
import type { TypeOf } from '../../core/codec.ts'
import { confidential } from '../../request/confidential.ts'
import { ResponseBodyWithPagination } from '../../request/pagination.ts'

/** What slowed the frame down. */
export const BottleneckCodec = oneOf('GameThread', 'RenderThread', 'GPU')
/**
 * Derived from the codec, so a value added there is also accepted by the `bottleneck` filter of
 * the hitch requests.
 */
export type Bottleneck = TypeOf<typeof BottleneckCodec>

/**
 * Spread into both the single hitch and the list item, so a required field added here must be
 * present in both replies. `bottleneck`, `fps_snapshot` and `updated_at` may be missing;
 * `build_id` and `deleted_at` may be missing or null.
 */
const sharedFields = {
  id: text,
  /** The play session in which the hitch happened. */
  session_id: text,
  game_id: text,
  version_id: text,
  level_name: text,
  duration_ms: number,
  avg_fps: number,
  min_fps: number,
  /** The id of the stored video clip. */
  video_key: text,
  occurred_at: text,
  bottleneck: optional(BottleneckCodec),
  build_id: optionalOrNull(text),
  fps_snapshot: optional(number),
  updated_at: optional(text),
  deleted_at: optionalOrNull(text),
}

/**
 * Both video addresses are required here but optional in a list item. Like the list item, which
 * can also carry these addresses, the record is wrapped in `confidential`; the averages and
 * sessions are not.
 */
export const HitchCodec = confidential(
  record(
    {
      ...sharedFields,
      player_x: number,
      player_y: number,
      player_z: number,
      game_thread_ms: number,
      render_thread_ms: number,
      gpu_ms: number,
      video_download_url: text,
      video_upload_url: text,
      created_at: optional(text),
    },
    'Hitch',
  ),
)
export type Hitch = TypeOf<typeof HitchCodec>

/**
 * Code that gets its hitch from a list must handle missing video addresses, and has no position or
 * thread times to work with.
 */
export const HitchListItemCodec = confidential(
  record(
    { ...sharedFields, video_download_url: optional(text), video_upload_url: optional(text) },
    'HitchListItem',
  ),
)
export type HitchListItem = TypeOf<typeof HitchListItemCodec>

/** Averages over all hitches in one level. */
export const AggregatedHitchCodec = record(
  {
    level_name: text,
    avg_min_fps: number,
    avg_avg_fps: number,
    avg_game_thread_ms: number,
    avg_render_thread_ms: number,
    avg_gpu_ms: number,
    count: number,
    affected_user_count: optional(number),
  },
  'AggregatedHitch',
)
export type AggregatedHitch = TypeOf<typeof AggregatedHitchCodec>

/**
 * The length of a session is in seconds, while that of a hitch is in milliseconds: 90 here
 * corresponds to a `duration_ms` of 90000.
 */
export const HitchSessionCodec = record(
  {
    id: text,
    user_name: text,
    gpu_name: text,
    duration_seconds: number,
    hitch_count: number,
    has_crash: boolean,
    build_id: text,
    version: text,
    build_name: text,
    started_at: text,
  },
  'HitchSession',
)
export type HitchSession = TypeOf<typeof HitchSessionCodec>

/**
 * `updateHitchPolicy` copies these three fields by name. A field added only here would pass the
 * codec but never be saved.
 */
export const HitchPolicyCodec = record(
  { enable_hitch_reporter: boolean, hitch_min_fps: number, hitch_min_duration_ms: number },
  'HitchPolicy',
)
export type HitchPolicy = TypeOf<typeof HitchPolicyCodec>

/**
 * Only `id` and `key` are certain to be there; a link to the ticket can be shown only when `url`
 * is present.
 */
export const HitchThirdPartyIssueCodec = record(
  { id: text, key: text, summary: optional(text), url: optional(text) },
  'HitchThirdPartyIssue',
)

export const HitchListResponseCodec = ResponseBodyWithPagination(list(HitchListItemCodec))
export const HitchSessionListResponseCodec = ResponseBodyWithPagination(list(HitchSessionCodec))
/**
 * A plain `data` list without the pagination wrapper of the other two responses, in line with a
 * request that takes no offset or limit.
 */
export const AggregatedHitchListResponseCodec = record(
  { data: list(AggregatedHitchCodec) },
  'AggregatedHitchListResponse',
)
