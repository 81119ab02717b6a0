import { expect, test } from 'vitest'

import {
  FetchErrorDecode,
  FetchErrorNetwork,
  FetchErrorWithResponse,
} from '../../../shared/request/failures.ts'
import { describeLoginError } from './login-error.ts'
import { LoginHelper } from './login-request.ts'

const credentials = {
  namespace: null,
  clientId: 'hub',
  redirectUri: new URL('kelvo-hub://'),
  loginUrl: new URL('https://studio.test/own/login?theme=dark'),
}

test('the address of the sign-in page contains the code challenge, but not the secret verifier', async () => {
  const challenge = await LoginHelper.generateCodeChallenge('S256')
  const digest = await crypto.subtle.digest('SHA-256', new TextEncoder().encode(challenge.codeVerifier))
  const url = LoginHelper.getLoginUrl(credentials, challenge)
  expect(url.href).toMatch(
    /^https:\/\/studio\.test\/own\/login\?theme=dark&mode=authorization_code&client_id=hub&redirect_uri=/,
  )
  expect(Object.fromEntries(url.searchParams)).toMatchObject({
    redirect_uri: 'kelvo-hub://',
    code_challenge: Buffer.from(digest).toString('base64url'),
    code_challenge_method: 'S256',
    state: challenge.id,
  })
  expect(challenge.codeVerifier).toMatch(/^[\w-]{58}$/)
  expect(url.href).not.toContain(challenge.codeVerifier)
  expect(url.searchParams.has('namespace')).toBe(false)
})

test.each([
  ['kelvo-hub://?code=c&state=s1&clientId=own', { code: 'c', clientId: 'own' }],
  ['kelvo-hub://anything?code=c&state=s1', { code: 'c', clientId: 'hub' }],
  ['kelvo-hub://?code=c&state=s0', null],
  ['kelvo-hub://?code=&state=s1', null],
  ['other-hub://?code=c&state=s1', null],
  ['no link', null],
])('the link %s is read as %j', (link, expected) => {
  const challenge = { id: 's1', codeChallengeMethod: 'S256', codeVerifier: '', codeChallenge: '' } as const
  expect(LoginHelper.matchAuthorizationCodeURL(link, 'kelvo-hub:', challenge, credentials)).toEqual(expected)
})

const refusal = (code: number, detail: string) => FetchErrorWithResponse.make({ code, url: '', detail })

test.each([
  [
    refusal(400, '{"error":"invalid_grant"}'),
    'Error: 400',
    'The login session has expired or is invalid. Please try logging in again.',
    'start anew',
  ],
  [refusal(429, 'Slow down'), 'Error: 429', 'Slow down', 'start anew'],
  [refusal(503, 'Later'), 'Error: 503', 'Later', undefined],
  [FetchErrorNetwork.make({ detail: 'Failed to fetch' }), 'Network Error', 'Failed to fetch', 'send again'],
  [FetchErrorDecode.make({ detail: '' }), 'Invalid Data From Server', '', undefined],
])('the failure %j offers "Refresh" only if it can help', (failure, title, message, refresh) => {
  expect(describeLoginError(failure)).toEqual({ title, message, ...(refresh && { refresh }) })
})
