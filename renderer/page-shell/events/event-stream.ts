import { isRecord } from '../../../shared/core/codec.ts'
import type { Codec } from '../../../shared/core/codec.ts'
import { inTurn } from '../../../shared/core/in-turn.ts'
import type { EventSocket } from './event-socket.ts'
import { AnyEventCodec, HistoryCodec } from './messages.ts'
import type { AnyEvent, EventOf, EventResponse, WebSocketEventName } from './messages.ts'

const SUCCESS = 200
export const EVENTS_PER_PAGE = 30
/** Lists that are no use in part are read in one page. */
export const WHOLE_LIST = 999

/** Which events the service sends. */
export interface EventFilter {
  context: readonly ('user' | 'channel' | 'namespace')[]
  event: readonly WebSocketEventName[]
  game_id?: readonly string[]
  user_id?: string
  additional_fields?: { channel_id: readonly string[] }
}

/** One stream of events, as screens see it. */
export interface EventStream<Payload> {
  /** The service has accepted the subscription. */
  isSubscribed: boolean
  /** What has come since the game was opened, oldest first. */
  messages: readonly EventOf<Payload>[]
  /** What had come before, newest first, as far as it has been read. */
  messageHistories: { data: readonly EventOf<Payload>[] } | null
  hasNext: boolean
  isLoading: boolean
  /** Reads the next page of the history. */
  fetchNext(): void
}

interface StreamOptions<Payload> {
  payload: Codec<Payload>
  /** How many past events the first page holds. */
  firstPage?: number
  onChange(): void
}

/** Events of the member name them, and not always a game. */
function belongsTo(filter: EventFilter, { event, game_id, user_id }: AnyEvent): boolean {
  if (!filter.event.some((name) => name === event)) return false
  if (filter.user_id !== undefined) return user_id === filter.user_id
  return !filter.game_id || filter.game_id.some((id) => id === game_id)
}

/** Some filters name the channels that the member follows. */
const isFollowed = ({ additional_fields: only }: EventFilter, { payload }: AnyEvent): boolean =>
  !only || (isRecord(payload) && only.channel_id.some((id) => id === payload['channel_id']))

/** An event that stands in both is taken as the first one has it. */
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
  /** Where the next page of the history begins. */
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
    // It may have been asked for before the member left a channel.
    const events = page.filter(isReadable).filter((event) => isFollowed(now, event))
    const known = state.messageHistories?.data ?? []
    const data = isFirst ? join(events, known) : join(known, events)
    const isSame = !isFirst && data.length === known.length
    const messageHistories = isSame ? state.messageHistories : { data }
    change({ isLoading: false, messageHistories, hasNext: page.length > 0 })
  }

  /** One after another, so that no page is taken for another one. */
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
    /** For a member who wants to hear nothing of it any more. */
    forget(): void {
      stop()
      filter = null
      live = []
      change({ messageHistories: null, hasNext: true, isLoading: false })
    },
    /** Subscribes, and reads the history from its beginning. */
    start(newFilter: EventFilter): void {
      stop()
      filter = newFilter
      // What was told of a channel goes when the member leaves it.
      const stays = (event: EventOf<Payload>) => isFollowed(newFilter, event)
      live = live.filter(stays)
      const { messageHistories: past } = state
      if (past) change({ messageHistories: { data: past.data.filter(stays) } })
      void subscribe(newFilter)
      void read(true)
    },
    stop,
    /** Reads the newest part of the history again. */
    readAgain: () => read(true),
    take(event: AnyEvent): void {
      if (!filter || !belongsTo(filter, event) || !isReadable(event)) return
      live = join(live, [event])
      if (state.isSubscribed) change({ messages: live })
    },
  }
}
