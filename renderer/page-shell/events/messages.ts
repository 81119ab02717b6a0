/** The messages of the event socket. Each is one JSON record. */
import {
  anything,
  boolean,
  list,
  literal,
  number,
  optionalOrNull,
  record,
  text,
  union,
} from '../../../shared/core/codec.ts'
import type { TypeOf } from '../../../shared/core/codec.ts'
import { Enum } from '../../../shared/core/enum.ts'
import type { NameOf } from '../../../shared/core/enum.ts'

/** The requests that a page can send. */
export const RequestFunctionEnum = Enum(
  'listHistoryEvent',
  'subscribeEvent',
  'unSubscribeEvent',
  'listSubscribeEvent',
  'createEventUserStatus',
)
export type RequestFunction = NameOf<typeof RequestFunctionEnum>

export const WebSocketEventNamesEnum = {
  playtestWillStarted: 'playtest-will-started',
  playtestStarted: 'playtest-started',
  playtestCompleted: 'playtest-completed',
  userInvitedChannel: 'user-invited-channel',
  userBuildDeleted: 'user-build-deleted',
  releaseBanner: 'release-banner',
  whatsNew: 'whats-new',
  crashLimitReached: 'crash-limit-reached',
} as const
export type WebSocketEventName = NameOf<typeof WebSocketEventNamesEnum>

const ResponseCodec = record({ type: literal('response'), id: text, code: number, payload: anything })
export type EventResponse = TypeOf<typeof ResponseCodec>

/** The fields that all events have, both live ones and those of the history. */
export const AnyEventCodec = record({
  id: text,
  event: text,
  time: text,
  game_id: optionalOrNull(text),
  user_id: optionalOrNull(text),
  payload: anything,
})
export type AnyEvent = TypeOf<typeof AnyEventCodec>

export type EventOf<Payload> = Omit<AnyEvent, 'payload'> & { payload: Payload }

const LiveEventCodec = record({ type: literal('event') })
export const StreamMessageCodec = union(ResponseCodec, LiveEventCodec)

export const isLiveEvent = (
  message: TypeOf<typeof StreamMessageCodec>,
): message is AnyEvent & { type: 'event' } => message.type === 'event' && AnyEventCodec.is(message)

/** The reply to a request that the service refuses. */
export const RefusalCodec = record({ errorMessage: text })
export const HistoryCodec = record({ data: list(anything) })

// The payloads, by kind of event
export const PlaytestPayloadCodec = record({
  channel_id: text,
  /** The channel's name. */
  name: optionalOrNull(text),
  public: optionalOrNull(boolean),
  start_time: optionalOrNull(text),
  end_time: optionalOrNull(text),
})
export const InvitationPayloadCodec = record({
  /** Missing when the channel has been deleted. */
  channel: optionalOrNull(record({ id: text, name: text, type: text, public: boolean, archived: boolean })),
})
export const RemovalPayloadCodec = record({ channel_id: text, track_ids: list(text) })
export const BannerPayloadCodec = record({
  banner_id: text,
  is_active: boolean,
  created_at: text,
  message_type: text,
  metadata: optionalOrNull(
    record({
      date: optionalOrNull(text),
      external_link: optionalOrNull(text),
      estimated_downtime_minutes: optionalOrNull(number),
      banner_text: optionalOrNull(text),
    }),
  ),
})
export const CrashLimitPayloadCodec = record({ refresh_at: text })
