/** Defines services: their routes, who may call them, and what their handlers receive. */
import type { IncomingHttpHeaders, IncomingMessage } from 'node:http'

import { BUILD_NOT_FOUND } from '../../shared/api/builds/records.ts'
import { decode, describeMismatchPaths } from '../../shared/core/codec.ts'
import type { Codec } from '../../shared/core/codec.ts'
import { isLeft } from '../../shared/core/result.ts'
import type { Role } from '../world/roles.ts'
import type { Member } from '../world/rows.ts'
import type { World } from '../world/world.ts'
import type { Backend } from './backend.ts'

/** The names in braces of a route such as 'GET /games/{gameId}/files/{...path}'. */
type PathNames<Route extends string> = Route extends `${string}{${infer Name}}${infer Rest}`
  ? (Name extends `...${infer Tail}` ? Tail : Name) | PathNames<Rest>
  : never

export interface OpenCall<Name extends string = string> {
  studio: Backend
  world: World
  method: string
  /** The path as it was sent, without the query. */
  url: string
  path: Record<Name, string>
  query: Record<string, string | undefined>
  headers: IncomingHttpHeaders
  /** The parsed JSON or form. Undefined if there is none. */
  body: unknown
  /** For `streaming` routes, which read the body themselves. */
  request: IncomingMessage
  /** The caller, if the request has a valid token. */
  member?: Member | undefined
}

export interface Call<Name extends string = string> extends OpenCall<Name> {
  member: Member
}

export interface Route<Name extends string = string> {
  /** "open" needs no token, "member" a valid one. A list needs one of these roles in the namespace of the path. */
  access: 'open' | 'member' | readonly Role[]
  isStreaming?: boolean
  run(call: Call<Name>): unknown
}

type Handler<Name extends string> = (call: Call<Name>) => unknown

export interface StudioService {
  name: string
  routes: Record<string, Route>
}

/**
 * Defines a service. The return value of a handler is sent as JSON; undefined is sent as a 204. For errors and other
 * replies, use `refuse` and `reply`.
 */
export function defineService<const Paths extends string>(
  name: string,
  routes: { [Path in Paths]: Handler<PathNames<Path>> | Route<PathNames<Path>> },
): StudioService {
  const entries = Object.entries(routes) as [string, Handler<string> | Route][]
  return {
    name,
    routes: Object.fromEntries(
      entries.map(([path, route]) => [
        path,
        typeof route === 'function' ? { access: 'member', run: route } : route,
      ]),
    ),
  }
}

/** A route that needs no session. */
export const openly = <Name extends string>(run: (call: OpenCall<Name>) => unknown): Route<Name> => ({
  access: 'open',
  run,
})

/** A route only for members who have one of these roles in the namespace of the path. */
export const onlyFor = <Name extends string>(
  roles: readonly Role[],
  run: (call: Call<Name>) => unknown,
): Route<Name> => ({ access: roles, run })

export class Refusal extends Error {
  readonly status: number
  readonly body: unknown

  constructor(status: number, message: string, body: unknown) {
    super(message)
    this.status = status
    this.body = body
  }
}

export const errorCodes = {
  internal: 20000,
  unauthorized: 20001,
  validation: 20002,
  userNotFound: 20008,
  forbidden: 20013,
  addressTaken: 10133,
  wrongCode: 10138,
  /** The password was found in a data leak. */
  stolenPassword: 10583,
  buildNotFound: BUILD_NOT_FOUND,
  headOfTrack: 1000105416,
  alreadySubscribed: 1190401402,
  // The hub has no text of its own for these two, so it shows the backend's message.
  notFound: 20029,
  conflict: 20030,
}

/** Ends the call with an error in the backend's format. */
export function refuse(status: number, errorCode: number, errorMessage: string): never {
  throw new Refusal(status, errorMessage, { errorCode, errorMessage })
}

/** Returns the row, or ends the call with a 404 that names what is missing. */
export function existing<T>(row: T | undefined, what: string, errorCode = errorCodes.notFound): T {
  return row ?? refuse(404, errorCode, `${what} not found`)
}

/** Returns the body if it matches the codec. Otherwise ends the call with a 400 that names the wrong fields. */
export function bodyOf<T>(call: { body: unknown }, codec: Codec<T>): T {
  const body = decode(codec, call.body)
  if (isLeft(body)) return refuse(400, errorCodes.validation, describeMismatchPaths(body.left))
  return body.right
}

/** Returns one page of the rows, for the `limit` and `offset` of the query, with links to the other pages. */
export function cutPage<T>(call: OpenCall, rows: readonly T[], defaultLimit = 20) {
  const limit = Math.max(1, Number(call.query['limit']) || defaultLimit)
  const offset = Math.max(0, Number(call.query['offset']) || 0)
  const lastOffset = Math.max(0, Math.ceil(rows.length / limit) - 1) * limit
  const link = (at: number) => {
    const query = new URLSearchParams(call.query as Record<string, string>)
    query.set('limit', String(limit))
    query.set('offset', String(at))
    return `${call.url}?${query.toString()}`
  }
  return {
    data: rows.slice(offset, offset + limit),
    paging: {
      first: rows.length > 0 ? link(0) : '',
      last: rows.length > 0 ? link(lastOffset) : '',
      next: offset + limit < rows.length ? link(offset + limit) : '',
      previous: offset > 0 ? link(Math.max(0, offset - limit)) : '',
    },
    total_data: rows.length,
  }
}
