import { describe, expect, test } from 'vitest'

import { manualClock } from '../../test/clock.ts'
import { left, right } from '../core/result.ts'
import type { Result } from '../core/result.ts'
import { APIParamCall, APIParamCallEvents } from './api-param-call.ts'
import { APIAsyncParam } from './api-param.ts'
import type { APIParam } from './api-param.ts'
import { FetchErrorDecode, FetchErrorNetwork, FetchErrorWithResponse } from './failures.ts'
import type { FetchErrors } from './failures.ts'
import { withStandardizedRetry } from './request-retry.ts'

const refusal = (code: number) => FetchErrorWithResponse.make({ code, url: '' })
const offline = FetchErrorNetwork.make({ detail: 'Failed to fetch', error: { name: 'TypeError' } })
const aborted = FetchErrorNetwork.make({ detail: 'failed to fetch', error: { name: 'AbortError' } })
const urls = {} as APIParam['urls']

describe('the standard retry', () => {
  const steady = (failure: FetchErrors) => () => failure

  test.each<[string, (attempt: number) => FetchErrors, number[]]>([
    ['steady 503', steady(refusal(503)), [0, 0, 9000, 19_000, 30_000]],
    ['no network', steady(offline), [0, 1000, 10_000, 19_000, 28_000]],
    ['steady 401', steady(refusal(401)), [0, 50, 8100]],
    ['400', steady(refusal(400)), [0]],
    ['another record', steady(FetchErrorDecode.make({})), [0]],
    ['500, then 503', (at) => refusal(at === 0 ? 500 : 503), [0, 0, 1000, 10_000, 20_000, 31_000]],
    ['500 and 501 in turn', (at) => refusal(500 + (at % 2)), [0, 0, 1000, 2000, 11_000, 21_000, 32_000]],
  ])('%s', async (_, failureOf, expectedTimes) => {
    const clock = manualClock(0)
    const times: number[] = []
    const result = withStandardizedRetry(async () => {
      times.push(clock.now())
      return left(failureOf(times.length - 1))
    }, clock)
    await clock.advance(120_000)
    expect(times).toEqual(expectedTimes)
    expect(await result).toEqual(left(failureOf(times.length - 1)))
  })
})

describe('calls as the signed-in member', () => {
  type Argument = { apiParam: APIParam; gameId: string }
  const asyncParam = (getSessionFn: APIAsyncParam['getSessionFn']): APIAsyncParam => ({
    ...APIAsyncParam.provideBaseUrlAndSession({ urls, session: null }),
    getSessionFn,
  })
  const sessionWith = (access_token: string) => ({ access_token }) as never

  test('every attempt takes the session as it is by then', async () => {
    const clock = manualClock()
    const tokens: string[] = []
    let token = 'old'
    const fetchGame = async ({ apiParam, gameId }: Argument): Promise<Result<FetchErrors, string>> => {
      tokens.push(apiParam.accessToken)
      return apiParam.accessToken === 'old' ? left(refusal(401)) : right(gameId)
    }
    const param = asyncParam(async () => sessionWith(token))
    const result = APIParamCall.callWithRetry(param, fetchGame, { gameId: 'comet' }, clock)
    await clock.advance(10)
    token = 'new'
    await clock.advance(50)
    expect(await result).toEqual(right('comet'))
    expect(tokens).toEqual(['old', 'new'])
  })

  test.each([null, sessionWith('')])('without a session nothing is sent', async (session) => {
    const neverCalled = () => Promise.reject(new Error('sent'))
    const param = asyncParam(async () => session)
    const result = await APIParamCall.callWithRetry<Argument, string>(param, neverCalled, { gameId: '' })
    expect(result).toMatchObject({ left: { load: { sign: 'MissingSessionError' } } })
  })

  test.each([
    ['is lost', offline, 1],
    ['call is aborted', aborted, 0],
    ['answers', refusal(500), 0],
  ])('"noNetwork" when the network %s: %#', async (_, failure, count) => {
    const clock = manualClock()
    let heard = 0
    const stop = APIParamCallEvents.subscribe('noNetwork', () => heard++)
    const apiParam = { urls, accessToken: 'x' }
    const result = APIParamCall.callWithRetry<Argument, never>(
      apiParam,
      async () => left(failure),
      { gameId: '' },
      clock,
    )
    await clock.advance(120_000)
    await result
    stop()
    expect(heard).toBe(count)
  })
})
