/** Tracks. A channel has tracks, and each track delivers the builds of one platform. */
import { boolean, list, nullable, number, optional, record, text } from '../../core/codec.ts'
import type { TypeOf } from '../../core/codec.ts'
import { ResponseBodyWithPagination } from '../../request/pagination.ts'

export const TrackBuildCodec = record({ build_id: text, time: text, track_id: text }, 'TrackBuild')
export type TrackBuild = TypeOf<typeof TrackBuildCodec>

const trackFields = {
  created_at: text,
  deleted_at: nullable(text),
  game_id: text,
  id: text,
  /** Overrides the build's own launch arguments unless it is empty. */
  launch_argument: text,
  name: text,
  platform_id: number,
  post_script: text,
  pre_script: text,
  updated_at: text,
}

/** The reply to `createTrack`, which contains no builds. */
export const TrackWithoutBuildCodec = record(trackFields, 'TrackWithoutBuild')

export const TrackCodec = record(
  {
    ...trackFields,
    channel_id: text,
    /** Newest first. The first one is the head, which members install. */
    builds: list(TrackBuildCodec),
    is_default: optional(boolean),
  },
  'Track',
)
export type Track = TypeOf<typeof TrackCodec>

export const GetTrackListResponseCodec = ResponseBodyWithPagination(list(TrackCodec))
export const GetTrackBuildResponseCodec = ResponseBodyWithPagination(list(TrackBuildCodec))
export const GetTrackResponseCodec = ResponseBodyWithPagination(list(TrackBuildCodec))
