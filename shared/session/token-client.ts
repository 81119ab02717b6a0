/** Calls to the backend's OAuth 2.0 endpoints. They never retry. The callers decide about that. */
import type { APIParamUnauthorized } from '../request/api-param.ts'
import { joinHeaders, sendRequest } from '../request/fetch-api.ts'
import { fetchGuard, fetchGuardNonJSON } from '../request/guards.ts'
import { combineURLPaths } from '../text/urls.ts'
import { AuthorizationNonRedirectResponseCodec, AuthResponseCodec, SessionCodec } from './session.ts'

export const GRANT_TYPE = {
  password: 'password',
  authorizationCode: 'authorization_code',
  refreshToken: 'refresh_token',
} as const

const TOKEN_PATH = '/iam/v3/oauth/token'

/** The hub is a public OAuth client, so it has an id but no secret. */
const basic = (clientId: string) => `Basic ${btoa(`${clientId}:`)}`

interface Form {
  path: string
  authorization: string
  fields: Record<string, string>
}

/** Async, so that an error while building the request becomes a rejection, which the guard handles. */
async function postForm(
  param: APIParamUnauthorized,
  { path, authorization, fields }: Form,
): Promise<Response> {
  return sendRequest(param, {
    method: 'POST',
    url: combineURLPaths(param.urls.baseUrl, path),
    headers: joinHeaders({
      Authorization: authorization,
      'Content-Type': 'application/x-www-form-urlencoded',
    }),
    body: new URLSearchParams(fields).toString(),
  })
}

const withoutSignal = ({ urls, fetch }: APIParamUnauthorized): APIParamUnauthorized => ({ urls, fetch })

export const getRefreshTokenUrl = ({ urls }: APIParamUnauthorized): string =>
  combineURLPaths(urls.baseUrl, TOKEN_PATH)

interface AuthorizationCode {
  apiParam: APIParamUnauthorized
  clientId: string
  authorizationCode: string
  codeVerifier: string
}

export const requestTokenFromAuthorization = ({
  apiParam,
  clientId,
  authorizationCode,
  codeVerifier,
}: AuthorizationCode) =>
  fetchGuard(
    () =>
      postForm(apiParam, {
        path: TOKEN_PATH,
        authorization: basic(clientId),
        fields: {
          grant_type: GRANT_TYPE.authorizationCode,
          code: authorizationCode,
          client_id: clientId,
          code_verifier: codeVerifier,
        },
      }),
    SessionCodec,
  )

interface Code {
  apiParam: APIParamUnauthorized
  clientId: string
  code: string
  codeVerifier: string
}

/** Ignores the caller's abort signal. */
export const fetchToken = ({ apiParam, clientId, code, codeVerifier }: Code) =>
  fetchGuard(
    () =>
      postForm(withoutSignal(apiParam), {
        path: TOKEN_PATH,
        authorization: basic(clientId),
        fields: {
          grant_type: GRANT_TYPE.authorizationCode,
          code,
          code_verifier: codeVerifier,
          client_id: clientId,
        },
      }),
    AuthResponseCodec,
  )

interface Refresh {
  apiParam: APIParamUnauthorized
  clientId: string
  refreshToken: string
}

export const refreshToken = ({ apiParam, clientId, refreshToken: token }: Refresh) =>
  fetchGuard(
    () =>
      postForm(apiParam, {
        path: TOKEN_PATH,
        authorization: basic(clientId),
        fields: { grant_type: GRANT_TYPE.refreshToken, refresh_token: token },
      }),
    SessionCodec,
  )

interface Revocation {
  apiParam: APIParamUnauthorized
  clientId: string
  revokableToken: string
}

export const revokeToken = ({ apiParam, clientId, revokableToken }: Revocation) =>
  fetchGuardNonJSON(() =>
    postForm(apiParam, {
      path: '/iam/v3/oauth/revoke',
      authorization: basic(clientId),
      fields: { token: revokableToken },
    }),
  )

interface Authorization {
  apiParam: APIParamUnauthorized
  clientId: string
  state: string
  codeChallenge: string
  token: string
}

export const authorizeNonRedirect = ({ apiParam, clientId, state, codeChallenge, token }: Authorization) =>
  fetchGuard(
    () =>
      postForm(withoutSignal(apiParam), {
        path: '/iam/v3/authorize-non-redirect',
        authorization: `Bearer ${token}`,
        fields: {
          response_type: 'code',
          client_id: clientId,
          state,
          code_challenge: codeChallenge,
          code_challenge_method: 'S256',
        },
      }),
    AuthorizationNonRedirectResponseCodec,
  )
