/** Who is signed in: access tokens that carry their own times, and refresh tokens that serve once. */
import { createHmac, timingSafeEqual } from 'node:crypto'

import { decodeJson, number, record, text } from '../../shared/core/codec.ts'
import type { Member } from './rows.ts'
import { perWorld } from './world.ts'
import type { World } from './world.ts'

/** The hub's own id at the sign-in, for a hub that was built without one. */
export const hubClientId = 'b2f1c8d0e4a94c7fa1d35e6b7c8d9e0f'

const LIFETIME_SECONDS = 3600

/** What the token endpoint answers. */
export interface SampleSession {
  access_token: string
  refresh_token: string
  token_type: 'Bearer'
  namespace: string
  user_id: string
  roles: string[]
  expires_in: number
}

interface Grant {
  userId: string
  clientId: string
}

interface Ledger {
  grants: Map<string, Grant>
  revoked: Set<string>
}

const ledgerOf = perWorld<Ledger>(() => ({ grants: new Map(), revoked: new Set() }))

const PayloadCodec = record({ sub: text, exp: number })

export function issueSession(world: World, member: Member, clientId: string): SampleSession {
  const refreshToken = world.newId(`refresh token ${member.userId}`).replaceAll('-', '')
  ledgerOf(world).grants.set(refreshToken, { userId: member.userId, clientId })
  return {
    access_token: newAccessToken(world, member, clientId),
    refresh_token: refreshToken,
    token_type: 'Bearer',
    namespace: member.namespace,
    user_id: member.userId,
    roles: member.roles,
    expires_in: LIFETIME_SECONDS,
  }
}

/** Trades a refresh token for a new session, once. */
export function renewSession(world: World, refreshToken: string, clientId: string): SampleSession | null {
  const { grants } = ledgerOf(world)
  const grant = grants.get(refreshToken)
  if (grant?.clientId !== clientId) return null
  grants.delete(refreshToken)
  const member = world.members.find(({ userId, enabled }) => userId === grant.userId && enabled)
  return member ? issueSession(world, member, clientId) : null
}

export function revokeToken(world: World, token: string): void {
  const { grants, revoked } = ledgerOf(world)
  if (!grants.delete(token)) revoked.add(token)
}

/** The member to whom a valid, unexpired and unrevoked access token belongs. */
export function memberOfToken(world: World, token: string): Member | undefined {
  const [header = '', payload = '', signature = ''] = token.split('.')
  const expected = Buffer.from(sign(world, `${header}.${payload}`))
  const given = Buffer.from(signature)
  if (given.length !== expected.length || !timingSafeEqual(given, expected)) return undefined
  const claims = decodeJson(PayloadCodec, Buffer.from(payload, 'base64url').toString())
  if (!claims || claims.exp * 1000 <= world.clock.now() || ledgerOf(world).revoked.has(token))
    return undefined
  return world.members.find(({ userId }) => userId === claims.sub)
}

function newAccessToken(world: World, member: Member, clientId: string): string {
  const issuedAt = Math.floor(world.clock.now() / 1000)
  const encode = (value: object) => Buffer.from(JSON.stringify(value)).toString('base64url')
  const header = encode({ alg: 'HS256', typ: 'JWT' })
  const payload = encode({
    sub: member.userId,
    client_id: clientId,
    namespace: member.namespace,
    iat: issuedAt,
    exp: issuedAt + LIFETIME_SECONDS,
    jti: world.newId('access token'),
  })
  return `${header}.${payload}.${sign(world, `${header}.${payload}`)}`
}

const sign = (world: World, text: string) =>
  createHmac('sha256', `tokens of ${world.seed}`).update(text).digest('base64url')
