import type { APIParam, APIParamUnauthorized } from './api-param.ts'

export const JSON_CONTENT = { 'Content-Type': 'application/json' }
export const bearer = (accessToken: string) => ({ Authorization: `Bearer ${accessToken}` })

export type HeaderFields = Record<string, string>

export interface RequestToSend {
  method: string
  url: string
  headers: Headers
  body?: string | undefined
}

/** Returns undefined if there is no body. `{}` and `[]` count as a body. */
export const toBodyText = (body: unknown): string | undefined =>
  body === undefined || body === null || body === '' ? undefined : JSON.stringify(body)

/** Later fields replace earlier ones. Upper and lower case don't matter. */
export function joinHeaders(...parts: (HeaderFields | undefined)[]): Headers {
  const headers = new Headers()
  for (const [name, value] of parts.flatMap((part) => Object.entries(part ?? {}))) {
    try {
      headers.set(name, value)
    } catch {
      // The original message contains the value, which may be a token.
      throw new TypeError(`The header ${name} holds characters that cannot be sent`)
    }
  }
  return headers
}

export function sendRequest(param: APIParamUnauthorized, request: RequestToSend): Promise<Response> {
  const { url, ...options } = request
  const send = param.fetch ?? globalThis.fetch
  return send(url, { ...options, signal: param.abortControllerSignal ?? null })
}

const withBody =
  (method: string) =>
  (url: string, apiParam: APIParam, body?: unknown, extraHeaders?: HeaderFields): Promise<Response> =>
    sendRequest(apiParam, {
      method,
      url,
      headers: joinHeaders(JSON_CONTENT, bearer(apiParam.accessToken), extraHeaders),
      body: toBodyText(body),
    })

const get = withBody('GET')

/** Sends a request with the member's token. The response is not checked, so pass it through a guard. */
export const fetchAPI = {
  get: (url: string, apiParam: APIParam, extraHeaders?: HeaderFields) =>
    get(url, apiParam, undefined, extraHeaders),
  post: withBody('POST'),
  put: withBody('PUT'),
  patch: withBody('PATCH'),
  delete: withBody('DELETE'),
}
