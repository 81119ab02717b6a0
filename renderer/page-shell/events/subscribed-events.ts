/** The events that a member receives while a game is open: six streams over one connection. */
import { anything } from '../../../shared/core/codec.ts'
import type { TypeOf } from '../../../shared/core/codec.ts'
import type { Unsubscribe } from '../../../shared/core/events.ts'
import type { EventSocket } from './event-socket.ts'
import { makeEventStream, WHOLE_LIST } from './event-stream.ts'
import type { EventFilter, EventStream } from './event-stream.ts'
import { makeInvitations } from './invitations.ts'
import type { Invitations } from './invitations.ts'
import {
  BannerPayloadCodec,
  CrashLimitPayloadCodec,
  PlaytestPayloadCodec,
  RemovalPayloadCodec,
  WebSocketEventNamesEnum as names,
} from './messages.ts'

export interface SubscribedEvents {
  /** Playtests of the channels that the member follows. */
  playtestEvent: EventStream<TypeOf<typeof PlaytestPayloadCodec>>
  /** Invitations to channels. */
  userEvent: Invitations
  /** Builds that this machine must remove. */
  userRemoteUninstallBuild: EventStream<TypeOf<typeof RemovalPayloadCodec>> & { fetchHistory(): void }
  releaseBanner: EventStream<TypeOf<typeof BannerPayloadCodec>>
  whatsNew: EventStream<unknown>
  crashLimitReached: EventStream<TypeOf<typeof CrashLimitPayloadCodec>>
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
  /** Subscribes whenever the socket connects. */
  start(): Unsubscribe
  /** Sets the channels whose playtest events the member receives. */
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
  const invitations = makeInvitations(socket, {
    userId,
    filter: filters.invitations,
    fetchHistory,
    onChange,
  })
  const removals = makeEventStream(socket, { payload: RemovalPayloadCodec, firstPage: WHOLE_LIST, onChange })
  const banners = makeEventStream(socket, { payload: BannerPayloadCodec, onChange })
  const news = makeEventStream(socket, { payload: anything, onChange })
  const crashLimits = makeEventStream(socket, { payload: CrashLimitPayloadCodec, onChange })
  const streams = [playtests, invitations, removals, banners, news, crashLimits]

  let channelIds: readonly string[] = []

  function fetchHistory(): void {
    invitations.readAgain()
    void removals.readAgain()
  }

  function startPlaytests(): void {
    if (channelIds.length === 0) playtests.forget()
    else if (socket.isOpen()) playtests.start(filters.playtestsOf(channelIds))
    else playtests.stop()
  }

  function startAll(): void {
    invitations.start()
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
        userEvent: invitations.get(),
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
