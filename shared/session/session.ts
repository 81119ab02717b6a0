/** The signed-in session. All these records hold tokens, so their codecs are `confidential` and never show values. */
import { decode, list, number, record, text } from '../core/codec.ts'
import type { TypeOf } from '../core/codec.ts'
import { isLeft } from '../core/result.ts'
import { confidential } from '../request/confidential.ts'

const sessionFields = {
  access_token: text,
  refresh_token: text,
  namespace: text,
  user_id: text,
  roles: list(text),
  /** Sent by the backend but not used. The hub reads the expiry from the token. */
  expires_in: number,
}

export const SessionCodec = confidential(record(sessionFields, 'Session'))
export type Session = TypeOf<typeof SessionCodec>
export const AuthResponseCodec = SessionCodec

/** Also holds the client id for which the tokens were issued. Refreshing and revoking need the same one. */
export const SessionWithClientIdCodec = confidential(
  record({ ...sessionFields, client_id: text }, 'SessionWithClientId'),
)
export type SessionWithClientId = TypeOf<typeof SessionWithClientIdCodec>

/** The studio (namespace) that the member works in, and the member's roles there. */
export const SessionPlaceCodec = record({ namespace: text, roles: list(text) }, 'SessionPlace')
export type SessionPlace = TypeOf<typeof SessionPlaceCodec>

/** Times in ISO 8601. */
export const DestructuredAccessTokenCodec = record(
  { issuedAt: text, expiredAt: text },
  'DestructuredAccessToken',
)
export type DestructuredAccessToken = TypeOf<typeof DestructuredAccessTokenCodec>

/** Claims of the access token, in seconds since 1970. */
export const DestructuredAccessTokenRawCodec = record(
  { iat: number, exp: number },
  'DestructuredAccessTokenRaw',
)

export const SessionWithClientIdDestructuredCodec = confidential(
  record(
    { ...sessionFields, client_id: text, nimbrelDestructuredAccessToken: DestructuredAccessTokenCodec },
    'SessionWithClientIdDestructured',
  ),
)
export type SessionWithClientIdDestructured = TypeOf<typeof SessionWithClientIdDestructuredCodec>

export const AuthorizationNonRedirectResponseCodec = confidential(
  record({ code: text, state: text }, 'AuthorizationNonRedirectResponse'),
)

type Log = (entry: { scope: string; error?: unknown; message?: unknown }) => void

/**
 * The signature is not checked. That is the backend's job, and a wrong time would only cause an early or late refresh.
 */
function readTokenPayload(accessToken: string): unknown {
  const payload = accessToken.split('.')[1] ?? ''
  const bytes = atob(payload.replaceAll('-', '+').replaceAll('_', '/'))
  return JSON.parse(new TextDecoder().decode(Uint8Array.from(bytes, (character) => character.charCodeAt(0))))
}

function toISOText(seconds: number): string | null {
  const date = new Date(seconds * 1000)
  return Number.isNaN(date.getTime()) ? null : date.toISOString()
}

function readTokenTimes(claims: unknown): DestructuredAccessToken | null {
  const decoded = decode(DestructuredAccessTokenRawCodec, claims)
  if (isLeft(decoded)) return null
  const issuedAt = toISOText(decoded.right.iat)
  const expiredAt = toISOText(decoded.right.exp)
  return issuedAt && expiredAt ? { issuedAt, expiredAt } : null
}

/** Reads the times from the access token and replaces those in the session. Returns null if the token is unreadable. */
function intoDestructured(session: SessionWithClientId, log?: Log): SessionWithClientIdDestructured | null {
  const scope = '[SessionHelper] / intoDestructured / decode'
  let claims: unknown
  try {
    claims = readTokenPayload(session.access_token)
  } catch (error) {
    log?.({ scope, error })
    return null
  }
  const times = readTokenTimes(claims)
  if (times) return { ...session, nimbrelDestructuredAccessToken: times }
  log?.({ scope, message: { json: claims, isDestructured: false } })
  return null
}

export const SessionHelper = { intoDestructured }
