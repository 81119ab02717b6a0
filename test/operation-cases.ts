/**
 * Tests all operations of a backend service against the sample studio. Each row checks the request that the studio has
 * received. The studio's reply must match the operation's codec, so the operation and the studio test each other.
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
 * Each row gets a new studio, which this function fills. The caller is its first member, an admin. An operation with
 * several paths or bodies takes a list of rows. The types make sure that no operation is missing, and that each
 * decoded reply is checked: `reply` contains some of its fields. If the sample studio cannot reply (another host, an
 * outside service), `scripted` is the complete reply, and must be returned unchanged. `mayLack` and `mayBeNull` list
 * fields that the real backend sometimes leaves out or sends as null. If the rows do not need the studio's data, pass
 * them without the function.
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

/** Some fields of a record. A list must be complete. */
type Some<T> = T extends readonly (infer Item)[]
  ? readonly Some<Item>[]
  : T extends object
    ? { [K in keyof T]?: Some<T[K]> | undefined }
    : T

interface Asked<Argument> {
  with: WithoutAPIParam<Argument>
  /**
   * The method, the path and the query exactly as sent, even if the query is only a "?". "/cdn" stands for the
   * content-delivery base URL.
   */
  asks: string
  /** Parsed if it is JSON or a form, otherwise a string. Undefined if the request has no body. */
  body?: unknown
  /** By default, the headers of a JSON request with a member's token. */
  headers?: 'token only' | 'JSON' | 'form' | 'none'
  moreHeaders?: Record<string, string>
  /** For requests that continue when the caller's signal is aborted. */
  ignoresCallerSignal?: true
  /** Fields, at any depth, that the real backend sometimes leaves out of the reply. */
  mayLack?: string[]
  /** Fields that the real backend sometimes sends as null. */
  mayBeNull?: string[]
  /** Checks what the call has changed. */
  after?: () => unknown
}

/** For operations whose reply is not decoded, `reply` is optional. */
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

  // Includes the studio's error message, which says for example that a route is missing.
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
