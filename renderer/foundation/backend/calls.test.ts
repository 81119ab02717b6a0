import { afterEach, expect, test, vi } from 'vitest'

import { deleteGame, fetchGamesList } from '../../../shared/api/games/operations.ts'
import { APIAsyncParam } from '../../../shared/request/api-param.ts'
import type { Session } from '../../../shared/session/session.ts'
import { once, onlyAs, retried } from './calls.ts'

const ofAda = { user_id: 'ada', access_token: 'old' } as Session
const ofAdaAnew = { ...ofAda, access_token: 'new' }
const ofLuis = { user_id: 'luis', access_token: 'other' } as Session

afterEach(() => vi.useRealTimers())

/** The session changes to `next` while the backend refuses the old token. */
function startDeletion(next: Session) {
  const sent: (string | null)[] = []
  let session = ofAda
  const apiAsyncParam: APIAsyncParam = {
    ...APIAsyncParam.provideBaseUrlAndSession({
      urls: { baseUrl: 'https://a.test' } as never,
      session,
      async fetch(_, options) {
        sent.push(new Headers(options?.headers).get('Authorization'))
        const isOld = session === ofAda
        session = next
        return new Response('{}', { status: isOld ? 401 : 200 })
      },
    }),
    getSessionFn: async () => session,
  }
  return { sent, apiAsyncParam, game: { namespace: 'n', gameId: 'g' } }
}

test.each([
  ['is sent again with the new token', ofAdaAnew, ['Bearer old', 'Bearer new']],
  ['is never sent as another member', ofLuis, ['Bearer old']],
])('a change %s', async (_, next, expected) => {
  const { sent, apiAsyncParam, game } = startDeletion(next)
  await once(deleteGame)({ ...game, apiAsyncParam })
  expect(sent).toEqual(expected)
})

test('a call begun by one member is not sent for another', async () => {
  const { sent, apiAsyncParam, game } = startDeletion(ofLuis)
  const caller = onlyAs('luis', { apiAsyncParam })
  expect(await once(deleteGame)({ ...game, ...caller })).toMatchObject({
    left: { load: { sign: 'MissingSessionError' } },
  })
  expect(sent).toEqual([])
})

test('a read that was delayed by a lost network is retried after its token has expired', async () => {
  vi.useFakeTimers()
  let session = ofAda
  let attempts = 0
  const apiAsyncParam: APIAsyncParam = {
    ...APIAsyncParam.provideBaseUrlAndSession({
      urls: { baseUrl: 'https://a.test' } as never,
      session,
      async fetch() {
        attempts += 1
        if (attempts <= 2) throw new TypeError('Failed to fetch')
        if (session === ofAdaAnew)
          return Response.json({ data: [], paging: { first: '', last: '', next: '', previous: '' } })
        session = ofAdaAnew
        return new Response('{}', { status: 401 })
      },
    }),
    getSessionFn: async () => session,
  }
  const games = retried(fetchGamesList)({ namespace: 'n', offset: 0, limit: 20, apiAsyncParam })
  await vi.runAllTimersAsync()
  expect(await games).toMatchObject({ right: { data: [] } })
})
