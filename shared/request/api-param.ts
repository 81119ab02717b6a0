/**
 * The base URLs, the token and the abort signal of a backend call. Callers pass an `APIAsyncParam`. It is resolved
 * again for each attempt, so that a retry after a token refresh uses the new token.
 */
import { afterWaking, systemClock } from '../core/clock.ts'
import type { Clock } from '../core/clock.ts'
import type { APIParamURLs } from '../frame/app-vars.ts'
import type { Session } from '../session/session.ts'

export type Fetch = typeof globalThis.fetch

/** For calls that work without signing in. */
export interface APIParamUnauthorized {
  urls: APIParamURLs
  abortControllerSignal?: AbortSignal | undefined
  /** Defaults to the global `fetch`. */
  fetch?: Fetch | undefined
}

export interface APIParam extends APIParamUnauthorized {
  accessToken: string
}

export interface APIAsyncParam {
  getSessionFn: () => Promise<Session | null | undefined>
  getAbortControllerSignal: () => AbortSignal | undefined
  urls: APIParamURLs
  getForUnauthorized: () => APIParamUnauthorized
  fetch?: Fetch | undefined
}

/** Returns null if nobody is signed in. */
async function toAPIParam(param: APIAsyncParam): Promise<APIParam | null> {
  const accessToken = (await param.getSessionFn())?.access_token
  if (!accessToken) return null
  const { urls, fetch } = param
  return { urls, accessToken, abortControllerSignal: param.getAbortControllerSignal(), fetch }
}

const toAPIParamFromUnion = async (param: APIAsyncParam | APIParam): Promise<APIParam | null> =>
  'accessToken' in param ? param : toAPIParam(param)

const toAPIParamUnauthorized = async (param: APIAsyncParam): Promise<APIParam | APIParamUnauthorized> =>
  (await toAPIParam(param)) ?? { urls: param.urls, fetch: param.fetch }

const toSession = async (param: APIAsyncParam): Promise<Session | null> =>
  (await param.getSessionFn()) ?? null

interface KnownSession extends APIParamUnauthorized {
  session: Session | null | undefined
}

function provideBaseUrlAndSession({ session, ...param }: KnownSession): APIAsyncParam {
  return {
    urls: param.urls,
    fetch: param.fetch,
    getSessionFn: () => Promise.resolve(session),
    getAbortControllerSignal: () => param.abortControllerSignal,
    getForUnauthorized: () => param,
  }
}

const ANSWER_LIMIT_MS = 30_000

/**
 * For calls that other work waits for. Fails with a `TimeoutError` if the server doesn't respond in time. Once the
 * response has started, it may take as long as it needs.
 */
function withAnswerLimit(
  param: APIAsyncParam,
  { limitMs = ANSWER_LIMIT_MS, clock = systemClock }: { limitMs?: number; clock?: Clock } = {},
): APIAsyncParam {
  const send: Fetch = async (request, options) => {
    const limit = new AbortController()
    const silence = new DOMException('The server does not answer', 'TimeoutError')
    const stopTimer = afterWaking(clock, limitMs, () => limit.abort(silence))
    const signals = options?.signal ? [options.signal, limit.signal] : [limit.signal]
    try {
      return await (param.fetch ?? globalThis.fetch)(request, {
        ...options,
        signal: AbortSignal.any(signals),
      })
    } finally {
      stopTimer()
    }
  }
  return { ...param, fetch: send }
}

export const APIAsyncParam = {
  withAnswerLimit,
  toAPIParam,
  toAPIParamFromUnion,
  toAPIParamUnauthorized,
  toSession,
  provideBaseUrlAndSession,
}
