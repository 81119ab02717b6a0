import type { Session } from 'electron'
import type { HeaderRule } from '../shell.ts'
import { ELECTRON_PAGE_ORIGIN } from './page-address.ts'

type Headers<Value> = Record<string, Value>

/** Overrides the CORS headers of servers, so that the page can read every reply and send a Bearer header. */
const PAGE_MAY_READ: Headers<string[]> = {
  'Access-Control-Allow-Origin': [ELECTRON_PAGE_ORIGIN],
  'Access-Control-Expose-Headers': ['*'],
  'Access-Control-Allow-Headers': ['authorization,content-type,*'],
  'Access-Control-Allow-Methods': ['GET,HEAD,POST,PUT,PATCH,DELETE'],
  // Saves the preflight before a repeated request. Browsers cache it for two hours at most.
  'Access-Control-Max-Age': ['7200'],
}

export function applyHeaderRules(session: Session, rules: () => readonly HeaderRule[]): void {
  session.webRequest.onBeforeSendHeaders(({ url, initiatorOrigin, requestHeaders }, answer) => {
    const fitting = isByPage(initiatorOrigin)
      ? rules().filter(({ urlPrefix }) => url.startsWith(urlPrefix))
      : []
    answer({
      requestHeaders: fitting.reduce((headers, { set }) => withHeaders(headers, set), requestHeaders),
    })
  })

  session.webRequest.onHeadersReceived(({ url, method, initiatorOrigin, responseHeaders = {} }, answer) => {
    if (!isByPage(initiatorOrigin) || !/^https?:/.test(url)) return answer({})
    const readable = { responseHeaders: withHeaders(responseHeaders, PAGE_MAY_READ) }
    // A server without support for preflights answers with an error, and the browser would not send the page's
    // request.
    answer(method === 'OPTIONS' ? { ...readable, statusLine: 'HTTP/1.1 204 No Content' } : readable)
  })
}

/** The browser sends preflights by itself, so they may have no origin. */
function isByPage(initiatorOrigin: string | undefined): boolean {
  return initiatorOrigin === undefined || initiatorOrigin === ELECTRON_PAGE_ORIGIN
}

/** Header names are case-insensitive, and a duplicate header would make the request fail. */
function withHeaders<Value>(headers: Headers<Value>, changes: Headers<Value>): Headers<Value> {
  const changed = new Set(Object.keys(changes).map((name) => name.toLowerCase()))
  const kept = Object.entries(headers).filter(([name]) => !changed.has(name.toLowerCase()))
  return { ...Object.fromEntries(kept), ...changes }
}
