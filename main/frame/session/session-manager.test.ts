import { mkdir, mkdtemp, readdir, readFile, rm, stat, writeFile } from 'node:fs/promises'
import { tmpdir } from 'node:os'
import path from 'node:path'
import { serialize } from 'node:v8'

import { afterEach, beforeEach, describe, expect, test, vi } from 'vitest'

import type { Fetch } from '../../../shared/request/api-param.ts'
import { SessionHelper } from '../../../shared/session/session.ts'
import type { SessionWithClientIdDestructured } from '../../../shared/session/session.ts'
import { manualClock } from '../../../test/clock.ts'
import type { ManualClock } from '../../../test/clock.ts'
import { isWindows } from '../../../test/test-platform.ts'
import { makeDevelopmentSecrets } from '../../shell/common/development-secrets.ts'
import type { Shell } from '../../shell/shell.ts'
import { makeSessionFile } from './session-file.ts'
import { makeSessionManager } from './session-manager.ts'

const MINUTE = 60_000
const HOUR = 60 * MINUTE

let folder: string
let file: string
let clock: ManualClock
let secrets: Shell['secrets']

beforeEach(async () => {
  vi.spyOn(console, 'error').mockImplementation(() => {})
  folder = await mkdtemp(path.join(tmpdir(), 'session-'))
  file = path.join(folder, 'persist', 'user-session')
  clock = manualClock()
  secrets = makeDevelopmentSecrets(() => folder)
})
afterEach(async () => {
  vi.restoreAllMocks()
  await rm(folder, { recursive: true, force: true })
})

function makeTokens(name: string, lifetimeMs: number, serverOffMs = 0) {
  const iat = (clock.now() + serverOffMs) / 1000
  const claims = Buffer.from(JSON.stringify({ iat, exp: iat + lifetimeMs / 1000 })).toString('base64url')
  return {
    access_token: `head.${claims}.${name}`,
    refresh_token: `refresh-${name}`,
    namespace: 'studio',
    user_id: 'ada',
    roles: ['admin'],
    expires_in: 1,
  }
}

const makeSession = (name: string, lifetimeMs = HOUR): SessionWithClientIdDestructured =>
  SessionHelper.intoDestructured({ ...makeTokens(name, lifetimeMs), client_id: 'hub' })!

interface Asked {
  at: number
  form: string
}

/** A backend with the given answers. By default it accepts every revocation. */
function makeBackend(
  answerRefresh: () => Response | Promise<Response>,
  answerRevocation = () => new Response(),
) {
  const refreshes: Asked[] = []
  const revocations: Asked[] = []
  const fetch: Fetch = async (url, options) => {
    const asked = { at: clock.now(), form: options?.body as string }
    if (url === 'https://backend.example/iam/v3/oauth/revoke') {
      revocations.push(asked)
      return answerRevocation()
    }
    refreshes.push(asked)
    return answerRefresh()
  }
  return { refreshes, revocations, fetch }
}

function startManager({ fetch }: { fetch: Fetch }) {
  const apiParam = { urls: { baseUrl: 'https://backend.example' } as never, fetch }
  const manager = makeSessionManager({ apiParam, clock }, makeSessionFile({ file, secrets, clock }))
  const heard: string[] = []
  manager.events.subscribe('sessionChange', (session) => heard.push(session?.refresh_token ?? 'none'))
  manager.events.subscribe('forcedLogout', () => heard.push('forced logout'))
  return { manager, heard }
}

const neverAsked = makeBackend.bind(null, () => Promise.reject(new Error('asked for a refresh')))
const filesLeft = () => readdir(path.join(folder, 'persist')).catch(() => [])

const breakOff = (body: ReadableStreamDefaultController) => body.error(new TypeError('terminated'))

describe('across a restart', () => {
  test('the session is restored, was never stored as plain text, and takes its times from the token', async () => {
    const session = makeSession('a')
    const first = startManager(neverAsked())
    await first.manager.setSession({
      ...session,
      nimbrelDestructuredAccessToken: { issuedAt: '', expiredAt: '2099-01-01T00:00:00.000Z' },
    })
    await first.manager.stop()
    expect((await readFile(file)).includes('refresh-a')).toBe(false)

    const { manager } = startManager(neverAsked())
    await manager.loadSession()
    expect(await manager.safeGetSession()).toEqual(session)
    await manager.stop()
  })

  test.each<[string, () => Promise<Uint8Array>]>([
    ['empty', async () => new Uint8Array()],
    ['not protected', async () => serialize(makeSession('a'))],
    ['another record', () => secrets.protect(serialize({ access_token: 'x' }))],
    [
      'a session with an unreadable token',
      () => secrets.protect(serialize({ ...makeSession('a'), access_token: 'x' })),
    ],
  ])('a file that is %s means signed out, and is removed', async (_, makeContent) => {
    await mkdir(path.dirname(file))
    await writeFile(file, await makeContent())
    await writeFile(`${file}.12ab34cd.tmp`, 'left by a crash')
    const { manager } = startManager(neverAsked())
    await manager.loadSession()
    await manager.stop()
    expect(await manager.safeGetSession()).toBeNull()
    expect(await filesLeft()).toEqual([])
  })

  test('a file that cannot be opened before the protected storage is ready is kept for the next start', async () => {
    const first = startManager(neverAsked())
    await first.manager.setSession(makeSession('a'))
    await first.manager.stop()
    const ready = secrets
    const notReady = () => Promise.reject(new Error('locked'))
    secrets = { protect: notReady, unprotect: notReady }
    const early = startManager(neverAsked())
    await early.manager.loadSession()
    expect(await early.manager.safeGetSession()).toBeNull()
    await early.manager.stop()

    secrets = ready
    const { manager } = startManager(neverAsked())
    await manager.loadSession()
    expect((await manager.safeGetSession())?.refresh_token).toBe('refresh-a')
    await manager.stop()
  })

  test.each(['runs', 'quits'])(
    'a session that the disk has refused for a long time is saved while the hub %s',
    async (moment) => {
      // A file in place of the folder makes every write fail.
      await writeFile(path.dirname(file), '')
      const { manager } = startManager(neverAsked())
      // Resolves although the session is not stored yet.
      await manager.setSession(makeSession('a'))
      for (let attempt = 0; attempt < 10; attempt++) {
        await expect.poll(clock.pending).toBe(2)
        await clock.advance(5000)
      }
      await expect.poll(clock.pending).toBe(2)
      await rm(path.dirname(file))
      if (moment === 'runs') {
        await clock.advance(5000)
        await expect.poll(filesLeft).toEqual(['user-session'])
      }
      await manager.stop()
      if (!isWindows) expect((await stat(file)).mode & 0o777).toBe(0o600)
      const next = startManager(neverAsked())
      await next.manager.loadSession()
      expect((await next.manager.safeGetSession())?.refresh_token).toBe('refresh-a')
      await next.manager.stop()
    },
  )

  test('a hub quits even if the disk does not accept the session', async () => {
    await writeFile(path.dirname(file), '')
    const { manager } = startManager(neverAsked())
    await manager.setSession(makeSession('a'))
    await manager.stop()
    expect(clock.pending()).toBe(0)
  })

  test('a session that has expired in the meantime is refreshed at once', async () => {
    const first = startManager(neverAsked())
    await first.manager.setSession(makeSession('old'))
    await first.manager.stop()
    await clock.advance(2 * HOUR)

    const backend = makeBackend(() => Response.json(makeTokens('new', HOUR)))
    const { manager } = startManager(backend)
    await manager.loadSession()
    expect((await manager.safeGetSession())?.refresh_token).toBe('refresh-new')
    expect(backend.refreshes).toMatchObject([{ form: 'grant_type=refresh_token&refresh_token=refresh-old' }])
    await manager.stop()
  })
})

describe('refreshing', () => {
  test('starts three minutes before the expiry, and is shared by all callers', async () => {
    const answer = Promise.withResolvers<Response>()
    const backend = makeBackend(() => answer.promise)
    const { manager, heard } = startManager(backend)
    await manager.setSession(makeSession('old'))
    await clock.advance(57 * MINUTE)
    expect(backend.refreshes).toEqual([])
    await clock.advance(30_000)
    const result = manager.refreshSession()
    const waiting = manager.safeGetSession()
    answer.resolve(Response.json(makeTokens('new', HOUR)))
    expect(await result).toMatchObject({ right: { refresh_token: 'refresh-new', client_id: 'hub' } })
    expect((await waiting)?.refresh_token).toBe('refresh-new')
    expect(backend.refreshes).toHaveLength(1)
    expect(heard).toEqual(['refresh-old', 'refresh-new'])
    await manager.stop()
  })

  test.each(['before', 'during', 'after'])(
    'keeps the member in the studio to which they move %s it, and stores the new tokens',
    async (moment) => {
      const answer = Promise.withResolvers<Response>()
      const { manager } = startManager(makeBackend(() => answer.promise))
      const place = { namespace: 'elsewhere', roles: ['user'] }
      await manager.setSession(makeSession('old'))
      if (moment === 'before') await manager.moveSession(place)
      const refreshed = manager.refreshSession()
      if (moment === 'during') await manager.moveSession(place)
      answer.resolve(Response.json(makeTokens('new', HOUR)))
      await refreshed
      if (moment === 'after') await manager.moveSession(place)
      await manager.stop()

      const next = startManager(neverAsked())
      await next.manager.loadSession()
      const away = { ...place, refresh_token: 'refresh-new' }
      expect(await next.manager.safeGetSession()).toMatchObject(away)
      await next.manager.stop()
    },
  )

  test('moving to another studio does not sign a member in who has signed out', async () => {
    const { manager, heard } = startManager(makeBackend(Response.error))
    await manager.setSession(makeSession('old'))
    await manager.clearSession()
    await manager.moveSession({ namespace: 'elsewhere', roles: ['user'] })
    expect(heard).toEqual(['refresh-old', 'none'])
    await manager.stop()
  })

  test.each([
    ['refused', () => new Response('invalid_grant', { status: 400 }), 'FetchErrorWithResponse'],
    ['answered with another record', () => Response.json({ token: 1 }), 'FetchErrorDecode'],
    [
      'answered with an unreadable token',
      () => Response.json({ ...makeTokens('new', HOUR), access_token: 'x' }),
      undefined,
    ],
  ])('signs the member out when it is %s', async (_, answer, sign) => {
    const backend = makeBackend(answer)
    const { manager, heard } = startManager(backend)
    await manager.setSession(makeSession('old'))
    const result = await manager.refreshSession()
    expect(result._tag === 'Left' && result.left?.load.sign).toBe(sign)
    expect(heard).toEqual(['refresh-old', 'none', 'forced logout'])
    await manager.stop()
    expect(await filesLeft()).toEqual([])
  })

  test.each([
    ['the network', () => Promise.reject(new TypeError('fetch failed')), undefined],
    ['the rest of a response', () => new Response(new ReadableStream({ start: breakOff })), undefined],
    ['a sign-in service that is down', () => new Response('', { status: 503 }), 'refresh-old'],
    ['a sign-in service that is busy', () => new Response('', { status: 429 }), 'refresh-old'],
  ])('waits for %s, and tries again at least every ten seconds', async (_, answer, meanwhile) => {
    const backend = makeBackend(answer)
    const { manager, heard } = startManager(backend)
    await manager.setSession(makeSession('old'))
    const start = clock.now()
    void manager.refreshSession()
    const session = manager.safeGetSession()
    await clock.advance(5 * MINUTE)
    const seconds = backend.refreshes.map(({ at }) => (at - start) / 1000)
    expect(seconds.slice(0, 4)).toEqual([0, 1, 10, 19])
    expect(seconds.slice(-3)).toEqual([276, 286, 296])
    expect(heard).toEqual(['refresh-old'])

    await manager.clearSession()
    expect((await session)?.refresh_token).toBe(meanwhile)
    await manager.stop()
  })

  test('delays nobody during an outage of the sign-in service until the token has expired', async () => {
    const { manager } = startManager(makeBackend(() => new Response('', { status: 503 })))
    await manager.setSession(makeSession('old'))
    await clock.advance(59 * MINUTE)
    expect((await manager.safeGetSession())?.refresh_token).toBe('refresh-old')
    expect(await manager.refreshSession()).toMatchObject({ right: { refresh_token: 'refresh-old' } })
    await clock.advance(MINUTE)
    const late = manager.safeGetSession()
    expect((await manager.getSessionForPage())?.refresh_token).toBe('refresh-old')
    await manager.clearSession()
    expect(await late).toBeNull()
    await manager.stop()
  })

  test.each([
    ['ahead', -2 * HOUR, [0, 57]],
    ['behind', 2 * HOUR, [57]],
  ])('happens once for each token on a machine whose clock is %s', async (_, offMs, minutes) => {
    const backend = makeBackend(() => Response.json(makeTokens('new', HOUR, offMs)))
    const { manager } = startManager(backend)
    const start = clock.now()
    await manager.setSession(
      SessionHelper.intoDestructured({ ...makeTokens('old', HOUR, offMs), client_id: 'hub' })!,
    )
    await clock.advance(113 * MINUTE)
    expect(backend.refreshes.map(({ at }) => Math.floor((at - start) / MINUTE))).toEqual(minutes)
    await manager.stop()
  })
})

describe('stopping', () => {
  test('waits for the answer to a refresh, which holds the only valid tokens', async () => {
    const answer = Promise.withResolvers<Response>()
    const { manager } = startManager(makeBackend(() => answer.promise))
    await manager.setSession(makeSession('old'))
    void manager.refreshSession()
    const stopped = manager.stop()
    answer.resolve(Response.json(makeTokens('new', HOUR)))
    await stopped
    expect(clock.pending()).toBe(0)

    const next = startManager(neverAsked())
    await next.manager.loadSession()
    expect((await next.manager.safeGetSession())?.refresh_token).toBe('refresh-new')
    await next.manager.stop()
  })

  test('finishes both revocations of a sign-out, without long pauses', async () => {
    const session = makeSession('a')
    const backend = makeBackend(Response.error, () => new Response('', { status: 503 }))
    const { manager } = startManager(backend)
    await manager.setSession(session)
    await manager.clearSession()
    await clock.advance(0)
    await manager.stop()
    const tokens = backend.revocations.map(({ form }) => form.slice('token='.length))
    expect(tokens).toEqual(['refresh-a', 'refresh-a', session.access_token])
  })
})

describe('a hub that is about to be replaced', () => {
  test('waits for a running refresh, and starts no other unless the hub stays', async () => {
    const answers = [Promise.withResolvers<Response>(), Promise.withResolvers<Response>()]
    const backend = makeBackend(() => answers[backend.refreshes.length - 1]!.promise)
    const { manager } = startManager(backend)
    await manager.setSession(makeSession('old'))
    void manager.refreshSession()
    const held = manager.holdRefresh()
    answers[0]!.resolve(Response.json(makeTokens('new', HOUR)))
    const letGo = await held
    const isNew = { refresh_token: 'refresh-new' }
    expect(await manager.safeGetSession()).toMatchObject(isNew)
    expect(await manager.refreshSession()).toMatchObject({ right: isNew })
    await clock.advance(58 * MINUTE)
    expect(backend.refreshes).toHaveLength(1)

    letGo()
    await clock.advance(10_000)
    expect(backend.refreshes).toHaveLength(2)
    answers[1]!.resolve(Response.json(makeTokens('newest', HOUR)))
    await manager.stop()
  })

  test.each([
    ['without a network', () => Promise.reject(new TypeError('fetch failed')), 0, 2],
    ['after eight seconds without an answer', () => new Promise<never>(() => {}), 8000, 1],
  ])('stops waiting %s, and refreshes again if the hub stays', async (_, answer, waitMs, requests) => {
    const backend = makeBackend(answer)
    const { manager } = startManager(backend)
    await manager.setSession(makeSession('old'))
    void manager.refreshSession()
    await clock.advance(0)
    const held = manager.holdRefresh()
    await clock.advance(waitMs)
    const letGo = await held
    letGo()
    void manager.refreshSession()
    expect(backend.refreshes).toHaveLength(requests)
  })
})

describe('a refresh that ends after its session', () => {
  test.each([
    ['was renewed', () => Response.json(makeTokens('late', HOUR))],
    ['was refused', () => new Response('', { status: 400 })],
  ])('does not change a newer session: the old one %s', async (_, makeAnswer) => {
    const answer = Promise.withResolvers<Response>()
    const { manager, heard } = startManager(makeBackend(() => answer.promise))
    await manager.setSession(makeSession('old'))
    const result = manager.refreshSession()
    await manager.setSession(makeSession('newer'))
    expect(await result).toMatchObject({ right: { refresh_token: 'refresh-newer' } })
    answer.resolve(makeAnswer())
    await clock.advance(0)
    expect(heard).toEqual(['refresh-old', 'refresh-newer'])
    await manager.stop()
  })

  test('does not sign the member in again, and its tokens are revoked as well', async () => {
    const answer = Promise.withResolvers<Response>()
    const backend = makeBackend(() => answer.promise)
    const { manager, heard } = startManager(backend)
    await manager.setSession(makeSession('old'))
    const result = manager.refreshSession()
    await manager.clearSession()
    expect(await result).toEqual({ _tag: 'Left', left: null })
    answer.resolve(Response.json(makeTokens('late', HOUR)))
    await clock.advance(0)
    expect(heard).toEqual(['refresh-old', 'none'])
    expect(backend.revocations.map(({ form }) => form)).toContain('token=refresh-late')
    await manager.stop()
    expect(await filesLeft()).toEqual([])
  })
})

describe('signing out', () => {
  test('revokes the refresh token, then the access token, and retries each while the server fails', async () => {
    const session = makeSession('a')
    const backend = makeBackend(Response.error, () => new Response('', { status: 503 }))
    const { manager } = startManager(backend)
    await manager.setSession(session)
    const start = clock.now()
    await manager.clearSession()
    await clock.advance(MINUTE)
    const ofRefreshToken = backend.revocations.slice(0, 5)
    expect(ofRefreshToken.map(({ at }) => at - start)).toEqual([0, 500, 9500, 19_500, 31_500])
    expect(new Set(ofRefreshToken.map(({ form }) => form))).toEqual(new Set(['token=refresh-a']))
    expect(backend.revocations[5]?.form).toBe(`token=${session.access_token}`)
    await manager.stop()
  })

  test('does not store the tokens again when a failed write is retried', async () => {
    // A file in place of the folder makes every write fail.
    await writeFile(path.dirname(file), '')
    const { manager } = startManager(neverAsked())
    const set = manager.setSession(makeSession('a'))
    await clock.advance(2000)
    await manager.clearSession()
    await set
    await rm(path.dirname(file))
    await clock.advance(MINUTE)
    await manager.stop()
    expect(await filesLeft()).toEqual([])
  })
})

test('a session with an unreadable token is rejected, and the member stays signed in', async () => {
  const { manager, heard } = startManager(neverAsked())
  await manager.setSession(makeSession('a'))
  await expect(manager.setSession({ ...makeSession('b'), access_token: 'x' })).rejects.toThrow(
    'cannot be read',
  )
  expect(heard).toEqual(['refresh-a'])
  await manager.stop()
})

test('without protected storage the session is kept in memory, and signing in does not wait', async () => {
  secrets = { ...secrets, protect: () => Promise.reject(new Error('no keyring')) }
  const { manager } = startManager(neverAsked())
  await manager.setSession(makeSession('a'))
  expect(await manager.safeGetSession()).not.toBeNull()
  expect(await filesLeft()).toEqual([])
  await manager.stop()
})
