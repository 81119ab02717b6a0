/** The lines of a channel that carry the builds of one platform. */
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
  /** Empty when the build's own arguments apply. */
  launch_argument: text,
  name: text,
  platform_id: number,
  post_script: text,
  pre_script: text,
  updated_at: text,
}

/** What the creation of a track answers. */
export const TrackWithoutBuildCodec = record(trackFields, 'TrackWithoutBuild')

export const TrackCodec = record(
  {
    ...trackFields,
    channel_id: text,
    /** Newest first: the first one is the build that the track delivers. */
    builds: list(TrackBuildCodec),
    is_default: optional(boolean),
  },
  'Track',
)
export type Track = TypeOf<typeof TrackCodec>

export const GetTrackListResponseCodec = ResponseBodyWithPagination(list(TrackCodec))
export const GetTrackBuildResponseCodec = ResponseBodyWithPagination(list(TrackBuildCodec))
export const GetTrackResponseCodec = ResponseBodyWithPagination(list(TrackBuildCodec))
