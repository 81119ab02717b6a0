import { afterAll, beforeAll, describe, expect, test } from 'vitest'

import { startLoopbackServer } from '../../test/loopback-server.ts'
import type { LoopbackServer } from '../../test/loopback-server.ts'
import type { APIParamUnauthorized } from '../request/api-param.ts'
import { SessionHelper } from './session.ts'
import {
  authorizeNonRedirect,
  fetchToken,
  getRefreshTokenUrl,
  refreshToken,
  requestTokenFromAuthorization,
  revokeToken,
} from './token-client.ts'

const encode = (payload: unknown) => Buffer.from(JSON.stringify(payload)).toString('base64url')

describe('token times', () => {
  const read = (access_token: string) => {
    const logged: unknown[] = []
    const session = { access_token, client_id: 'hub' } as Parameters<typeof SessionHelper.intoDestructured>[0]
    const times = SessionHelper.intoDestructured(session, (entry) => logged.push(entry))
    return { times: times?.nimbrelDestructuredAccessToken, logged }
  }

  test('are read from a token without padding or signature, with non-ASCII text', () => {
    const payload = encode({ iat: 1_700_000_000, exp: 1_700_003_600, name: 'Łukasz?>~' })
    expect(payload).toMatch(/[-_]/)
    expect(read(`head.${payload}`).times).toEqual({
      issuedAt: '2023-11-14T22:13:20.000Z',
      expiredAt: '2023-11-14T23:13:20.000Z',
    })
  })

  test.each([
    ['no payload', 'head', {}],
    ['no JSON', 'head.eyJ.x', {}],
    ['a string as expiry', `.${encode({ iat: 1, exp: '2' })}.`, { message: { isDestructured: false } }],
    ['an impossible expiry', `.${encode({ iat: 1, exp: 1e20 })}.`, { message: { isDestructured: false } }],
  ])('a token with %s returns null and writes one log entry', (_, token, entry) => {
    const { times, logged } = read(token)
    expect(times).toBeUndefined()
    expect(logged).toMatchObject([{ scope: '[SessionHelper] / intoDestructured / decode', ...entry }])
  })
})

describe('the token client', () => {
  const session = {
    access_token: 'a',
    refresh_token: 'r',
    namespace: 'studio',
    user_id: 'ada',
    roles: [],
    expires_in: 1,
  }
  const code = { code: 'c', state: 's' }
  const basic = `Basic ${Buffer.from('hub:').toString('base64')}`
  let server: LoopbackServer

  beforeAll(async () => {
    server = await startLoopbackServer(({ path }) => ({
      body: path.includes('authorize') ? code : session,
    }))
  })
  afterAll(() => server.close())

  type Call = (apiParam: APIParamUnauthorized) => Promise<{ _tag: string }>
  const clientId = 'hub'

  test.each<[string, Call, string, string, string, boolean]>([
    [
      'requestTokenFromAuthorization',
      (apiParam) =>
        requestTokenFromAuthorization({ apiParam, clientId, authorizationCode: 'a b', codeVerifier: 'v' }),
      'token',
      basic,
      'grant_type=authorization_code&code=a+b&client_id=hub&code_verifier=v',
      true,
    ],
    [
      'fetchToken',
      (apiParam) => fetchToken({ apiParam, clientId, code: 'c', codeVerifier: 'v' }),
      'token',
      basic,
      'grant_type=authorization_code&code=c&code_verifier=v&client_id=hub',
      false,
    ],
    [
      'refreshToken',
      (apiParam) => refreshToken({ apiParam, clientId: '', refreshToken: 'r' }),
      'token',
      'Basic Og==',
      'grant_type=refresh_token&refresh_token=r',
      true,
    ],
    [
      'revokeToken',
      (apiParam) => revokeToken({ apiParam, clientId, revokableToken: 'r' }),
      'revoke',
      basic,
      'token=r',
      true,
    ],
    [
      'authorizeNonRedirect',
      (apiParam) => authorizeNonRedirect({ apiParam, clientId, state: 's', codeChallenge: 'x', token: 't' }),
      'authorize-non-redirect',
      'Bearer t',
      'response_type=code&client_id=hub&state=s&code_challenge=x&code_challenge_method=S256',
      false,
    ],
  ])('%s posts its form', async (_, call, place, authorization, form, heedsSignal) => {
    const urls = { baseUrl: `${server.url}/own/` } as APIParamUnauthorized['urls']
    server.requests.length = 0
    expect((await call({ urls }))._tag).toBe('Right')
    const [request] = server.requests
    expect(request).toMatchObject({
      method: 'POST',
      body: form,
      headers: { authorization, 'content-type': 'application/x-www-form-urlencoded' },
    })
    expect(request?.path).toMatch(new RegExp(`^/own/iam/v3/(oauth/)?${place}$`))
    const aborted = await call({ urls, abortControllerSignal: AbortSignal.abort() })
    expect(aborted._tag).toBe(heedsSignal ? 'Left' : 'Right')
  })

  test('an invalid base URL is returned as an error', async () => {
    const apiParam = { urls: { baseUrl: 'nowhere' } } as APIParamUnauthorized
    const result = await refreshToken({ apiParam, clientId, refreshToken: 'r' })
    expect(result).toMatchObject({ left: { load: { sign: 'FetchErrorNetwork' } } })
    expect(() => getRefreshTokenUrl(apiParam)).toThrow()
  })
})
