/*
 * Starts a sample studio on a local port before each test and talks to it through plain HTTP
 * requests, the typed build-info clients and WebSockets. A test usually sets up its data directly
 * in `studio.world`, then compares what comes back over the network with that data. Requests made
 * without a session act as the world's first member, and expiry and delays depend on a clock that
 * the test moves by hand. Signed file URLs come from a client call that needs a session, while the
 * URLs themselves are fetched without one.
 */
import { createHash } from 'node:crypto'
import { once } from 'node:events'

import { afterEach, beforeEach, describe, expect, test } from 'vitest'
import { WebSocket } from 'ws'

import * as buildInfo from '../shared/api/build-info/operations.ts'
import { rightOrNull } from '../shared/core/result.ts'
import { manualClock } from '../test/clock.ts'
import type { ManualClock } from '../test/clock.ts'
import { changed, readAll } from './content/content.ts'
import { startStudio } from './studio.ts'
import type { SampleBuild, SampleSession, Studio } from './studio.ts'
import { publishEvent } from './world/events.ts'
import { makeWorld } from './world/make-world.ts'
import { renewSampleSession } from './world/sessions.ts'

const namespace = 'northlight'
const sha256 = (data: string | Uint8Array) => createHash('sha256').update(data).digest('hex')
const bytesOf = async (response: Response) => Buffer.from(await response.arrayBuffer())

let clock: ManualClock
let studio: Studio

beforeEach(async () => {
  // The studio gets this same clock, so a token or signed URL expires when a test advances it, not
  // after real waiting.
  clock = manualClock()
  studio = await startStudio({ clock })
  // Must be the first member: `signIn()` without an argument takes `members[0]`, and several tests
  // read that entry too.
  studio.world.member('Ada Brandt', 'admin')
})
afterEach(() => studio.stop())

/**
 * The default session is created anew for each call, so two calls without a session use separate
 * sign-ins. A body is sent whenever it is not undefined, so falsy values such as 0 or null still
 * reach the server as JSON.
 */
const call = (path: string, { session = studio.signIn(), method = 'GET', body }: CallOptions = {}) =>
  fetch(studio.baseUrl + path, {
    method,
    headers: { authorization: `Bearer ${session.access_token}`, 'content-type': 'application/json' },
    ...(body !== undefined && { body: JSON.stringify(body) }),
  })
interface CallOptions {
  /**
   * Only the access token is needed, which lets a test pass a made-up one such as 'a.b.c'.
   */
  session?: Pick<SampleSession, 'access_token'>
  method?: string
  body?: unknown
}

/** The signed URL of one of the build's files. */
async function addressOf(build: SampleBuild, at = 0): Promise<string> {
  // `at` counts in the order in which the build's files were given. A build without files fails
  // here.
  const uuid = build.content.files[at]!.uuid
  // Asks for one existing block and one unknown id, so each use also proves that unknown ids are
  // left out of the reply instead of failing the whole request.
  const reply = await buildInfo.generateBuildInfoBlocksDownloadURLs({
    apiParam: studio.apiParam(),
    namespace,
    buildInfoBuildId: build.content.infoId,
    blockUUIDs: [uuid, 'unknown'],
  })
  // A failed reply becomes an empty record, so the next expectation fails with a readable
  // difference instead of a TypeError.
  const urls: Record<string, string> = rightOrNull(reply)?.urls ?? {}
  expect(Object.keys(urls)).toEqual([uuid])
  return urls[uuid]!
}

describe('sign-in', () => {
  const verifier = 'a-verifier-that-only-the-hub-knows'
  // The challenge is the base64url form of the verifier's SHA-256 hash, as PKCE defines it for
  // S256. The server sees only this hash until the code is exchanged.
  const loginQuery = new URLSearchParams({
    redirect_uri: 'kelvo-hub://',
    state: 'state-1',
    code_challenge: createHash('sha256').update(verifier).digest('base64url'),
    code_challenge_method: 'S256',
  }).toString()

  // The client id travels as the Basic user name with an empty password, hence the colon at the
  // end. `fetch` sets the form content type itself because the body is a URLSearchParams.
  const post = (path: string, form: Record<string, string>, clientId: string) =>
    fetch(studio.baseUrl + path, {
      method: 'POST',
      headers: { authorization: `Basic ${btoa(`${clientId}:`)}` },
      body: new URLSearchParams(form),
    })

  /** Signs in like a member: opens the page and clicks a name. Returns the code that the hub would receive. */
  async function clickThrough(): Promise<{ code: string; clientId: string }> {
    const page = await (await fetch(`${studio.baseUrl}/login?${loginQuery}`)).text()
    // The page escapes "&" in its links as "&#38;". Without undoing that, the parameters after the
    // first would arrive under wrong names.
    const link = /href="([^"]+)">Ada Brandt/.exec(page)![1]!.replaceAll('&#38;', '&')
    // The redirect leads to the kelvo-hub: scheme, which `fetch` cannot follow, so the location is
    // read from the header instead.
    const { headers } = await fetch(studio.baseUrl + link, { redirect: 'manual' })
    const callback = new URL(headers.get('location')!)
    expect([callback.protocol, callback.searchParams.get('state')]).toEqual(['kelvo-hub:', 'state-1'])
    return {
      code: callback.searchParams.get('code')!,
      clientId: callback.searchParams.get('clientId')!,
    }
  }

  test('a code can be used once, and only with its verifier', async () => {
    const exchange = (code: string, clientId: string, code_verifier: string) =>
      post('/iam/v3/oauth/token', { grant_type: 'authorization_code', code, code_verifier }, clientId)

    // The wrong verifier gets a sign-in of its own, so the successful exchange below does not
    // depend on what a refusal does to a code.
    const stolen = await clickThrough()
    const refusal = await exchange(stolen.code, stolen.clientId, 'a guess')
    expect(refusal.status).toBe(400)
    expect(await refusal.json()).toMatchObject({ error: 'invalid_grant' })

    const { code, clientId } = await clickThrough()
    const session = (await (await exchange(code, clientId, verifier)).json()) as SampleSession
    expect(session).toMatchObject({ namespace, user_id: studio.world.members[0]!.userId })
    // Code, client and verifier are the same as in the exchange that just succeeded, so only the
    // reuse can explain the refusal.
    expect((await exchange(code, clientId, verifier)).status).toBe(400)
  })

  test('codes are never sent to another address', async () => {
    // The replacement has to match the percent-encoded form, because `loginQuery` is already a
    // query string.
    const query = loginQuery.replace('kelvo-hub%3A%2F%2F', 'https%3A%2F%2Felsewhere.example')
    const userId = studio.world.members[0]!.userId
    // Goes straight to the link behind a member's name, so this step must check the address even
    // if the login page was never opened.
    expect((await fetch(`${studio.baseUrl}/login/as/${userId}?${query}`)).status).toBe(400)
  })

  test('a refresh token can be used once; expired and revoked access tokens are rejected', async () => {
    const path = `/cdn/config/namespaces/${namespace}/config`
    const session = studio.signIn()
    expect((await call(path, { session })).status).toBe(200)
    // One hour in milliseconds. The access token is already rejected at exactly this moment.
    await clock.advance(3_600_000)
    expect((await call(path, { session })).status).toBe(401)

    // Sends the first session's refresh token each time, so the second call is a reuse even though
    // a newer token exists by then.
    const refresh = () =>
      post(
        '/iam/v3/oauth/token',
        { grant_type: 'refresh_token', refresh_token: session.refresh_token },
        session.client_id,
      )
    // The clock has already passed the end of the access token, so this also shows that the
    // refresh token outlives it.
    const renewed = (await (await refresh()).json()) as SampleSession
    expect((await call(path, { session: renewed })).status).toBe(200)
    expect((await refresh()).status).toBe(400)

    // A hub that is restarted together with a new sample studio can keep its session.
    const next = makeWorld({ clock })
    // The new world uses the same default seed and the same member, which is why the old token can
    // lead to the same user id there.
    next.member('Ada Brandt', 'admin')
    // An access token is not accepted in place of a refresh token, although both belong to the
    // same session.
    expect(renewSampleSession(next, renewed.access_token, session.client_id)).toBeNull()
    expect(renewSampleSession(next, renewed.refresh_token, session.client_id)?.user_id).toBe(session.user_id)

    // The clock has not moved since the renewal, so the 401 that follows comes from the revocation
    // and not from expiry.
    await post('/iam/v3/oauth/revoke', { token: renewed.access_token }, session.client_id)
    expect((await call(path, { session: renewed })).status).toBe(401)
  })
})

test('errors have the status and the error code of the real backend', async () => {
  const { world } = studio
  const guest = studio.signIn(world.member('Petra Novak', 'guest'))
  const build = world.game('Comet').build()
  const launchArguments = `/buildinfo/admin/namespaces/${namespace}/v2/builds/${build.id}`
  // Each case holds a path, the call's options, the HTTP status and the error code in the body. In
  // order: an invalid token, a foreign namespace, a guest who tries to edit, a number where text
  // is expected, and a build id made unknown by an extra 0.
  const cases: [string, CallOptions, number, number][] = [
    [`${launchArguments}/launchargument`, { session: { access_token: 'a.b.c' } }, 401, 20001],
    [`${launchArguments}/launchargument`.replace(namespace, 'elsewhere'), {}, 403, 20013],
    [launchArguments, { method: 'PATCH', body: { launchArguments: '' }, session: guest }, 403, 20013],
    [launchArguments, { method: 'PATCH', body: { launchArguments: 5 } }, 400, 20002],
    [`${launchArguments}0/launchargument`, {}, 404, 20029],
  ]
  for (const [path, options, status, errorCode] of cases) {
    const reply = await call(path, options)
    expect([reply.status, await reply.json()]).toMatchObject([status, { errorCode }])
  }
})

describe('plain builds', () => {
  test('a manifest has the right size and checksum for every file', async () => {
    // Text is stored as it stands, so 'MZ' has 2 bytes, while a number asks for that many
    // generated bytes. Together that makes the 300,002 expected below.
    const build = studio.world
      .game('Comet')
      .build({ files: { 'Comet.exe': 'MZ', 'Data/World.pak': 300_000 } })
    const fetchOptions = { apiParam: studio.apiParam(), namespace, appId: build.content.gameId }
    const basic = rightOrNull(
      await buildInfo.fetchBasicBuildInfoManifestByAppIdAndVersion({ ...fetchOptions, version: build.id }),
    )!
    expect(basic.appSize).toBe(300_002)
    // The first request named the build by its id and this one uses the display version, so both
    // forms have to find the same build.
    const manifest = rightOrNull(
      await buildInfo.fetchBuildInfoManifest({ ...fetchOptions, version: basic.displayVersion }),
    )!
    expect(manifest.files.map((file) => [file.path, file.filesize])).toEqual([
      ['Comet.exe', 2],
      ['Data/World.pak', 300_000],
    ])
    const bytes = await bytesOf(await fetch(await addressOf(build, 1)))
    expect(sha256(bytes)).toBe(manifest.files[1]!.checksum)

    const control = (manifest.files[1] as { zsyncFile: { uuid: string } }).zsyncFile
    const sums = (await (await fetch(new URL(control.uuid, manifest.baseUrls[0]))).json()) as {
      strong: string[]
    }
    // Blocks have 65,536 bytes, so four full ones cover 262,144 and block 4 is the last with the
    // remaining 37,856. Its sum covers just those bytes, without padding, and keeps the first 32
    // hex digits of the SHA-256.
    expect(sums.strong[4]).toBe(sha256(bytes.subarray(4 * 65_536)).slice(0, 32))
    // The address that the manifest gives for the file itself is refused. The bytes need a signed
    // URL like the one from `addressOf`.
    expect((await fetch(new URL(manifest.files[1]!.uuid, manifest.baseUrls[0]))).status).toBe(403)
  })

  test('signed URLs serve ranges and lengths, and expire', async () => {
    const build = studio.world.game('Comet').build({ files: { 'a.txt': '0123456789' } })
    const address = await addressOf(build)
    // The file has 10 bytes, at positions 0 to 9. 'bytes=-3' means the last three, so 7 to 9, and
    // an end of 99 is cut to 9. A start at 10 lies behind the last byte and gives 416. Several
    // ranges at once are answered with the whole file and no content-range.
    const cases: [string, number, string, string | null][] = [
      ['bytes=2-4', 206, '234', 'bytes 2-4/10'],
      ['bytes=8-', 206, '89', 'bytes 8-9/10'],
      ['bytes=-3', 206, '789', 'bytes 7-9/10'],
      ['bytes=5-99', 206, '56789', 'bytes 5-9/10'],
      ['bytes=10-12', 416, '', 'bytes */10'],
      ['bytes=0-1,4-5', 200, '0123456789', null],
    ]
    for (const [range, status, body, contentRange] of cases) {
      const reply = await fetch(address, { headers: { range } })
      expect([reply.status, await reply.text(), reply.headers.get('content-range')]).toEqual([
        status,
        body,
        contentRange,
      ])
    }
    const head = await fetch(address, { method: 'HEAD' })
    expect(head.headers.get('content-length')).toBe('10')

    // Ends the addresses handed out so far without moving the clock. A new one is needed for the
    // checks below.
    studio.storage.expireAddresses()
    expect((await fetch(address)).status).toBe(403)
    const fresh = await addressOf(build)
    // The extra 0 changes the signature and leaves the rest of the URL as it was.
    expect((await fetch(fresh.replace('signature=', 'signature=0'))).status).toBe(403)
    await clock.advance(3_600_000)
    expect((await fetch(fresh)).status).toBe(403)
  })

  test('the blocks cache serves the same files under its own address', async () => {
    const address = await addressOf(studio.world.game('Comet').build({ files: { 'a.txt': 'hello' } }))
    // Only the base changes. Path and signature stay, so the cache has to accept the URL that was
    // signed for the studio.
    const cached = address.replace(studio.baseUrl, studio.blocksCacheUrl)
    // The header names the server that the cache stands in front of. Without it the same request
    // gets a 400.
    const reply = await fetch(cached, { headers: { 'x-forwarded-to': studio.baseUrl } })
    expect(await reply.text()).toBe('hello')
    expect((await fetch(cached)).status).toBe(400)
  })

  test('a diff cache lists the blocks that changed', async () => {
    const version = studio.world.game('Comet').version('1.0')
    const first = version.build({ files: { 'a.pak': 65_536 * 5 } })
    // Overwrites 9 bytes at offset 131,072, the start of block 2, and moves nothing else. One
    // changed byte range therefore makes exactly one block differ.
    const second = version.build({
      files: { 'a.pak': changed(first.files['a.pak']!, { at: 65_536 * 2, bytes: 9 }) },
    })
    const apiParam = studio.apiParam()
    const ask = { apiParam, namespace, sourceBuildId: first.id, destinationBuildId: second.id }
    // No diff exists until somebody asks for it, so the request below is what creates it.
    expect(rightOrNull(await buildInfo.fetchDiff(ask))).toBeNull()
    await buildInfo.postRequestDispatchDiffCaching({
      apiParam,
      namespace,
      buildIdRequest: {
        diffCacheRequests: [
          {
            appId: first.content.gameId,
            sourceVersion: first.id,
            destinationVersion: second.id,
            priority: true,
          },
        ],
      },
    })
    const cache = rightOrNull(await buildInfo.fetchDiff(ask))
    if (!cache || cache.inProgress) throw new Error('the diff cache is missing')
    const diff = await fetch(cache.baseUrls[0]! + cache.diffCaches[0]!.diffFile)
    // Both ends of a span are inclusive. Blocks 3 to 4 are found at byte 196,608 of the first
    // build, the same position as before, because the change kept the file's length.
    expect(await diff.json()).toMatchObject({
      missingBlockSpans: [{ StartBlock: 2, EndBlock: 2 }],
      foundBlockSpans: [
        { StartBlock: 0, EndBlock: 1, MatchOffset: 0 },
        { StartBlock: 3, EndBlock: 4, MatchOffset: 65_536 * 3 },
      ],
    })
  })
})

describe('faults', () => {
  /** The result for the client: status and body, or "broken" if the connection broke. */
  const outcome = async (address: string) => {
    // Reading the body belongs inside the try as well: a connection can break after the status
    // line has arrived.
    try {
      const reply = await fetch(address)
      return [reply.status, await reply.text()]
    } catch {
      return 'broken'
    }
  }

  test('a fault affects only the requests that match it', async () => {
    const address = await addressOf(studio.world.game('Comet').build({ files: { 'a.txt': 'hello' } }))
    // Three surplus bytes make 'hello' into 'hellosur'. Corruption damages the first byte so that
    // it is no longer valid UTF-8, and decoding shows it as U+FFFD.
    const cases = [
      [{ status: 503, body: 'busy' }, [503, 'busy']],
      [{ cutAfterBytes: 2 }, 'broken'],
      [{ drop: true }, 'broken'],
      [{ surplusBytes: 3 }, [200, 'hellosur']],
      [{ corrupt: true }, [200, '\ufffdello']],
    ] as const
    for (const [fault, expected] of cases) {
      studio.faults.next('GET /storage/*', fault)
      // This request does not match the pattern, so it must neither suffer the fault nor use it up
      // before the storage request comes.
      expect((await fetch(`${studio.baseUrl}/cdn/release.json`)).status).toBe(200)
      expect(await outcome(address)).toEqual(expected)
      // `next` applies to a single matching request, so the same address works again right away.
      expect(await outcome(address)).toEqual([200, 'hello'])
    }
  })

  test("delays follow the studio's clock, and end when the fault is removed", async () => {
    const stop = studio.faults.every('*', { delayMs: 5000 })
    let isAnswered = false
    const reply = fetch(`${studio.baseUrl}/cdn/release.json`).then(() => (isAnswered = true))
    // Waits until the server has set its timer. Advancing earlier would let the time pass before
    // the delay begins, and the reply would never come. `setImmediate` gives the network a turn in
    // each round.
    while (clock.pending() === 0) await new Promise((resolve) => setImmediate(resolve))
    await clock.advance(4999)
    expect(isAnswered).toBe(false)
    await clock.advance(1)
    await reply
    // Without this the last request would wait for a clock that nobody advances any more.
    stop()
    expect((await fetch(`${studio.baseUrl}/cdn/release.json`)).status).toBe(200)
  })
})

test('an upload becomes available only if every file has arrived undamaged', async () => {
  const build = studio.world.game('Comet').build({ smart: true, empty: true })
  const path = `/build/namespaces/${namespace}/games/${build.content.gameId}/builds/${build.id}`
  const statusText = async () => {
    const status = (await (await call(`${path}/status`)).json()) as { status_string: string }
    return status.status_string
  }
  // Always announces the size and checksum of 'hello', whatever is sent. 'jello' also has 5 bytes,
  // so only the checksum can reveal the damage.
  const upload = async (sent: string) => {
    const files = [{ path: 'bin/Comet.exe', filesize: 5, checksum: sha256('hello') }]
    const body = { entry_point: 'bin/Comet.exe', files }
    const slots = (await (await call(`${path}/uploads`, { method: 'POST', body })).json()) as {
      files: { upload_url: string }[]
    }
    expect(await statusText()).toBe('BUILD_UPLOADING')
    // Damaged bytes are accepted here too. They are judged at the commit, which returns 422 for
    // them.
    expect((await fetch(slots.files[0]!.upload_url, { method: 'PUT', body: sent })).status).toBe(200)
    return call(`${path}/uploads/commit`, { method: 'POST' })
  }
  expect(await statusText()).toBe('BUILD_NOT_READY')
  expect((await upload('jello')).status).toBe(422)
  expect(await statusText()).toBe('BUILD_UPLOAD_FAILED')
  // A failed upload does not block the build: new slots can be requested, and the state goes
  // through BUILD_UPLOADING again.
  expect((await upload('hello')).status).toBe(204)
  expect(await statusText()).toBe('BUILD_READY')

  const manifest = (await (await call(path)).json()) as { size: number; files: { id: string }[] }
  expect(manifest.size).toBe(5)
  expect(await (await call(`${path}/files/${manifest.files[0]!.id}`)).text()).toBe('hello')
  // The path would lead out of the build's folder, so the request is refused before any slot is
  // created.
  const escaping = { entry_point: '', files: [{ path: '../x', filesize: 1, checksum: '' }] }
  expect((await call(`${path}/uploads`, { method: 'POST', body: escaping })).status).toBe(400)
})

describe('event socket', () => {
  // Resolves once the handshake is done. If the server refuses it, the socket emits an error and
  // `once` rejects, which the token and origin test relies on.
  const open = async (token: string, headers = {}) => {
    const address = `${studio.wsUrl}/event/namespaces/${namespace}/ws?auth=${token}`
    const socket = new WebSocket(address, { headers })
    await once(socket, 'open')
    // Takes the next message as the answer without comparing ids, so no live event may be on its
    // way while a question is open.
    const ask = async (func: string, payload: object) => {
      socket.send(JSON.stringify({ type: 'request', id: func, func, payload }))
      return heard()
    }
    const heard = async () => {
      const [message] = (await once(socket, 'message')) as [Buffer]
      return JSON.parse(message.toString()) as { code: number; payload: { data: { id: string }[] } }
    }
    return { socket, ask, heard }
  }

  test('live events follow the subscription, and the history leaves out events that were read', async () => {
    const { world } = studio
    const { access_token: token, user_id: userId } = studio.signIn()
    const missed = publishEvent(world, 'user-invited-channel', { userId })
    const { socket, ask } = await open(token, { origin: studio.baseUrl })
    const filter = { event: ['user-invited-channel'], user_id: userId }
    expect(await ask('subscribeEvent', { filters: [{ ...filter, id: 's1' }] })).toMatchObject({ code: 200 })

    // The listener has to exist before anything is published. The two events published before
    // `live` do not match the filter; if one got through, it would arrive first and fail the
    // comparison.
    const arrived = once(socket, 'message')
    publishEvent(world, 'whats-new')
    publishEvent(world, 'user-invited-channel', { userId: 'somebody else' })
    const live = publishEvent(world, 'user-invited-channel', { userId })
    const [message] = (await arrived) as [Buffer]
    expect(JSON.parse(message.toString())).toEqual(live)

    const unread = () =>
      ask('listHistoryEvent', { limit: 999, offset: 0, user_id: userId, filters: [filter] })
    // Newest first. `missed` was published before the socket opened, so it can only be found in
    // the history.
    expect((await unread()).payload.data.map(({ id }) => id)).toEqual([live.id, missed.id])
    await ask('createEventUserStatus', { event_id: live.id, read_at: world.time(), user_id: userId })
    expect((await unread()).payload.data.map(({ id }) => id)).toEqual([missed.id])
  })

  test('an invalid request gets a 400, with its id if it has one', async () => {
    const { socket, heard } = await open(studio.signIn().access_token)
    // Maps each message to the id expected in the reply, which is empty if the message has none
    // that can be read.
    const malformed = {
      'not JSON': '',
      '{"id":"r1","func":"subscribeEvent"}': 'r1',
      '{"type":"request"}': '',
    }
    for (const [message, id] of Object.entries(malformed)) {
      socket.send(message)
      expect(await heard()).toMatchObject({ type: 'response', id, code: 400 })
    }
  })

  test('a member who loses access to a channel is told to remove its builds, and no longer sees it', async () => {
    const { world } = studio
    const luis = world.member('Luis Ferreira', 'user')
    const comet = world.game('Comet')
    const channel = comet.channel('Secret', { public: false }).admit(luis).subscribe(luis)
    const track = channel.track('Desktop', comet.build())
    const session = studio.signIn(luis)
    const { ask, heard } = await open(session.access_token)
    const filter = { event: ['user-build-deleted'], user_id: luis.userId }
    await ask('subscribeEvent', { filters: [{ ...filter, id: 's1' }] })

    // Listening starts before the revocation, because the event may be sent as soon as access
    // ends.
    const told = heard()
    channel.revoke(luis)
    expect(await told).toMatchObject({ payload: { channel_id: channel.id, track_ids: [track.id] } })
    const path = `/channel/namespaces/${namespace}/games/${comet.id}/channels`
    expect(await (await call(`${path}/me`, { session })).json()).toMatchObject({ total_data: 0 })
    expect((await call(`${path}/${channel.id}`, { session })).status).toBe(403)
  })

  test('members of other studios do not get the events', async () => {
    const { world } = studio
    world.organization('Saltmarsh Studio', 'saltmarsh')
    const tove = world.member('Tove Lind', 'admin', { namespace: 'saltmarsh' })
    const banner = publishEvent(world, 'release-banner', { namespace: 'saltmarsh' })
    const historyOf = async (member: typeof tove) => {
      const address = `${studio.wsUrl}/event/namespaces/${member.namespace}/ws`
      const socket = new WebSocket(`${address}?auth=${studio.signIn(member).access_token}`)
      await once(socket, 'open')
      // The filter names no user, so only the namespace can keep the banner away from the other
      // studio's member.
      const payload = { limit: 30, offset: 0, filters: [{ event: ['release-banner'] }] }
      socket.send(JSON.stringify({ type: 'request', id: 'r1', func: 'listHistoryEvent', payload }))
      const [answer] = (await once(socket, 'message')) as [Buffer]
      return (JSON.parse(answer.toString()) as { payload: { data: unknown[] } }).payload.data
    }
    expect(await historyOf(tove)).toEqual([banner])
    expect(await historyOf(world.members[0]!)).toEqual([])
  })

  test('rejects invalid tokens and other origins', async () => {
    // `ws` puts the status of a refused handshake into its error message, so a match on the number
    // is enough.
    await expect(open('a.b.c')).rejects.toThrow('401')
    await expect(open(studio.signIn().access_token, { origin: 'https://elsewhere.example' })).rejects.toThrow(
      '403',
    )
  })
})

test('the same seed creates the same studio', async () => {
  const again = await startStudio({ clock })
  // Repeats the step from `beforeEach`, so that both worlds go through the same history before the
  // builds are made.
  again.world.member('Ada Brandt', 'admin')
  const [one, other] = [studio, again].map(({ world }) => world.game('Comet').build({ files: 2 }))
  await again.stop()
  expect(one!.id).toBe(other!.id)
  const path = 'Content/Data001.pak'
  // Equal ids say nothing about the bytes, so the generated content is compared as well.
  expect(readAll(one!.files[path]!).equals(readAll(other!.files[path]!))).toBe(true)
})
