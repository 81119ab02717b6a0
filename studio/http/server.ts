/** Handles a request in this order: log, faults, route, token, permissions, reply. */
import type { IncomingMessage, ServerResponse } from 'node:http'
import { buffer } from 'node:stream/consumers'

import { sleep } from '../../shared/core/clock.ts'
import { roleIds } from '../world/roles.ts'
import type { Member } from '../world/rows.ts'
import { memberOfToken } from '../world/sessions.ts'
import { rolesIn } from '../world/world.ts'
import type { Backend } from './backend.ts'
import type { Fault } from './faults.ts'
import { intoReply, jsonReply, reply, send } from './reply.ts'
import type { HttpReply } from './reply.ts'
import { errorCodes, Refusal, refuse } from './service.ts'
import type { Call, Route } from './service.ts'
import type { RouteMatch } from './router.ts'

export interface LoggedRequest {
  method: string
  path: string
  query: Record<string, string | undefined>
  headers: IncomingMessage['headers']
  body: unknown
  /** Set when the reply is sent. 0 if the connection broke before that. */
  status?: number
}

interface Parts {
  studio: Backend
  find(method: string, path: string): RouteMatch | null
  takeFault(method: string, path: string): Fault
  log(request: LoggedRequest): void
}

export function makeRequestListener({ studio, find, takeFault, log }: Parts) {
  const answer = async (request: IncomingMessage, response: ServerResponse) => {
    // A CORS preflight. The hub's desktop shell adds the headers that the page needs.
    if (request.method === 'OPTIONS') return void response.writeHead(204).end()
    const method = request.method ?? 'GET'
    const { pathname, searchParams } = new URL(request.url ?? '/', studio.baseUrl)
    const entry: LoggedRequest = {
      method,
      path: pathname,
      query: Object.fromEntries(searchParams),
      headers: request.headers,
      body: undefined,
    }
    log(entry)
    response.once('close', () => (entry.status ??= 0))
    const fault = takeFault(method, pathname)
    if (fault.delayMs !== undefined) await sleep(fault.delayMs, studio.world.clock)
    await fault.until
    if (fault.drop) return void response.destroy()
    const result = await resultOf(request, entry, fault)
    entry.status = result.status
    const headers = {
      date: new Date(studio.world.clock.now()).toUTCString(),
      'x-tx-traceid': studio.world.newId('trace').replaceAll('-', ''),
      ...result.headers,
    }
    await send(
      response,
      { ...result, headers },
      {
        isHead: method === 'HEAD',
        fault,
        clock: studio.world.clock,
      },
    )
  }

  const resultOf = async (
    request: IncomingMessage,
    entry: LoggedRequest,
    fault: Fault,
  ): Promise<HttpReply> => {
    try {
      const found = find(entry.method === 'HEAD' ? 'GET' : entry.method, entry.path)
      if (!found?.route.isStreaming) entry.body = await readBody(request)
      if (fault.status !== undefined) return faultReply(fault, fault.status)
      if (!found) return refuse(404, errorCodes.notFound, `There is no ${entry.method} ${entry.path}`)
      const { route, path } = found
      const member = memberOf(request)
      checkRights(route, member, path['namespace'])
      const call = { ...entry, url: entry.path, path, studio, world: studio.world, request, member }
      return intoReply(await route.run(call as Call))
    } catch (thrown) {
      if (thrown instanceof Refusal) return jsonReply(thrown.body, thrown.status)
      if (thrown instanceof URIError) return reply(400)
      // The client has disconnected before the end of its request.
      if (request.errored) throw thrown
      console.error(`${entry.method} ${entry.path}`, thrown)
      const errorMessage = 'unable to process the request: internal server error'
      return jsonReply({ errorCode: errorCodes.internal, errorMessage }, 500)
    }
  }

  const memberOf = ({ headers }: IncomingMessage): Member | undefined =>
    headers.authorization?.startsWith('Bearer ')
      ? memberOfToken(studio.world, headers.authorization.slice('Bearer '.length))
      : undefined

  const checkRights = ({ access }: Route, member: Member | undefined, namespace: string | undefined) => {
    if (access === 'open') return
    if (!member) return refuse(401, errorCodes.unauthorized, 'unauthorized access')
    const held = rolesIn(studio.world, member, namespace ?? member.namespace)
    const isAllowed =
      access === 'member' ? held.length > 0 : access.some((role) => held.includes(roleIds[role]))
    if (!isAllowed) refuse(403, errorCodes.forbidden, 'insufficient permissions')
  }

  return (request: IncomingMessage, response: ServerResponse): void => {
    answer(request, response).catch(() => response.destroy())
  }
}

function faultReply({ body, headers }: Fault, status: number): HttpReply {
  if (typeof body === 'string') return reply(status, body, headers)
  const standard = { errorCode: errorCodes.internal, errorMessage: 'the studio was told to fail' }
  const made = jsonReply(body ?? standard, status)
  return { ...made, headers: { ...made.headers, ...headers } }
}

/** Parses JSON and forms, and returns everything else as text. */
async function readBody(request: IncomingMessage): Promise<unknown> {
  const text = (await buffer(request)).toString()
  if (text === '') return undefined
  const type = request.headers['content-type'] ?? ''
  if (type.includes('x-www-form-urlencoded')) return Object.fromEntries(new URLSearchParams(text))
  if (!type.includes('json')) return text
  try {
    return JSON.parse(text) as unknown
  } catch {
    return refuse(400, errorCodes.validation, 'the body is not JSON')
  }
}
