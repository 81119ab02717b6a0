/** Checks a whole backend service at once: one row for each operation tells what must arrive and come back. */
import { afterAll, beforeAll, describe, expect, test } from 'vitest'

import type { Operation } from '../shared/api/operation/operation.ts'
import type { WithoutAPIParam } from '../shared/request/api-param-call.ts'
import type { APIParam } from '../shared/request/api-param.ts'
import { startLoopbackServer } from './loopback-server.ts'
import type { Answer, LoopbackServer } from './loopback-server.ts'

export interface OperationCase<Argument, T> {
  with: WithoutAPIParam<Argument>
  /** Method, path and query as the server sees them. The content-delivery base has the path "/cdn". */
  asks: string
  /** What arrives: JSON is read, a form is its text. No body when absent. */
  body?: unknown
  /** The usual headers are those of a member's JSON request. */
  headers?: 'token only' | 'JSON' | 'form' | 'none'
  moreHeaders?: Record<string, string>
  /** The reply, which must come back unchanged. Operations whose reply nobody reads need none. */
  reply?: T
  /** For requests that go on when their caller is gone. */
  ignoresCallerSignal?: true
}

type AnyOperation = Operation<never, unknown>

type CasesOf<Service> = {
  [
    Name in keyof Service as Service[Name] extends AnyOperation ? Name : never
  ]: Service[Name] extends Operation<infer Argument, infer T> ? OperationCase<Argument, T> : never
}

const HEADERS = {
  usual: { authorization: 'Bearer secret-token', 'content-type': 'application/json' },
  'token only': { authorization: 'Bearer secret-token' },
  JSON: { 'content-type': 'application/json' },
  form: { authorization: 'Bearer secret-token', 'content-type': 'application/x-www-form-urlencoded' },
  none: {},
}

const readBody = (body: string): unknown => {
  if (body === '') return undefined
  try {
    return JSON.parse(body)
  } catch {
    return body
  }
}

/** `checkOperations('build-info', operations, { fetchDiff: { with: {…}, asks: 'GET /…', reply: {…} } })` */
export function checkOperations<Service extends object>(
  serviceName: string,
  service: Service,
  cases: CasesOf<Service>,
): void {
  describe(serviceName, () => {
    let server: LoopbackServer
    let answer: Answer

    beforeAll(async () => {
      server = await startLoopbackServer(() => answer)
    })
    afterAll(() => server.close())

    const makeParam = (abortControllerSignal?: AbortSignal): APIParam => ({
      accessToken: 'secret-token',
      abortControllerSignal,
      urls: {
        baseUrl: server.url,
        cdnBaseURL: `${server.url}/cdn`,
        desktopReleaseURL: `${server.url}/desktop`,
        sdkReleaseURL: `${server.url}/sdk`,
        desktopRedirectURL: 'kelvo-hub://',
      },
    })

    const rows = Object.entries(cases) as [string, OperationCase<{ apiParam: APIParam }, unknown>][]
    test.each(rows)('%s', async (name, row) => {
      const operation = service[name as keyof Service] as Operation<object, unknown>
      answer = row.reply === undefined ? { status: 204 } : { body: row.reply }
      server.requests.length = 0

      const result = await operation({ ...row.with, apiParam: makeParam() })
      const [request] = server.requests
      expect(`${request?.method} ${request?.path}`).toBe(row.asks)
      expect(readBody(request!.body)).toEqual(row.body)
      const { authorization, 'content-type': contentType } = request!.headers
      const sent = {
        ...(authorization && { authorization }),
        ...(contentType && { 'content-type': contentType }),
      }
      expect(sent).toEqual(HEADERS[row.headers ?? 'usual'])
      expect(request!.headers).toMatchObject(row.moreHeaders ?? {})
      expect(result._tag).toBe('Right')
      if (row.reply !== undefined) expect(result).toEqual({ _tag: 'Right', right: row.reply })

      const aborted = await operation({ ...row.with, apiParam: makeParam(AbortSignal.abort()) })
      expect(aborted._tag).toBe(row.ignoresCallerSignal ? 'Right' : 'Left')
    })
  })
}
