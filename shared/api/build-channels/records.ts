/**
 * Build channels of the profiling service: a name whose head is one build, and the groups that gather them. Not
 * the channels that members see, which are the channel service's.
 */
import { list, nullable, number, record, text } from '../../core/codec.ts'
import type { TypeOf } from '../../core/codec.ts'
import { ResponseBodyWithPagination } from '../../request/pagination.ts'
import { BuildCodec } from '../builds/records.ts'

export const ChannelCodec = record(
  {
    created_at: text,
    head_id: nullable(text),
    /** Bits of `FlagHelper`, as builds have them. */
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
    /** The new head. */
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
/** The builds that were the channel's head. */
export const GetChannelHistoryListResponseCodec = ResponseBodyWithPagination(list(BuildCodec))
export const GetChannelGroupListResponseCodec = ResponseBodyWithPagination(list(ChannelGroupCodec))
/** User ids. */
export const GetChannelGroupMemberListResponseCodec = ResponseBodyWithPagination(list(text))
/** Ids of the build channels to which the member subscribed. */
export const GetChannelListMyAccountResponseCodec = list(text)
