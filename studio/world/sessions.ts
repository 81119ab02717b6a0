/**
 * Access tokens, which contain their own expiry time, and refresh tokens, which can be used once. Both contain the
 * member's id. So a hub that is restarted together with a new sample studio can keep its session.
 */
import { createHmac, timingSafeEqual } from 'node:crypto'

import { decodeJson, literal, number, record, text } from '../../shared/core/codec.ts'
import type { Codec } from '../../shared/core/codec.ts'
import type { Member } from './rows.ts'
import { perWorld } from './world.ts'
import type { World } from './world.ts'

/** The client id for hubs that were built without one. */
export const hubClientId = 'b2f1c8d0e4a94c7fa1d35e6b7c8d9e0f'

const LIFETIME_SECONDS = 3600

/** The reply of the token endpoint. */
export interface SampleSession {
  access_token: string
  refresh_token: string
  token_type: 'Bearer'
  namespace: string
  user_id: string
  roles: string[]
  expires_in: number
}

/** Refresh tokens that were used, and all tokens that were revoked. */
const revokedOf = perWorld(() => new Set<string>())

const AccessCodec = record({ sub: text, exp: number })
const GrantCodec = record({ sub: text, client_id: text, use: literal('refresh') })

export function issueSession(world: World, member: Member, clientId: string): SampleSession {
  return {
    access_token: newAccessToken(world, member, clientId),
    refresh_token: newRefreshToken(world, member, clientId),
    token_type: 'Bearer',
    namespace: member.namespace,
    user_id: member.userId,
    roles: member.roles,
    expires_in: LIFETIME_SECONDS,
  }
}

/** Exchanges a refresh token for a new session. This works only once. */
export function renewSampleSession(
  world: World,
  refreshToken: string,
  clientId: string,
): SampleSession | null {
  const grant = readSigned(world, refreshToken, GrantCodec)
  if (grant?.client_id !== clientId) return null
  const member = world.members.find(({ userId, enabled }) => userId === grant.sub && enabled)
  if (!member) return null
  revokeSampleToken(world, refreshToken)
  return issueSession(world, member, clientId)
}

export function revokeSampleToken(world: World, token: string): void {
  revokedOf(world).add(token)
}

/** The member of a valid access token. Undefined if it has expired or was revoked. */
export function memberOfToken(world: World, token: string): Member | undefined {
  const claims = readSigned(world, token, AccessCodec)
  if (!claims || claims.exp * 1000 <= world.clock.now()) return undefined
  return world.members.find(({ userId }) => userId === claims.sub)
}

function newAccessToken(world: World, member: Member, clientId: string): string {
  const issuedAt = Math.floor(world.clock.now() / 1000)
  return signed(world, {
    sub: member.userId,
    client_id: clientId,
    namespace: member.namespace,
    iat: issuedAt,
    exp: issuedAt + LIFETIME_SECONDS,
    jti: world.newId('access token'),
  })
}

/** Every new studio would create the same ids again, so the time makes the token unique. */
const newRefreshToken = (world: World, { userId }: Member, clientId: string) =>
  signed(world, {
    sub: userId,
    client_id: clientId,
    use: 'refresh',
    jti: `${world.newId('refresh token')} ${world.clock.now()}`,
  })

function signed(world: World, claims: object): string {
  const encode = (value: object) => Buffer.from(JSON.stringify(value)).toString('base64url')
  const content = `${encode({ alg: 'HS256', typ: 'JWT' })}.${encode(claims)}`
  return `${content}.${sign(world, content)}`
}

/** The claims of a token. Null if its signature is invalid or it was revoked. */
function readSigned<T>(world: World, token: string, codec: Codec<T>): T | null {
  const [header = '', payload = '', signature = ''] = token.split('.')
  const expected = Buffer.from(sign(world, `${header}.${payload}`))
  const given = Buffer.from(signature)
  if (given.length !== expected.length || !timingSafeEqual(given, expected)) return null
  if (revokedOf(world).has(token)) return null
  return decodeJson(codec, Buffer.from(payload, 'base64url').toString())
}

const sign = (world: World, text: string) =>
  createHmac('sha256', `tokens of ${world.seed}`).update(text).digest('base64url')
