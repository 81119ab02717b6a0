/**
 * Checks a whole backend service at once: every operation is sent to a sample studio, one row for each. The
 * studio tells what arrived, and its own answer must pass the operation's codec, so that both watch each other.
 *
 *   checkOperations('tracks', operations, ({ world }) => {
 *     const comet = world.game('Comet')
 *     const track = comet.channel('Nightly').track('Desktop', comet.build())
 *     const of = { namespace: world.namespace, gameId: comet.id, trackId: track.id }
 *     return {
 *       fetchTrackById: { with: of, asks: `GET …/tracks/${track.id}`, reply: { name: 'Desktop' } },
 *       updateTrack: {
 *         with: { ...of, bodyParams: { name: 'PC' } },
 *         asks: `PUT …/tracks/${track.id}`,
 *         body: { name: 'PC' },
 *         after: () => expect(track.row.name).toBe('PC'),
 *       },
 *     }
 *   })
 *
 * Each row gets a new studio, filled by this function and called as its first member, an admin. An operation
 * with several paths or bodies takes a list of rows. The types see to it that no operation is missing, and that
 * a reply which is decoded is also looked at: `reply` tells some of its fields. Where the studio has no answer to
 * give (another host, an outside service), `scripted` is the whole reply instead, and must come back unchanged.
 * `mayLack` and `mayBeNull` name what the real backend does not always send, though the studio does.
 * A service whose rows need nothing of the world takes them without the function around.
 */
import { describe, expect, test } from 'vitest'

import type { Operation } from '../shared/api/operation/operation.ts'
import { decode } from '../shared/core/codec.ts'
import type { Codec } from '../shared/core/codec.ts'
import { isLeft } from '../shared/core/result.ts'
import type { WithoutAPIParam } from '../shared/request/api-param-call.ts'
import type { APIParam } from '../shared/request/api-param.ts'
import { startStudio } from '../studio/studio.ts'
import type { LoggedRequest, Studio } from '../studio/studio.ts'

/** Some fields of a record; lists are told with all their elements. */
type Some<T> = T extends readonly (infer Item)[]
  ? readonly Some<Item>[]
  : T extends object
    ? { [K in keyof T]?: Some<T[K]> | undefined }
    : T

interface Asked<Argument> {
  with: WithoutAPIParam<Argument>
  /** Method, path and query as they were written, a bare "?" included. The content-delivery base is "/cdn". */
  asks: string
  /** JSON and forms as records, anything else as text. No body when absent. */
  body?: unknown
  /** The usual headers are those of a member's JSON request. */
  headers?: 'token only' | 'JSON' | 'form' | 'none'
  moreHeaders?: Record<string, string>
  /** For requests that go on when their caller is gone. */
  ignoresCallerSignal?: true
  /** Fields that the real backend leaves out of such a reply at times, wherever in it they stand. */
  mayLack?: string[]
  /** The same for fields that it sends as null. */
  mayBeNull?: string[]
  /** Looks at what the call changed. */
  after?: () => unknown
}

/** Nobody decodes the reply of an operation that answers with anything, or with the response itself. */
type Answered<T> = unknown extends T
  ? { reply?: unknown; scripted?: unknown }
  : T extends Response
    ? { reply?: { status: number }; scripted?: unknown }
    : { reply: Some<T> } | { scripted: T }

export type OperationCase<Argument, T> = Asked<Argument> & Answered<T>

type AnyOperation = Operation<never, unknown>
type AnyCase = Asked<{ apiParam: APIParam }> & { reply?: unknown; scripted?: unknown }

type CasesOf<Service> = {
  [
    Name in keyof Service as Service[Name] extends AnyOperation ? Name : never
  ]: Service[Name] extends Operation<infer Argument, infer T>
    ? OperationCase<Argument, T> | OperationCase<Argument, T>[]
    : never
}

const headersOf = (token: string) => ({
  usual: { authorization: `Bearer ${token}`, 'content-type': 'application/json' },
  'token only': { authorization: `Bearer ${token}` },
  JSON: { 'content-type': 'application/json' },
  form: { authorization: `Bearer ${token}`, 'content-type': 'application/x-www-form-urlencoded' },
  none: {},
})

export function checkOperations<Service extends object>(
  serviceName: string,
  service: Service,
  cases: NoInfer<CasesOf<Service> | ((studio: Studio) => CasesOf<Service>)>,
): void {
  const operations = Object.entries(service).filter(([, value]) => 'description' in (value as object))

  const rowsOf = (studio: Studio, name: string): AnyCase[] => {
    const filled = typeof cases === 'function' ? cases(studio) : cases
    return [(filled as Record<string, AnyCase | AnyCase[]>)[name]!].flat()
  }

  describe(serviceName, () => {
    test.each(operations as [string, Operation<object, unknown>][])('%s', async (name, operation) => {
      for (let at = 0, count = 1; at < count; at++) {
        const studio = await startStudio()
        try {
          studio.world.member('Ada Brandt', 'admin')
          const rows = rowsOf(studio, name)
          count = rows.length
          await checkRow(studio, operation, rows[at]!)
        } finally {
          await studio.stop()
        }
      }
    })
  })
}

async function checkRow(studio: Studio, operation: Operation<object, unknown>, row: AnyCase): Promise<void> {
  const { signal } = new AbortController()
  let address = ''
  let isAbortable = false
  const apiParam: APIParam = {
    ...studio.apiParam(),
    abortControllerSignal: signal,
    fetch: (url, options) => {
      address ||= (url as string).replace(studio.baseUrl, '')
      isAbortable = options?.signal === signal
      return fetch(url, options)
    },
  }
  const isScripted = 'scripted' in row
  if (isScripted) studio.faults.next('*', { status: 200, body: JSON.stringify(row.scripted) })
  const result = await operation({ ...row.with, apiParam })

  // The studio's own words say what is wrong, such as a route that it lacks.
  if (isLeft(result)) throw new Error(`${row.asks} failed: ${JSON.stringify(result.left.load.data)}`)
  const { method, body, headers } = studio.requests[0]!
  expect(`${method} ${address}`).toBe(row.asks)
  expect(body).toEqual(row.body)
  expect(usualHeaders(headers)).toEqual(headersOf(apiParam.accessToken)[row.headers ?? 'usual'])
  expect(headers).toMatchObject(row.moreHeaders ?? {})
  expect(isAbortable).toBe(!row.ignoresCallerSignal)

  if (isScripted) expect(result).toEqual({ _tag: 'Right', right: row.scripted })
  if (row.reply !== undefined) expect(result).toMatchObject({ right: row.reply })
  const { mayLack, mayBeNull } = row
  if (mayLack || mayBeNull) {
    const sparse = JSON.stringify(result.right, (name, value: unknown) =>
      mayLack?.includes(name) ? undefined : mayBeNull?.includes(name) ? null : value,
    )
    const codec = operation.description.reply as Codec<unknown>
    expect(decode(codec, JSON.parse(sparse))).toMatchObject({ _tag: 'Right' })
  }
  row.after?.()
}

const usualHeaders = ({ authorization, 'content-type': type }: LoggedRequest['headers']) => ({
  ...(authorization && { authorization }),
  ...(type && { 'content-type': type }),
})
