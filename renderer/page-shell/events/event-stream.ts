import { isRecord } from '../../../shared/core/codec.ts'
import type { Codec } from '../../../shared/core/codec.ts'
import { inTurn } from '../../../shared/core/in-turn.ts'
import type { EventSocket } from './event-socket.ts'
import { AnyEventCodec, HistoryCodec } from './messages.ts'
import type { AnyEvent, EventOf, EventResponse, WebSocketEventName } from './messages.ts'

const SUCCESS = 200
export const EVENTS_PER_PAGE = 30
/** A page size large enough for the whole list, for lists that are useless in part. */
export const WHOLE_LIST = 999

/** Selects the events that the service sends. */
export interface EventFilter {
  context: readonly ('user' | 'channel' | 'namespace')[]
  event: readonly WebSocketEventName[]
  game_id?: readonly string[]
  user_id?: string
  additional_fields?: { channel_id: readonly string[] }
}

/** One kind of live events, with its history. */
export interface EventStream<Payload> {
  /** True once the service has accepted the subscription. */
  isSubscribed: boolean
  /** The events received since the game was opened, oldest first. */
  messages: readonly EventOf<Payload>[]
  /** Earlier events, newest first, as far as they have been loaded. */
  messageHistories: { data: readonly EventOf<Payload>[] } | null
  hasNext: boolean
  isLoading: boolean
  /** Loads the next page of the history. */
  fetchNext(): void
}

interface StreamOptions<Payload> {
  payload: Codec<Payload>
  /** The number of events in the first page of the history. */
  firstPage?: number
  onChange(): void
}

/** Events for a single member are matched by member, because they don't always name a game. */
function belongsTo(filter: EventFilter, { event, game_id, user_id }: AnyEvent): boolean {
  if (!filter.event.some((name) => name === event)) return false
  if (filter.user_id !== undefined) return user_id === filter.user_id
  return !filter.game_id || filter.game_id.some((id) => id === game_id)
}

/** Playtest events only count for channels that the member follows. */
const isFollowed = ({ additional_fields: only }: EventFilter, { payload }: AnyEvent): boolean =>
  !only || (isRecord(payload) && only.channel_id.some((id) => id === payload['channel_id']))

/** If an event is in both lists, the first list's version is used. */
const join = <Payload>(
  first: readonly EventOf<Payload>[],
  second: readonly EventOf<Payload>[],
): EventOf<Payload>[] => {
  const ids = new Set(first.map(({ id }) => id))
  return [...first, ...second.filter(({ id }) => !ids.has(id))]
}

export function makeEventStream<Payload>(
  socket: EventSocket,
  { payload, firstPage = EVENTS_PER_PAGE, onChange }: StreamOptions<Payload>,
) {
  let state: EventStream<Payload> = {
    isSubscribed: false,
    messages: [],
    messageHistories: null,
    hasNext: true,
    isLoading: false,
    fetchNext: () => void readNext(),
  }
  let live: readonly EventOf<Payload>[] = []
  let filter: EventFilter | null = null
  let subscription: string | null = null
  /** The position in the history at which the next page begins. */
  let offset = 0
  const oneByOne = inTurn()

  const change = (part: Partial<EventStream<Payload>>) => {
    state = { ...state, ...part }
    onChange()
  }
  const isReadable = (event: unknown): event is EventOf<Payload> =>
    AnyEventCodec.is(event) && payload.is(event.payload)

  function takeHistory(response: EventResponse, isFirst: boolean, now: EventFilter): void {
    const page = response.code === SUCCESS && HistoryCodec.is(response.payload) ? response.payload.data : null
    if (!page) return change({ isLoading: false, messageHistories: null })
    // The request may have been sent before the member left a channel.
    const events = page.filter(isReadable).filter((event) => isFollowed(now, event))
    const known = state.messageHistories?.data ?? []
    const data = isFirst ? join(events, known) : join(known, events)
    const isSame = !isFirst && data.length === known.length
    const messageHistories = isSame ? state.messageHistories : { data }
    change({ isLoading: false, messageHistories, hasNext: page.length > 0 })
  }

  /** Loads pages one after another, so that their replies can't be mixed up. */
  const read = (isFirst: boolean): Promise<void> =>
    oneByOne(async () => {
      if (!filter) return
      const page = isFirst ? { limit: firstPage, offset: 0 } : { limit: EVENTS_PER_PAGE, offset }
      offset = page.offset + page.limit
      change({ isLoading: true })
      const response = await socket.ask('listHistoryEvent', { ...page, filters: [filter] })
      if (filter) takeHistory(response, isFirst, filter)
    })
  const readNext = async () => {
    if (!state.isLoading) await read(false)
  }

  async function subscribe(filters: EventFilter): Promise<void> {
    const id = crypto.randomUUID()
    subscription = id
    const { code } = await socket.ask('subscribeEvent', { filters: [{ ...filters, id }] })
    if (subscription === id && code === SUCCESS) change({ isSubscribed: true, messages: live })
  }

  function stop(): void {
    if (subscription === null) return
    void socket.ask('unSubscribeEvent', { ids: [subscription] })
    subscription = null
    change({ isSubscribed: false, messages: [] })
  }

  return {
    get: () => state,
    /** Unsubscribes and drops all events. */
    forget(): void {
      stop()
      filter = null
      live = []
      change({ messageHistories: null, hasNext: true, isLoading: false })
    },
    /** Subscribes, and loads the history from its beginning. */
    start(newFilter: EventFilter): void {
      stop()
      filter = newFilter
      // Remove the events of channels that the member has left.
      const stays = (event: EventOf<Payload>) => isFollowed(newFilter, event)
      live = live.filter(stays)
      const { messageHistories: past } = state
      if (past) change({ messageHistories: { data: past.data.filter(stays) } })
      void subscribe(newFilter)
      void read(true)
    },
    stop,
    /** Loads the newest part of the history again. */
    readAgain: () => read(true),
    take(event: AnyEvent): void {
      if (!filter || !belongsTo(filter, event) || !isReadable(event)) return
      live = join(live, [event])
      if (state.isSubscribed) change({ messages: live })
    },
  }
}
