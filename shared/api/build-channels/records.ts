/**
 * Build channels of the profiling service: each one names a head build, and groups bundle them. They are not the
 * distribution and playtest channels that members see. Those belong to the channel service.
 */
import { list, nullable, number, record, text } from '../../core/codec.ts'
import type { TypeOf } from '../../core/codec.ts'
import { ResponseBodyWithPagination } from '../../request/pagination.ts'
import { BuildCodec } from '../builds/records.ts'

export const ChannelCodec = record(
  {
    created_at: text,
    head_id: nullable(text),
    /** Bits of `FlagHelper`, the same as on builds. */
    flag: number,
    id: text,
    name: text,
    platform_id: nullable(number),
    platform_name: text,
    updated_at: text,
  },
  'BuildChannel',
)
export type BuildChannel = TypeOf<typeof ChannelCodec>

export const ChannelInputCodec = record(
  {
    /** The id of the new head build. */
    build_id: nullable(text),
    platform_id: nullable(number),
    name: text,
  },
  'ChannelInput',
)
export type ChannelInput = TypeOf<typeof ChannelInputCodec>

export const PostChannelResponseCodec = record(
  { build_id: nullable(text), id: text, platform_id: nullable(number), name: text },
  'PostChannelResponse',
)

export const ChannelBuilds = record(
  { build_id: text, channel_id: text, created_at: text, updated_at: text },
  'ChannelBuilds',
)
export const ChannelSubAttrBuildsCodec = record({ builds: list(ChannelBuilds) }, 'ChannelSubAttrBuilds')

export const ChannelGroupCodec = record(
  { id: text, name: text, description: text, created_at: text, updated_at: text },
  'ChannelGroup',
)
export type ChannelGroup = TypeOf<typeof ChannelGroupCodec>

export const GetChannelListResponseCodec = ResponseBodyWithPagination(list(ChannelCodec))
/** Builds that have been the channel's head. */
export const GetChannelHistoryListResponseCodec = ResponseBodyWithPagination(list(BuildCodec))
export const GetChannelGroupListResponseCodec = ResponseBodyWithPagination(list(ChannelGroupCodec))
/** User ids. */
export const GetChannelGroupMemberListResponseCodec = ResponseBodyWithPagination(list(text))
/** Ids of the build channels that the member is subscribed to. */
export const GetChannelListMyAccountResponseCodec = list(text)
