import { bearer, joinHeaders, JSON_CONTENT, sendRequest, toBodyText } from '../../request/fetch-api.ts'
import type { HeaderFields, RequestToSend } from '../../request/fetch-api.ts'
import { NeverSentError } from '../../request/failures.ts'
import type { APIParam, APIParamUnauthorized } from '../../request/api-param.ts'
import { fetchFileGuard, fetchGuard, fetchGuardNonJSON } from '../../request/guards.ts'
import type { Fetched } from '../../request/guards.ts'
import { generateSearchParams } from '../../request/search-params.ts'
import { combineURLPaths } from '../../text/urls.ts'
import { plainText, unread } from './description.ts'
import type { Description, PathValue, Rule } from './description.ts'
import { fillPath, pathNames } from './path.ts'

type Fields = Record<string, unknown>
type AnyRule = Rule<Fields, Fields, unknown>

const FORM_CONTENT = { 'Content-Type': 'application/x-www-form-urlencoded' }

export interface AnyArgument {
  apiParam: APIParamUnauthorized & Partial<APIParam>
  signal?: AbortSignal
}

export function runDescription(description: Description, argument: AnyArgument): Promise<Fetched<unknown>> {
  const { reply } = description
  const doFetch = () => send(description, argument)
  if (reply === unread) return fetchGuardNonJSON(doFetch)
  if (reply === plainText) return fetchFileGuard(doFetch)
  return fetchGuard(doFetch, reply)
}

async function send(description: Description, argument: AnyArgument): Promise<Response> {
  const request = await buildRequest(description, argument).catch((error: unknown) => {
    throw new NeverSentError(error instanceof Error ? error.message : String(error))
  })
  const signal = chooseSignal(description, argument)
  return sendRequest({ ...argument.apiParam, abortControllerSignal: signal }, request)
}

async function buildRequest(description: Description, argument: AnyArgument): Promise<RequestToSend> {
  const { apiParam } = argument
  const [path, fields] = splitArgument(description, argument)
  const made = (description.body as AnyRule | undefined)?.(fields, path)
  const isForm = made instanceof URLSearchParams
  const request = {
    method: description.method,
    url: makeURL(description, apiParam, fields, path),
    body: isForm ? made.toString() : toBodyText(made),
  }
  const accessToken = apiParam.accessToken ?? ''
  const { moreHeaders } = description
  const headers = joinHeaders(
    usualHeaders(description, accessToken),
    isForm ? FORM_CONTENT : {},
    typeof moreHeaders === 'function' ? await moreHeaders({ ...request, accessToken }) : moreHeaders,
  )
  return { ...request, headers }
}

function splitArgument(
  { path, signal }: Description,
  argument: AnyArgument,
): [path: Record<string, PathValue>, fields: Fields] {
  const inPath = new Set(pathNames(path))
  const ownUse = new Set(signal === 'own' ? ['apiParam', 'signal'] : ['apiParam'])
  const entries = Object.entries(argument)
  return [
    Object.fromEntries(entries.filter(([name]) => inPath.has(name))),
    Object.fromEntries(entries.filter(([name]) => !inPath.has(name) && !ownUse.has(name))),
  ]
}

function makeURL(
  description: Description,
  { urls }: APIParamUnauthorized,
  fields: Fields,
  path: Record<string, PathValue>,
): string {
  const query = makeQuery(description, fields, path)
  return combineURLPaths(urls[description.base ?? 'baseUrl'] ?? '', fillPath(description.path, path) + query)
}

function makeQuery({ query, nullsInQuery, emptyQuery }: Description, fields: Fields, path: Fields): string {
  if (!query) return ''
  const entries = Object.entries((query as Rule<Fields, Fields, object>)(fields, path))
  const kept = nullsInQuery === 'dropped' ? entries.filter(([, value]) => value !== null) : entries
  const text = generateSearchParams(Object.fromEntries(kept))
  return text === '' && emptyQuery === 'none' ? '' : `?${text}`
}

function usualHeaders({ headers }: Description, accessToken: string): HeaderFields {
  switch (headers) {
    case 'token and JSON':
      return { ...JSON_CONTENT, ...bearer(accessToken) }
    case 'token only':
      return bearer(accessToken)
    case 'JSON':
      return JSON_CONTENT
    case 'none':
      return {}
  }
}

function chooseSignal({ signal }: Description, argument: AnyArgument): AbortSignal | undefined {
  switch (signal) {
    case 'caller':
      return argument.apiParam.abortControllerSignal
    case 'own':
      return argument.signal
    case 'none':
      return undefined
  }
}
