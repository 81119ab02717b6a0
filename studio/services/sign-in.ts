/** The sign-in: a page for the browser, and the OAuth tokens (authorization code with PKCE). */
import { createHash } from 'node:crypto'

import { buildSettings } from '../../shared/build-settings.ts'
import { optional, record, text } from '../../shared/core/codec.ts'
import { jsonReply, reply } from '../http/reply.ts'
import { bodyOf, errorCodes, openly, refuse, defineService } from '../http/service.ts'
import type { OpenCall } from '../http/service.ts'
import type { Member } from '../world/rows.ts'
import { hubClientId, issueSession, renewSampleSession, revokeSampleToken } from '../world/sessions.ts'
import { perWorld } from '../world/world.ts'
import { signInPage } from './sign-in-page.ts'

interface Authorization {
  userId: string
  clientId: string
  codeChallenge: string
  codeChallengeMethod: string
  expiresAt: number
}

const CODE_LIFETIME_MS = 600_000

const authorizationsOf = perWorld(() => new Map<string, Authorization>())

const TokenRequestCodec = record({
  grant_type: text,
  code: optional(text),
  code_verifier: optional(text),
  client_id: optional(text),
  refresh_token: optional(text),
})

const AuthorizeRequestCodec = record({
  response_type: text,
  client_id: text,
  state: text,
  code_challenge: text,
  code_challenge_method: text,
})

export const signIn = defineService('sign-in', {
  'GET /login': openly(({ world, query }) => {
    const request = new URLSearchParams(query as Record<string, string>)
    return reply(200, signInPage(world, request), { 'content-type': 'text/html; charset=utf-8' })
  }),
  // Accepts a mail address or an id, so that scripts do not need the page.
  'GET /login/as/{name}': openly((call) => {
    const { name } = call.path
    const member = call.world.members.find(
      ({ userId, emailAddress }) => userId === name || emailAddress === name,
    )
    if (!member?.enabled) return refuse(404, errorCodes.userNotFound, 'the account does not exist')
    return reply(302, '', { location: callbackAddress(call, member) })
  }),
  'POST /iam/v3/oauth/token': openly(token),
  'POST /iam/v3/oauth/revoke': openly((call) => {
    if (!clientOf(call)) return invalidClient()
    revokeSampleToken(call.world, bodyOf(call, record({ token: text })).token)
    return reply(200)
  }),
  'POST /iam/v3/authorize-non-redirect': (call) => {
    const body = bodyOf(call, AuthorizeRequestCodec)
    return { code: authorize(call, call.member, body.client_id, body), state: body.state }
  },
})

function token(call: OpenCall) {
  const clientId = clientOf(call)
  if (!clientId) return invalidClient()
  const form = bodyOf(call, TokenRequestCodec)
  switch (form.grant_type) {
    case 'authorization_code':
      return exchange(call, clientId, form) ?? invalidGrant('the authorization code is invalid or was used')
    case 'refresh_token':
      return (
        renewSampleSession(call.world, form.refresh_token ?? '', clientId) ??
        invalidGrant('the refresh token is invalid or was used')
      )
    default:
      return oauthError(400, 'unsupported_grant_type', form.grant_type)
  }
}

/** A code is deleted at its first use, even if the verifier is wrong. */
function exchange(
  { world }: OpenCall,
  clientId: string,
  { code = '', code_verifier: verifier = '' }: { code?: string; code_verifier?: string },
) {
  const authorizations = authorizationsOf(world)
  const authorization = authorizations.get(code)
  authorizations.delete(code)
  const challenge =
    authorization?.codeChallengeMethod === 'S256'
      ? createHash('sha256').update(verifier).digest('base64url')
      : verifier
  const isValid =
    authorization?.clientId === clientId &&
    authorization.codeChallenge === challenge &&
    authorization.expiresAt > world.clock.now()
  const member = isValid && world.members.find(({ userId }) => userId === authorization.userId)
  return member ? issueSession(world, member, clientId) : null
}

/** The id of a public client, which has no secret. Null for any other client. */
function clientOf({ headers }: OpenCall): string | null {
  const [scheme, credentials = ''] = (headers.authorization ?? '').split(' ')
  const [clientId = '', secret] = Buffer.from(credentials, 'base64').toString().split(':')
  return scheme === 'Basic' && secret === '' && clientId !== '' ? clientId : null
}

const oauthError = (status: number, error: string, description: string) =>
  jsonReply({ error, error_description: description }, status)
const invalidClient = () => oauthError(401, 'invalid_client', 'the client is unknown')
const invalidGrant = (description: string) => oauthError(400, 'invalid_grant', description)

function authorize(
  { world }: OpenCall,
  member: Member,
  clientId: string,
  query: { code_challenge?: string | undefined; code_challenge_method?: string | undefined },
): string {
  const code = world.newId('authorization code').replaceAll('-', '')
  authorizationsOf(world).set(code, {
    userId: member.userId,
    clientId,
    codeChallenge: query.code_challenge ?? '',
    codeChallengeMethod: query.code_challenge_method ?? 'plain',
    expiresAt: world.clock.now() + CODE_LIFETIME_MS,
  })
  return code
}

/** Codes are sent only to the hub's own address. */
function callbackAddress(call: OpenCall, member: Member): string {
  const { query } = call
  if (query['redirect_uri'] !== buildSettings.vars['REDIRECT_URI'] || !query['code_challenge']) {
    return refuse(400, errorCodes.validation, 'the redirect address or the code challenge is invalid')
  }
  const clientId = query['client_id'] || hubClientId
  const answer = new URLSearchParams({
    code: authorize(call, member, clientId, query),
    state: query['state'] ?? '',
    clientId,
  })
  return `${query['redirect_uri']}?${answer.toString()}`
}
