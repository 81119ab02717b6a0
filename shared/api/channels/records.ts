/** Distribution and playtest channels of a game, and who has access to them. */
import {
  boolean,
  list,
  nothing,
  nullable,
  number,
  optional,
  optionalOrNull,
  record,
  text,
} from '../../core/codec.ts'
import type { TypeOf } from '../../core/codec.ts'
import { Enum } from '../../core/enum.ts'
import type { NameOf } from '../../core/enum.ts'
import { ResponseBodyWithPagination } from '../../request/pagination.ts'

/** A channel is of type "distribution" or "playtest". "all" and "archived" exist only as list filters. */
export const ChannelType = Enum('all', 'distribution', 'playtest', 'archived')
export type ChannelType = NameOf<typeof ChannelType>

/** The choice in forms. The channel record stores it as the boolean `public`. */
export const ChannelVisibility = Enum('public', 'private')
export type ChannelVisibility = NameOf<typeof ChannelVisibility>

export const ChannelPlaytestState = Enum('open', 'upcoming', 'in_progress', 'completed')
export type ChannelPlaytestState = NameOf<typeof ChannelPlaytestState>

export const ChannelPlaytestCodec = record(
  {
    /** One of `ChannelPlaytestState`. */
    state: text,
    end_time: nullable(text),
    start_time: nullable(text),
    /**
     * When the state changes from "open" to "upcoming". From then on, the playtest's tracks and builds can't be
     * changed.
     */
    upcoming_time: nullable(text),
    id: text,
  },
  'ChannelPlaytest',
)
export type ChannelPlaytest = TypeOf<typeof ChannelPlaytestCodec>

const userFields = { channel_id: text, user_id: text }

/** A member who is subscribed to the channel. */
export const ChannelSubscriberCodec = record(userFields, 'ChannelSubscriber')

/** A member who has access to a private channel. */
export const ChannelViewerCodec = record(userFields, 'ChannelViewer')

export const ChannelGroupViewerCodec = record({ channel_id: text, group_id: text }, 'ChannelGroupViewer')

/** A user group that has access to the channel. */
export const ChannelGroupsCodec = record(
  { channel_id: text, group_id: text, member_count: number },
  'ChannelGroups',
)

const detailFields = {
  id: text,
  name: text,
  description: text,
  created_at: text,
  updated_at: text,
  deleted_at: nullable(text),
  created_by: text,
  /** "distribution" or "playtest". */
  type: text,
  game_id: text,
  public: boolean,
  archived: boolean,
  playtest: optionalOrNull(ChannelPlaytestCodec),
  /** Excludes the builds of all the channel's tracks from automatic deletion. */
  disable_auto_deletion: boolean,
  /** The id of the recurring playtest that created this channel. */
  schedule_id: nullable(text),
  viewers: nullable(list(ChannelSubscriberCodec)),
  groups: nullable(list(ChannelGroupsCodec)),
  /** Whether the channel can be shared with people outside the studio. */
  external_share: boolean,
  is_default: boolean,
}

export const ChannelDetailCodec = record(detailFields, 'ChannelDetail')
export type ChannelDetail = TypeOf<typeof ChannelDetailCodec>

export const ChannelCodec = record(
  {
    ...detailFields,
    member_count: optional(number),
    /** Platform ids. */
    platforms: optionalOrNull(list(number)),
  },
  'Channel',
)
export type Channel = TypeOf<typeof ChannelCodec>

/** A recipient whose invitation failed. */
export const ChannelInviteResponseCodec = record(
  { recipient_email_address: text, recipient_username: text },
  'ChannelInviteResponse',
)
export type ChannelInviteResponse = TypeOf<typeof ChannelInviteResponseCodec>
export const ChannelInviteBulkResponseCodec = record(
  { errors: nullable(list(ChannelInviteResponseCodec)) },
  'ChannelInviteBulkResponse',
)

export const ChannelCountCodec = record({ total_data: number }, 'ChannelCount')
export const ChannelGroupCountCodec = record({ total_data: number }, 'ChannelGroupCount')

/** A build that became the head of one of the channel's tracks. */
export const ListChannelTrackBuildsCodec = record(
  { build_id: text, time: text, track_id: text },
  'ListChannelTrackBuilds',
)

export const ScheduledPlaytestCodec = record(
  {
    build_snapshot_delta_seconds: number,
    channel_id: text,
    created_by: text,
    description: text,
    dtstart: text,
    game_id: text,
    id: text,
    name: text,
    playtest_duration_seconds: number,
    public: boolean,
    rrule: text,
    playtest_id: optional(text),
  },
  'ScheduledPlaytest',
)
export type ScheduledPlaytest = TypeOf<typeof ScheduledPlaytestCodec>

/** The results of a playtest for one track. */
export const PlaytestReportCodec = record(
  {
    id: text,
    track_id: text,
    crash_count: number,
    feedback_count: number,
    session_count: number,
    /** In percent. */
    stability_rate: number,
    /** The issue with the most crashes. */
    top_issue_id: nullable(text),
    top_issue_crash_count: number,
    top_issue_user_affected_count: number,
  },
  'PlaytestReport',
)
export type PlaytestReport = TypeOf<typeof PlaytestReportCodec>

export const UpdateChannelResponseCodec = nothing
export const DeleteChannelResponseCodec = nothing

/** The backend's error code when a channel can't be deleted because a recurring playtest uses it. */
export const CHANNEL_HAS_SCHEDULE = 1190109407

export const GetChannelListResponseCodec = ResponseBodyWithPagination(list(ChannelCodec))
export const ResponseChannelSubscriberCodec = ResponseBodyWithPagination(list(ChannelSubscriberCodec))
export const ResponseChannelViewerCodec = ResponseBodyWithPagination(list(ChannelViewerCodec))
export const ResponseChannelGroupsCodec = ResponseBodyWithPagination(list(ChannelGroupsCodec))
export const ResponseListChannelTrackBuildsCodec = ResponseBodyWithPagination(
  list(ListChannelTrackBuildsCodec),
)
export const ResponseChannelGroupViewerCodec = list(ChannelGroupViewerCodec)
