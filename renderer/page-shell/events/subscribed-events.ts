/** What the event service tells a member while a game is open, in six streams over one connection. */
import { anything } from '../../../shared/core/codec.ts'
import type { TypeOf } from '../../../shared/core/codec.ts'
import type { Unsubscribe } from '../../../shared/core/events.ts'
import type { EventSocket } from './event-socket.ts'
import { makeEventStream } from './event-stream.ts'
import type { EventFilter, EventStream } from './event-stream.ts'
import {
  AnyEventCodec,
  BannerPayloadCodec,
  CrashLimitPayloadCodec,
  HistoryCodec,
  InvitationPayloadCodec,
  PlaytestPayloadCodec,
  RemovalPayloadCodec,
  WebSocketEventNamesEnum as names,
} from './messages.ts'

/** Lists that are no use in part are read in one page. */
const WHOLE_LIST = 999

type Invitation = TypeOf<typeof InvitationPayloadCodec> & { is_read?: boolean }

export interface SubscribedEvents {
  /** Playtests of the channels that the member follows. */
  playtestEvent: EventStream<TypeOf<typeof PlaytestPayloadCodec>>
  /** Invitations to channels. */
  userEvent: EventStream<Invitation> & { fetchHistory(): void }
  /** Builds that this machine must remove. */
  userRemoteUninstallBuild: EventStream<TypeOf<typeof RemovalPayloadCodec>> & { fetchHistory(): void }
  releaseBanner: EventStream<TypeOf<typeof BannerPayloadCodec>>
  whatsNew: EventStream<unknown>
  crashLimitReached: EventStream<TypeOf<typeof CrashLimitPayloadCodec>>
}

type InvitationHistory = EventStream<Invitation>['messageHistories']

/** Gives the same object again for the same arguments, so that screens draw only what has changed. */
function remembered<Arguments extends readonly unknown[], Value>(make: (...given: Arguments) => Value) {
  let last: { given: Arguments; value: Value } | null = null
  return (...given: Arguments): Value => {
    if (!last?.given.every((part, at) => part === given[at])) last = { given, value: make(...given) }
    return last.value
  }
}

function filtersOf(gameId: string, userId: string) {
  const ofMember = { context: ['user'], game_id: [gameId], user_id: userId } as const
  const ofStudio = { context: ['namespace'] } as const
  return {
    invitations: { ...ofMember, event: [names.userInvitedChannel] },
    removals: { ...ofMember, event: [names.userBuildDeleted] },
    crashLimits: { ...ofStudio, event: [names.crashLimitReached] },
    banners: { ...ofStudio, event: [names.releaseBanner] },
    news: { ...ofStudio, event: [names.whatsNew] },
    playtestsOf: (channelIds: readonly string[]) => ({
      context: ['channel'] as const,
      event: [names.playtestWillStarted, names.playtestStarted, names.playtestCompleted],
      game_id: [gameId],
      additional_fields: { channel_id: channelIds },
    }),
  } satisfies Record<string, EventFilter | ((channelIds: readonly string[]) => EventFilter)>
}

export interface EventsOfGame {
  get(): SubscribedEvents
  subscribe(onChange: () => void): Unsubscribe
  /** Follows the connection as it comes and goes. */
  start(): Unsubscribe
  /** Whose playtests the member wants to hear of. */
  followChannels(channelIds: readonly string[]): void
}

export function makeEventsOfGame(socket: EventSocket, gameId: string, userId: string): EventsOfGame {
  const filters = filtersOf(gameId, userId)
  const listeners = new Set<() => void>()
  let shown: SubscribedEvents | null = null
  const onChange = () => {
    shown = null
    for (const listener of listeners) listener()
  }

  const playtests = makeEventStream(socket, { payload: PlaytestPayloadCodec, onChange })
  const invitations = makeEventStream(socket, {
    payload: InvitationPayloadCodec,
    onChange: () => showInvitations(),
  })
  const removals = makeEventStream(socket, { payload: RemovalPayloadCodec, firstPage: WHOLE_LIST, onChange })
  const banners = makeEventStream(socket, { payload: BannerPayloadCodec, onChange })
  const news = makeEventStream(socket, { payload: anything, onChange })
  const crashLimits = makeEventStream(socket, { payload: CrashLimitPayloadCodec, onChange })
  const streams = [playtests, invitations, removals, banners, news, crashLimits]

  let unread: ReadonlySet<string> | null = null
  let userEvent: SubscribedEvents['userEvent'] = { ...invitations.get(), fetchHistory }
  let channelIds: readonly string[] = []

  const markRead = remembered((history: InvitationHistory, unreadIds: typeof unread): InvitationHistory => {
    // Until both lists are here, every invitation would look as if it had been read.
    if (!history || !unreadIds) return null
    const data = history.data.map((event) => ({
      ...event,
      payload: { ...event.payload, is_read: !unreadIds.has(event.id) },
    }))
    return { data }
  })

  function showInvitations(): void {
    const { messageHistories: history, isLoading, ...stream } = invitations.get()
    userEvent = {
      ...stream,
      messageHistories: markRead(history, unread),
      isLoading: isLoading || (history !== null && !unread),
      fetchHistory,
    }
    onChange()
  }

  /** The service lists what a member has not read when it is told who asks. */
  async function readUnread(): Promise<void> {
    const question = { limit: WHOLE_LIST, offset: 0, user_id: userId, filters: [filters.invitations] }
    const { payload } = await socket.ask('listHistoryEvent', question)
    const events = HistoryCodec.is(payload) ? payload.data.filter(AnyEventCodec.is) : []
    unread = new Set(events.map(({ id }) => id))
    showInvitations()
  }

  function fetchHistory(): void {
    void invitations.readAgain()
    void readUnread()
    void removals.readAgain()
  }

  function startPlaytests(): void {
    if (channelIds.length === 0) playtests.forget()
    else if (socket.isOpen()) playtests.start(filters.playtestsOf(channelIds))
    else playtests.stop()
  }

  function startAll(): void {
    invitations.start(filters.invitations)
    void readUnread()
    removals.start(filters.removals)
    crashLimits.start(filters.crashLimits)
    banners.start(filters.banners)
    news.start(filters.news)
    startPlaytests()
  }
  const stopAll = () => streams.forEach((stream) => stream.stop())

  return {
    get: () =>
      (shown ??= {
        playtestEvent: playtests.get(),
        userEvent,
        userRemoteUninstallBuild: { ...removals.get(), fetchHistory },
        releaseBanner: banners.get(),
        whatsNew: news.get(),
        crashLimitReached: crashLimits.get(),
      }),
    subscribe(listener) {
      listeners.add(listener)
      return () => void listeners.delete(listener)
    },
    start() {
      const stops = [
        socket.events.subscribe('open', startAll),
        socket.events.subscribe('close', stopAll),
        socket.events.subscribe('event', (event) => streams.forEach((stream) => stream.take(event))),
      ]
      if (socket.isOpen()) startAll()
      return () => {
        stops.forEach((stop) => stop())
        stopAll()
      }
    },
    followChannels(ids) {
      const isSame = ids.length === channelIds.length && ids.every((id) => channelIds.includes(id))
      channelIds = ids
      if (!isSame) startPlaytests()
    },
  }
}
