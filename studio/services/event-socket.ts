/** The event service. Each page has one socket, over which it subscribes to events and reads earlier ones. */
import type { IncomingMessage, Server } from 'node:http'
import type { Duplex } from 'node:stream'

import { WebSocketServer } from 'ws'
import type { WebSocket } from 'ws'

import {
  anyRecord,
  decodeJson,
  list,
  literal,
  number,
  optional,
  record,
  text,
} from '../../shared/core/codec.ts'
import type { TypeOf } from '../../shared/core/codec.ts'
import type { Backend } from '../http/backend.ts'
import { markRead, streamsOf } from '../world/events.ts'
import type { StudioEvent } from '../world/events.ts'
import type { Member } from '../world/rows.ts'
import { memberOfToken } from '../world/sessions.ts'
import { rolesIn } from '../world/world.ts'
import type { World } from '../world/world.ts'

/**
 * Accepts WebSocket connections on an HTTP server and serves the events of one namespace over each
 * of them. A connection is first checked for its path, origin, token and roles; after that, a
 * session holds the filters to which the page has subscribed. Live events are pushed when a filter
 * lets them through, and requests from the page get a response with the same id. Reading the
 * history uses the same filter test, so live and earlier events are selected alike.
 */
const FilterCodec = record({
  id: optional(text),
  event: optional(list(text)),
  game_id: optional(list(text)),
  user_id: optional(text),
  additional_fields: optional(record({ channel_id: optional(list(text)) })),
})
type Filter = TypeOf<typeof FilterCodec>

const RequestCodec = record({ type: literal('request'), func: text, id: text, payload: anyRecord })
const HistoryCodec = record({
  limit: number,
  offset: number,
  filters: list(FilterCodec),
  user_id: optional(text),
})
const ReadCodec = record({ event_id: text, read_at: text, user_id: text })

/** Returns a function that closes all sockets. */
export function openEventSocket(server: Server, studio: Backend): () => void {
  // With noServer, the library does not listen for upgrades itself. This leaves room to refuse a
  // caller before the handshake.
  const sockets = new WebSocketServer({ noServer: true })
  server.on('upgrade', (request: IncomingMessage, connection: Duplex, head: Buffer) => {
    const namespace = namespaceOf(request)
    const refusal = refusalOf(studio, request, namespace)
    // An upgrade event comes with a raw connection and no response object, so the status line and
    // headers are written by hand. The empty line at the end completes the HTTP answer.
    if (refusal) return void connection.end(`HTTP/1.1 ${refusal}\r\nconnection: close\r\n\r\n`)
    // The namespace is defined here, because refusalOf answers 404 when it is not.
    sockets.handleUpgrade(request, connection, head, (socket) => serve(studio.world, namespace!, socket))
  })
  return () => {
    // Drops the connection at once, without waiting for the other side to finish a closing
    // handshake.
    for (const socket of sockets.clients) socket.terminate()
  }
}

/**
 * The request's url holds just the path and query, which URL cannot parse without a base. The host
 * in the base is a filler that nothing here reads.
 */
const addressOf = ({ url = '' }: IncomingMessage) => new URL(url, 'ws://studio')

function namespaceOf(request: IncomingMessage): string | undefined {
  // The pattern covers the whole path and takes exactly one segment as the name. For example,
  // /event/namespaces/my%20studio/ws gives "my studio".
  const name = /^\/event\/namespaces\/([^/]+)\/ws$/.exec(addressOf(request).pathname)?.[1]
  return name === undefined ? undefined : decodeURIComponent(name)
}

/**
 * Returns an HTTP error for callers who may not connect. Browsers send the page's origin, and only the backend's own
 * origin is allowed.
 */
function refusalOf(
  { baseUrl, world }: Backend,
  request: IncomingMessage,
  namespace: string | undefined,
): string | null {
  // Clients other than browsers may send no origin, so a missing one is let through to the token
  // check.
  const { origin } = request.headers
  if (namespace === undefined) return '404 Not Found'
  if (origin !== undefined && origin !== baseUrl) return '403 Forbidden'
  // The token comes in the query, since a page cannot set headers on a browser WebSocket.
  const member: Member | undefined = memberOfToken(world, addressOf(request).searchParams.get('auth') ?? '')
  if (!member) return '401 Unauthorized'
  // A known member still needs at least one role in this namespace.
  return rolesIn(world, member, namespace).length > 0 ? null : '403 Forbidden'
}

function serve(world: World, namespace: string, socket: WebSocket): void {
  const session: Session = { world, namespace, subscriptions: new Map() }
  const send = (message: object) => socket.send(JSON.stringify(message))
  // Subscribing returns the function that ends the subscription. It runs when the socket closes;
  // without that, the stream would keep calling a listener for a page that has gone.
  const stop = streamsOf(world).live.subscribe('event', ({ event, ...told }) => {
    if (told.namespace !== namespace) return
    // An event that passes several filters is still sent once. A page without subscriptions gets
    // no events.
    if ([...session.subscriptions.values()].some((filter) => passes(event, filter))) send(event)
  })
  socket.on('close', stop)
  // Node throws an error event that has no listener, which could end the process. Terminating also
  // leads to the close event, and so to stop.
  socket.on('error', () => socket.terminate())
  socket.on('message', (data) => {
    const sent = (data as Buffer).toString()
    const request = decodeJson(RequestCodec, sent)
    // Stays empty if the message cannot be decoded or if answer returns null. Both cases become
    // code 400 below.
    const payload = request && answer(session, request)
    send({
      type: 'response',
      // An invalid request also gets a reply with its id, if the id can be read.
      id: decodeJson(record({ id: text }), sent)?.id ?? '',
      code: payload ? 200 : 400,
      payload: payload ?? { errorMessage: 'invalid request' },
    })
  })
}

interface Session {
  world: World
  namespace: string
  /** By the subscription ids that the page has chosen. */
  subscriptions: Map<string, Filter>
}

/** Null if the request is invalid. */
function answer(session: Session, { func, payload }: TypeOf<typeof RequestCodec>): object | null {
  const { world, subscriptions } = session
  switch (func) {
    case 'subscribeEvent': {
      const codec = record({ filters: list(FilterCodec) })
      // The codec leaves the id optional because history filters share it, but a subscription
      // needs one as its key. A single filter without an id rejects the whole request before any
      // is stored.
      if (!codec.is(payload) || payload.filters.some(({ id }) => !id)) return null
      // An id that is already in use gets the new filter in place of the old one.
      for (const filter of payload.filters) subscriptions.set(filter.id!, filter)
      return {}
    }
    case 'unSubscribeEvent': {
      const codec = record({ ids: list(text) })
      if (!codec.is(payload)) return null
      // Ids without a subscription are passed over, so repeating the request does no harm.
      for (const id of payload.ids) subscriptions.delete(id)
      return {}
    }
    case 'listSubscribeEvent':
      return { data: [...subscriptions.values()] }
    case 'listHistoryEvent':
      return HistoryCodec.is(payload) ? historyOf(session, payload) : null
    case 'createEventUserStatus':
      if (!ReadCodec.is(payload)) return null
      markRead(world, payload.user_id, payload.event_id)
      return {}
    default:
      return null
  }
}

/** Returns earlier events. With a member's id, only those that this member has not read yet. */
function historyOf(
  { world, namespace }: Session,
  { limit, offset, filters, user_id: userId }: TypeOf<typeof HistoryCodec>,
) {
  // Read marks are looked up by member and event together, as in "userId/eventId", so one member's
  // reading does not hide an event from another.
  const { history, read } = streamsOf(world)
  const matching = history
    .filter((told) => told.namespace === namespace)
    .map(({ event }) => event)
    .filter(
      (event) =>
        filters.some((filter) => passes(event, filter)) &&
        (userId === undefined || !read.has(`${userId}/${event.id}`)),
    )
  // Paging comes after filtering, so offset counts matching events. Offset 40 with limit 20 gives
  // matches 40 to 59, and an offset past the end gives an empty list.
  return { data: matching.slice(offset, offset + limit), paging: {} }
}

/**
 * All conditions must hold. A field that the filter leaves out does not restrict, while an empty
 * list lets nothing through. The filter's id plays no part here.
 */
function passes(event: StudioEvent, filter: Filter): boolean {
  // Values are compared as text, so a number 7 in the payload matches "7" in the list.
  const allows = (allowed: string[] | undefined, value: unknown) =>
    allowed === undefined || allowed.includes(String(value))
  return (
    allows(filter.event, event.event) &&
    allows(filter.game_id, event.game_id) &&
    (filter.user_id === undefined || filter.user_id === event.user_id) &&
    allows(filter.additional_fields?.channel_id, event.payload['channel_id'])
  )
}
