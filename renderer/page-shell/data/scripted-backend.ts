import { APIAsyncParam } from '../../../shared/request/api-param.ts'
import type { Session } from '../../../shared/session/session.ts'

/** A number stands for an error status. A function creates the reply from the request's address and body. */
export type ScriptedReply = object | number | ((url: URL, body: unknown) => object | number)

/** A backend for tests. It chooses the reply by the end of the request's path, and answers 404 if there is none. */
export function scriptBackend(
  replies: Record<string, ScriptedReply>,
  { roles = [] }: { roles?: string[] } = {},
) {
  const asked: string[] = []
  const apiAsyncParam = APIAsyncParam.provideBaseUrlAndSession({
    urls: { baseUrl: 'https://a.test', cdnBaseURL: 'https://cdn.test' } as never,
    session: { access_token: 'token', user_id: 'ada', roles } as unknown as Session,
    async fetch(address, options) {
      const url = new URL(address as string)
      asked.push(`${options?.method} ${url.pathname}`)
      const [, scripted = 404] = Object.entries(replies).find(([end]) => url.pathname.endsWith(end)) ?? []
      const body: unknown = typeof options?.body === 'string' ? JSON.parse(options.body) : null
      const reply = typeof scripted === 'function' ? scripted(url, body) : scripted
      return typeof reply === 'number' ? new Response(null, { status: reply }) : Response.json(reply)
    },
  })
  return { apiAsyncParam, asked }
}
