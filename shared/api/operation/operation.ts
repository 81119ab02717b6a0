/**
 * Every call to a backend service is defined with `operation`. Most take one line:
 *
 *   export const fetchPlatform = operation('GET profiling/namespaces/{namespace}/platforms/{platformId}', PlatformCodec)
 *
 *   const result = await fetchPlatform({ apiParam, namespace, platformId })
 *
 * **Where.** One folder per service: `records.ts` holds its codecs, `operations.ts` its operations. Import
 * either as a namespace, since services repeat each other's names. Give the codec `confidential(…)` when it
 * holds tokens, keys or signed addresses.
 *
 * **Path.** Each {name} is an argument that fills one segment. Put a common prefix into a constant:
 * `operation(`GET ${GAME}/versions`, …)`.
 *
 * **Reply.** The codec of the JSON body (`anything` if no caller needs it), `unread` to get the `Response` itself,
 * or `plainText`.
 *
 * **Query and body** are functions. Their first parameter holds the arguments that are neither `apiParam` nor in
 * the path, and its type becomes part of the operation's argument. Their second parameter holds the path's values:
 *
 *   { query: rest<Page>() }                                           every remaining argument, in its order
 *   { body: bodyParams<NewTrack> }                                    the argument `bodyParams` is the whole body
 *   { body: ({ projectId }: { projectId: string }) => ({ third_party_project_id: projectId }) }
 *   { body: (fields: NewTrack, { gameId }) => ({ ...fields, game_id: gameId }) }
 *
 * `rest` also sends arguments that the operation does not declare, and TypeScript accepts those in a spread. So pass on
 * only the declared ones.
 *
 * A body of `URLSearchParams` is sent as a form. If an operation has a query and a body, each argument may be used
 * by only one of them.
 *
 * **Options** for services that expect something unusual:
 *
 *   nullsInQuery: 'dropped'       leaves out null fields, which are otherwise sent as "null"
 *   emptyQuery: 'none'            no bare "?" when the query is empty
 *   headers: 'token only'         sends "Authorization" without "Content-Type"
 *   moreHeaders                   override the usual headers: a record, or a function of the request
 *   signal: 'none' | 'own'        can't be aborted, or is aborted by its own argument `signal`
 *   base: 'cdnBaseURL'            uses another base URL of `apiParam.urls`
 *
 * `publicOperation` sends no token and takes call parameters without a member.
 *
 * For anything else, such as a choice between two paths or a paging link for `fetchNextPage`, write an ordinary
 * function that calls operations. Wrap it in `describedBy`, so that the tests below still cover it.
 *
 * Operations never retry, cache or log: for that, call them through `APIParamCall`.
 *
 * **Test.** `checkOperations` of `test/operation-cases.ts` takes one entry for each operation of a service. The
 * compiler reports missing ones.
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

/** An operation carries its description, so that tests can check all operations of a service. */
export interface Operation<Argument, T> {
  (argument: Argument): Promise<Fetched<T>>
  readonly description: Description
}

type Route = `${Method} ${string}`

/** Defines a call that sends the member's token. */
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

/** Defines a call that works without signing in. It never sends a token. */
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

/** Uses all remaining arguments as they are. */
export const rest =
  <Fields>() =>
  (fields: Fields): Fields =>
    fields

export const bodyParams = <Fields>({ bodyParams }: { bodyParams: Fields }): Fields => bodyParams

/** Missing fields get the service's defaults. */
export interface ListRange {
  offset?: number
  limit?: number
}

/** Gives a hand-written function the description of the operation that it calls. */
export const describedBy = <Argument, T>(
  { description }: Pick<Operation<never, unknown>, 'description'>,
  run: (argument: Argument) => Promise<Fetched<T>>,
): Operation<Argument, T> => Object.assign(run, { description })
