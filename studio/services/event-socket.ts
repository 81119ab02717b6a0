/** The event service: one socket per page, over which it subscribes to streams and reads their history. */
import type { IncomingMessage, Server } from 'node:http'
import type { Duplex } from 'node:stream'

import { WebSocketServer } from 'ws'
import type { WebSocket } from 'ws'

import { anyRecord, decodeJson, list, number, optional, record, text } from '../../shared/core/codec.ts'
import type { TypeOf } from '../../shared/core/codec.ts'
import { BaseAppEvent } from '../../shared/core/events.ts'
import type { Backend } from '../http/backend.ts'
import type { Member } from '../world/rows.ts'
import { memberOfToken } from '../world/sessions.ts'
import { perWorld, rolesIn } from '../world/world.ts'
import type { World } from '../world/world.ts'

export interface StudioEvent {
  type: 'event'
  id: string
  event: string
  time: string
  game_id?: string
  user_id?: string
  payload: Record<string, unknown>
}

const FilterCodec = record({
  id: optional(text),
  event: optional(list(text)),
  game_id: optional(list(text)),
  user_id: optional(text),
  additional_fields: optional(record({ channel_id: optional(list(text)) })),
})
type Filter = TypeOf<typeof FilterCodec>

const RequestCodec = record({ type: text, func: text, id: text, payload: anyRecord })
const HistoryCodec = record({
  limit: number,
  offset: number,
  filters: list(FilterCodec),
  user_id: optional(text),
})
const ReadCodec = record({ event_id: text, read_at: text, user_id: text })

const streamsOf = perWorld(() => ({
  /** Newest first, as the history is read. */
  history: [] as StudioEvent[],
  /** "member/event" for every event that a member has read. */
  read: new Set<string>(),
  live: new BaseAppEvent<{ event: StudioEvent }>(),
}))

/** Tells every subscriber, and keeps the event for those who come later. */
export function publishEvent(
  world: World,
  event: string,
  {
    gameId,
    userId,
    payload = {},
  }: { gameId?: string; userId?: string; payload?: Record<string, unknown> } = {},
): StudioEvent {
  const made: StudioEvent = {
    type: 'event',
    id: world.newId('event'),
    event,
    time: world.time(),
    ...(gameId !== undefined && { game_id: gameId }),
    ...(userId !== undefined && { user_id: userId }),
    payload,
  }
  const { history, live } = streamsOf(world)
  history.unshift(made)
  live.emit('event', made)
  return made
}

/** Returns what closes every socket. */
export function openEventSocket(server: Server, studio: Backend): () => void {
  const sockets = new WebSocketServer({ noServer: true })
  server.on('upgrade', (request: IncomingMessage, connection: Duplex, head: Buffer) => {
    const refusal = refusalOf(studio, request)
    if (refusal) return void connection.end(`HTTP/1.1 ${refusal}\r\nconnection: close\r\n\r\n`)
    sockets.handleUpgrade(request, connection, head, (socket) => serve(studio.world, socket))
  })
  return () => {
    for (const socket of sockets.clients) socket.terminate()
  }
}

/** Browsers say where a page comes from, and only the backend's own origin may listen. */
function refusalOf({ baseUrl, world }: Backend, { url = '', headers }: IncomingMessage): string | null {
  const { pathname, searchParams } = new URL(url, baseUrl)
  const namespace = /^\/event\/namespaces\/([^/]+)\/ws$/.exec(pathname)?.[1]
  if (namespace === undefined) return '404 Not Found'
  if (headers.origin !== undefined && headers.origin !== baseUrl) return '403 Forbidden'
  const member: Member | undefined = memberOfToken(world, searchParams.get('auth') ?? '')
  if (!member) return '401 Unauthorized'
  return rolesIn(world, member, decodeURIComponent(namespace)).length > 0 ? null : '403 Forbidden'
}

function serve(world: World, socket: WebSocket): void {
  const subscriptions = new Map<string, Filter>()
  const send = (message: object) => socket.send(JSON.stringify(message))
  const stop = streamsOf(world).live.subscribe('event', (event) => {
    if ([...subscriptions.values()].some((filter) => passes(event, filter))) send(event)
  })
  socket.on('close', stop)
  socket.on('error', () => socket.terminate())
  socket.on('message', (data) => {
    const request = decodeJson(RequestCodec, (data as Buffer).toString())
    if (request?.type !== 'request') return
    const payload = answer(world, subscriptions, request)
    const code = payload ? 200 : 400
    send({ type: 'response', id: request.id, code, payload: payload ?? { errorMessage: 'invalid request' } })
  })
}

/** Null refuses the request. */
function answer(
  world: World,
  subscriptions: Map<string, Filter>,
  { func, payload }: TypeOf<typeof RequestCodec>,
): object | null {
  switch (func) {
    case 'subscribeEvent': {
      const codec = record({ filters: list(FilterCodec) })
      if (!codec.is(payload) || payload.filters.some(({ id }) => !id)) return null
      for (const filter of payload.filters) subscriptions.set(filter.id!, filter)
      return {}
    }
    case 'unSubscribeEvent': {
      const codec = record({ ids: list(text) })
      if (!codec.is(payload)) return null
      for (const id of payload.ids) subscriptions.delete(id)
      return {}
    }
    case 'listSubscribeEvent':
      return { data: [...subscriptions.values()] }
    case 'listHistoryEvent':
      return HistoryCodec.is(payload) ? historyOf(world, payload) : null
    case 'createEventUserStatus':
      if (!ReadCodec.is(payload)) return null
      streamsOf(world).read.add(`${payload.user_id}/${payload.event_id}`)
      return {}
    default:
      return null
  }
}

/** With a member's id, only what that member has not read yet. */
function historyOf(world: World, { limit, offset, filters, user_id: userId }: TypeOf<typeof HistoryCodec>) {
  const { history, read } = streamsOf(world)
  const matching = history.filter(
    (event) =>
      filters.some((filter) => passes(event, filter)) &&
      (userId === undefined || !read.has(`${userId}/${event.id}`)),
  )
  return { data: matching.slice(offset, offset + limit), paging: {} }
}

function passes(event: StudioEvent, filter: Filter): boolean {
  const allows = (allowed: string[] | undefined, value: unknown) =>
    allowed === undefined || allowed.includes(String(value))
  return (
    allows(filter.event, event.event) &&
    allows(filter.game_id, event.game_id) &&
    (filter.user_id === undefined || filter.user_id === event.user_id) &&
    allows(filter.additional_fields?.channel_id, event.payload['channel_id'])
  )
}
