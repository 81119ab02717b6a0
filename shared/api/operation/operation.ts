/**
 * Every call to a backend service is described here and made by `operation`. One line is the usual case:
 *
 *   export const fetchPlatform = operation('GET profiling/namespaces/{namespace}/platforms/{platformId}', PlatformCodec)
 *
 *   const result = await fetchPlatform({ apiParam, namespace, platformId })
 *
 * **Where.** One folder per service: `records.ts` holds its codecs, `operations.ts` its operations. Import
 * either as a namespace, since services repeat each other's names. Give the codec `confidential(…)` when it
 * holds tokens, keys or signed addresses.
 *
 * **Path.** Each {name} is an argument that fills one segment. Repeated beginnings go into a constant:
 * `operation(`GET ${GAME}/versions`, …)`.
 *
 * **Reply.** The codec of the JSON reply (`anything` when nobody reads it), `unread` for the accepted reply
 * itself, or `plainText`.
 *
 * **Query and body** are functions of the arguments that are neither `apiParam` nor in the path. Their
 * parameter's type becomes part of the operation's argument; the path's values come second:
 *
 *   { query: rest<Page>() }                                           every remaining argument, in its order
 *   { body: bodyParams<NewTrack> }                                    the argument `bodyParams` is the whole body
 *   { body: ({ projectId }: { projectId: string }) => ({ third_party_project_id: projectId }) }
 *   { body: (fields: NewTrack, { gameId }) => ({ ...fields, game_id: gameId }) }
 *
 * A body of `URLSearchParams` goes out as a form. Operations that have both take two disjoint sets of fields.
 *
 * **Variants**, for where a service asks for less or more than usual:
 *
 *   nullsInQuery: 'dropped'       null fields are left out; without it they are written as "null"
 *   emptyQuery: 'none'            no bare "?" when the query is empty
 *   headers: 'token only'         "Authorization" without "Content-Type"
 *   moreHeaders                   set over the usual ones: a record, or a function of the request
 *   signal: 'none' | 'own'        runs to its end even when the caller is gone; or takes its own `signal`
 *   base: 'cdnBaseURL'            another address of `urls` than the backend's
 *
 * `publicOperation` sends no token and takes call parameters without a member.
 *
 * What no description can say (a choice between two paths, a link of `fetchNextPage`) is an ordinary function
 * over operations, wrapped in `describedBy` so that it stays in the service's table.
 *
 * Operations never retry, cache or log: callers go through `APIParamCall`.
 *
 * **Test.** `checkOperations` of `test/operation-cases.ts` takes one row for each operation of a service, and
 * the types see to it that none is missing.
 */
import type { Codec } from '../../core/codec.ts'
import type { APIParam, APIParamUnauthorized } from '../../request/api-param.ts'
import type { Fetched } from '../../request/guards.ts'
import type {
  Description,
  Method,
  PathValue,
  plainText,
  ReplyForm,
  Rule,
  unread,
  Variants,
} from './description.ts'
import { runDescription } from './run-description.ts'
import type { AnyArgument } from './run-description.ts'

export { plainText, unread } from './description.ts'
export type { Description } from './description.ts'

type Flat<T> = { [K in keyof T]: T[K] }

type PathNames<Route extends string> = Route extends `${string}{${infer Name}}${infer Rest}`
  ? Name | PathNames<Rest>
  : never
type PathValues<Route extends string> = { [Name in PathNames<Route>]: PathValue }

type ReplyOf<Reply extends ReplyForm> = Reply extends typeof unread
  ? Response
  : Reply extends typeof plainText
    ? string
    : Reply extends Codec<infer T>
      ? T
      : never

type Signal = Description['signal']
type OwnSignal<S extends Signal> = S extends 'own' ? { signal?: AbortSignal | undefined } : unknown

interface Options<Route extends string, Query, Body, S extends Signal> extends Variants {
  query?: Rule<Query, PathValues<Route>, object>
  body?: Rule<Body, PathValues<Route>, unknown>
  signal?: S
}

/** An operation keeps its description, so that a whole service can be listed and checked. */
export interface Operation<Argument, T> {
  (argument: Argument): Promise<Fetched<T>>
  readonly description: Description
}

type Route = `${Method} ${string}`

/** Sent as the signed-in member. */
export function operation<
  R extends Route,
  Reply extends ReplyForm,
  Query = unknown,
  Body = unknown,
  S extends Signal = 'caller',
>(
  route: R,
  reply: Reply,
  options: Options<R, Query, Body, S> & { headers?: 'token only' } = {},
): Operation<Flat<{ apiParam: APIParam } & PathValues<R> & Query & Body & OwnSignal<S>>, ReplyOf<Reply>> {
  return make(route, reply, { headers: 'token and JSON', ...options })
}

/** For what the backend serves without a session. */
export function publicOperation<
  R extends Route,
  Reply extends ReplyForm,
  Query = unknown,
  Body = unknown,
  S extends Signal = 'caller',
>(
  route: R,
  reply: Reply,
  options: Options<R, Query, Body, S> & { headers?: 'none' } = {},
): Operation<
  Flat<{ apiParam: APIParamUnauthorized } & PathValues<R> & Query & Body & OwnSignal<S>>,
  ReplyOf<Reply>
> {
  return make(route, reply, { headers: 'JSON', ...options })
}

function make<Argument, T>(
  route: Route,
  reply: ReplyForm,
  options: Omit<Description, 'method' | 'path' | 'reply' | 'signal'> & { signal?: Signal },
): Operation<Argument, T> {
  const [method, path] = route.split(' ', 2) as [Method, string]
  const description: Description = { signal: 'caller', ...options, method, path, reply }
  return describedBy(
    { description },
    (argument: Argument) => runDescription(description, argument as AnyArgument) as Promise<Fetched<T>>,
  )
}

/** Every argument that is left, as it was given. */
export const rest =
  <Fields>() =>
  (fields: Fields): Fields =>
    fields

export const bodyParams = <Fields>({ bodyParams }: { bodyParams: Fields }): Fields => bodyParams

/** Which part of a list is asked for. Services choose what is left out. */
export interface ListRange {
  offset?: number
  limit?: number
}

/** Lets a function written by hand stand for the operation that it sends. */
export const describedBy = <Argument, T>(
  { description }: Pick<Operation<never, unknown>, 'description'>,
  run: (argument: Argument) => Promise<Fetched<T>>,
): Operation<Argument, T> => Object.assign(run, { description })
