import { beforeEach, expect, onTestFinished, test, vi } from 'vitest'

import { createApiKey } from '../../../shared/api/config/operations.ts'
import { systemClock } from '../../../shared/core/clock.ts'
import { anything } from '../../../shared/core/codec.ts'
import { isLeft } from '../../../shared/core/result.ts'
import { intoAPIParamURLs } from '../../../shared/frame/app-vars.ts'
import { apiKeysOf } from '../../../studio/services/config.ts'
import { addGameSetup, gameSetupsOf } from '../../../studio/services/game-setups.ts'
import { tenantOf } from '../../../studio/services/tenant-manager.ts'
import type { Member } from '../../../studio/world/rows.ts'
import type { World } from '../../../studio/world/world.ts'
import { once } from '../../foundation/backend/backend.ts'
import { unsafeConsumeAppVars } from '../../foundation/bridge/app-vars.ts'
import { AppStateSessionHelper, keptByMember } from '../../foundation/state/state.ts'
import { startMainProcess } from '../../foundation/testing/main-process.ts'
import { makeMortalFetch, never } from '../../foundation/testing/mortal-fetch.ts'
import type { PageEnd } from '../../foundation/testing/mortal-fetch.ts'
import { generateGameSetupInfo, setupGameDefaultValues } from '../plan/setup-form.ts'
import type { SetupGameFormState } from '../plan/setup-form.ts'
import { makeSetupDesk } from './setup-desk.ts'

const SPEED = 500
const ANSWER_LIMIT_MS = 30_000

beforeEach(() => {
  vi.spyOn(console, 'error').mockImplementation(() => {})
  // Retries follow at once.
  const { after } = systemClock
  const hurried = (ms: number, run: () => void) => after(ms === ANSWER_LIMIT_MS ? ms : ms / SPEED, run)
  vi.spyOn(systemClock, 'after').mockImplementation(hurried)
  onTestFinished(() => void vi.restoreAllMocks())
})

const patience = { timeout: 30_000, interval: 10 }
const choose = <Value extends string>(...values: Value[]) => values.map((value) => ({ value, label: value }))

const state: SetupGameFormState = {
  ...setupGameDefaultValues,
  gameName: 'Ferrow Isle',
  platformList: choose('windows', 'ps5'),
  configurationSupport: choose('DEBUG', 'RELEASE'),
}

async function startSetups() {
  const main = await startMainProcess()
  const { world, faults } = main.studio
  const nora = world.member('Nora Quist', 'developer')
  await AppStateSessionHelper.setSession(main.makeSession(nora))
  const urls = intoAPIParamURLs(unsafeConsumeAppVars())
  const { namespace } = nora

  /** Simulates a page. Opening another one simulates a reload. */
  function openPage({ end, send }: { end?: PageEnd; send?: typeof fetch } = {}) {
    const mortal = end && makeMortalFetch(end)
    const apiAsyncParam = {
      urls,
      getSessionFn: AppStateSessionHelper.safeGetSession,
      getForUnauthorized: () => ({ urls }),
      getAbortControllerSignal: () => undefined,
      fetch: mortal?.send ?? send,
    }
    const desk = makeSetupDesk({ apiAsyncParam, userId: nora.userId, onTakenBack() {} })
    const create = async (change: Partial<SetupGameFormState> = {}) => {
      const plan = { namespace, state: { ...state, ...change } }
      const made = await desk.create(plan, ({ id: gameId, name }) =>
        once(createApiKey)({ apiAsyncParam, namespace, gameId, name }),
      )
      return isLeft(made) ? made.left : made.right
    }
    return { ...desk, create, hasEnded: mortal?.hasEnded ?? never }
  }
  const noneIsKept = () =>
    vi.waitFor(
      async () =>
        expect((await keptByMember('begun-game-setup', anything).load(nora.userId)) ?? null).toBe(null),
      patience,
    )
  /** What the studio contains now, and the state of its newest set-up. */
  const made = () => ({
    games: world.games.map(({ name }) => name),
    channels: world.channels.map(({ name }) => name),
    tracks: world.tracks.map(({ name }) => name),
    setup: gameSetupsOf(world)[0]?.state,
  })
  return { ...main, world, faults, nora, openPage, noneIsKept, made }
}

const whole = {
  games: ['Ferrow Isle'],
  channels: ['Windows', 'PlayStation 5'],
  tracks: ['DEBUG', 'RELEASE', 'DEBUG', 'RELEASE'],
  setup: 'COMPLETED',
}
const nothing = { games: [], channels: [], tracks: [] }

test('a new game gets its channels, tracks and key, and the member follows the channels', async () => {
  const { world, nora, openPage, made, noneIsKept } = await startSetups()
  expect(await openPage().create()).toMatchObject({
    newGame: { name: 'Ferrow Isle' },
    channelTrackList: [
      { channel: { name: 'Windows' }, platform: 'windows', tracks: [{ name: 'DEBUG' }, { name: 'RELEASE' }] },
      { channel: { name: 'PlayStation 5' }, platform: 'ps5' },
    ],
  })
  expect(made()).toEqual(whole)
  const [windows, , ps5] = world.tracks.map(({ platform_id }) =>
    world.platforms.find(({ id }) => id === platform_id),
  )
  expect([windows?.name, ps5?.name]).toEqual(['windows', 'ps5'])
  expect(world.subscriptions.map(({ user_id }) => user_id)).toEqual([nora.userId, nora.userId])
  expect(world.channels.every((channel) => !channel.public)).toBe(true)
  expect(world.games[0]!.game_setup_id).toBe(gameSetupsOf(world)[0]!.id)
  expect(apiKeysOf(world)).toMatchObject([{ name: 'Ferrow Isle', gameId: world.games[0]!.id }])
  const [newest] = tenantOf(world, nora.namespace).onboardingStates
  expect(newest).toMatchObject({ state_name: 'SETUP_GAME_FINISHED', is_skipped: false })
  await noneIsKept()
})

const refusal = { errorCode: 1, errorMessage: 'the studio is closed' }
const keyStays = { keys: 1 }

test.each<[string, string, object, string, { keys?: number; setup?: string | undefined }?]>([
  ['the answers', 'POST */game-setups', { status: 403, body: refusal }, 'Uknown error', { setup: undefined }],
  ['the game', 'POST */games', { status: 403, body: refusal }, 'the studio is closed'],
  [
    'the game (without an error message)',
    'POST */games',
    { status: 500, body: '' },
    'Failed to create game. Please try again.',
  ],
  ['a channel', 'POST */channels', { status: 400, body: 'no room' }, 'no room'],
  ['a track', 'POST */tracks', { status: 503, body: '' }, 'Failed to create track. Please try again.'],
  [
    'the last entry of the journal',
    'POST */onboarding-states',
    { status: 403, body: refusal },
    refusal.errorMessage,
    keyStays,
  ],
])('a set-up that fails at %s leaves no half-made game', async (_, route, fault, message, left = {}) => {
  const { world, faults, openPage, made, noneIsKept } = await startSetups()
  const page = openPage()
  const isBack = faults.every(route, fault)
  expect(await page.create()).toBe(message)
  const { keys = 0, ...setup } = left
  expect(made()).toEqual({ ...nothing, setup: 'INTEGRATION', ...setup })
  expect(apiKeysOf(world)).toHaveLength(keys)
  await noneIsKept()
  isBack()
  expect(await page.create()).toMatchObject({ newGame: { name: 'Ferrow Isle' } })
  expect(made()).toEqual(whole)
})

test('a set-up continues even if the API key and the subscriptions are refused', async () => {
  const { faults, openPage, made } = await startSetups()
  faults.every('POST */apikeys', { status: 500 })
  faults.every('POST */subscribe', { status: 403 })
  expect(await openPage().create()).toMatchObject({ newGame: { name: 'Ferrow Isle' } })
  expect(made()).toEqual(whole)
})

test('nothing is created if the platforms cannot be read or no longer exist', async () => {
  const { studio, faults, openPage, made } = await startSetups()
  const isMade = ({ method }: { method: string }) => method === 'POST'
  const page = openPage()
  const isBack = faults.every('GET */platforms', { status: 403, body: '' })
  expect(await page.create()).toBe('The list of platforms could not be read. Please try again.')
  isBack()
  expect(await page.create({ platformList: choose('windows', 'dreamstation') })).toMatch(
    /^Your studio no longer has this platform: dreamstation\./i,
  )
  expect(studio.requests.filter(isMade)).toEqual([])
  faults.next('GET */platforms', { status: 503 })
  expect(await page.create()).toMatchObject({ newGame: { name: 'Ferrow Isle' } })
  expect(made()).toEqual(whole)
})

test('nothing is created for a member who was signed out meanwhile', async () => {
  const { world, openPage, makeSession, made } = await startSetups()
  await AppStateSessionHelper.setSession(makeSession(world.member('Luis Ferreira', 'admin')))
  expect(await openPage().create()).toBe('Failed to save game setup')
  expect(made()).toEqual({ ...nothing, setup: undefined })
})

/**
 * Runs the set-up once for each of its requests and loses the answer to that one, whether or not the request has
 * reached the studio.
 */
test.each([
  ['fails at any moment', Infinity],
  ['loses any single request', 1],
])('with a network that %s, a game is created only once', async (_, lostRequests) => {
  const { world, openPage, made, noneIsKept } = await startSetups()

  async function lose(atRequest: number, isSent: boolean): Promise<boolean> {
    let requests = 0
    let isBack = false
    const isLost = () => !isBack && requests >= atRequest && requests < atRequest + lostRequests
    const send: typeof fetch = async (address, options) => {
      requests++
      if (!isLost()) return fetch(address, options)
      if (isSent && requests === atRequest) await fetch(address, options)
      throw new TypeError('Failed to fetch')
    }
    const page = openPage({ send })
    const first = await page.create()
    isBack = true
    if (typeof first === 'string') await page.create()
    expect([atRequest, isSent, made()]).toEqual([atRequest, isSent, whole])
    await noneIsKept()
    page.stop()
    Object.assign(world, { games: [], channels: [], tracks: [], versions: [] })
    return requests >= atRequest
  }
  for (const isSent of [true, false]) {
    for (let at = 1; await lose(at, isSent); at++);
  }
})

test('a page that closes at any moment leaves either the whole game or nothing', async () => {
  const { world, openPage, made, noneIsKept } = await startSetups()
  const steps = tenantOf(world).onboardingStates

  async function cutOff(atRequest: number, isSent: boolean): Promise<boolean> {
    gameSetupsOf(world).splice(0)
    const page = openPage({ end: { atRequest, isSent } })
    const isCutOff = await Promise.race([page.hasEnded.then(() => true), page.create().then(() => false)])
    const next = openPage()
    await next.resume()
    await noneIsKept()
    const { setup } = made()
    const isFinished = steps.splice(0).some(({ state_name }) => state_name === 'SETUP_GAME_FINISHED')
    const expected = isFinished || setup === 'COMPLETED' ? whole : { ...nothing, setup }
    expect([atRequest, isSent, made()]).toEqual([atRequest, isSent, expected])
    next.stop()
    Object.assign(world, { games: [], channels: [], tracks: [], versions: [] })
    return isCutOff
  }
  for (const isSent of [true, false]) {
    for (let at = 1; await cutOff(at, isSent); at++);
  }
})

/** A page that ends while its last track is being made. */
async function leaveHalfMade({ openPage }: Pick<Awaited<ReturnType<typeof startSetups>>, 'openPage'>) {
  const page = openPage({ end: { atRequest: 8, isSent: true } })
  void page.create()
  expect(await page.hasEnded).toMatch(/^POST .*\/tracks$/)
}

test('a half-made game is deleted, but not the answers that a colleague has saved since', async () => {
  const main = await startSetups()
  await leaveHalfMade(main)
  expect(main.made().tracks).toEqual(['DEBUG', 'RELEASE'])
  const answers = generateGameSetupInfo({ status: 'CHANNEL', state: { ...state, gameName: 'Tidewalker' } })
  addGameSetup(main.world, answers)
  await main.openPage().resume()
  await main.noneIsKept()
  expect(main.made()).toEqual({ ...nothing, setup: 'CHANNEL' })
})

test('a half-made game is deleted although everybody follows its default channel', async () => {
  const main = await startSetups()
  await leaveHalfMade(main)
  const everybody = main.world.game('Ferrow Isle').channel('Everybody', { is_default: true })
  everybody.subscribe(main.nora).subscribe(main.world.member('Luis Ferreira'))
  await main.openPage().resume()
  await main.noneIsKept()
  expect(main.made()).toEqual({ ...nothing, setup: 'INTEGRATION' })
})

test.each<[string, (world: World, colleague: Member) => unknown]>([
  ['a build', (world) => world.game('Ferrow Isle').build({ name: 'Theirs' })],
  ['a channel', (world) => world.game('Ferrow Isle').channel('Nightly')],
  [
    'a track in one of its channels',
    ({ tracks }) => tracks.push({ ...tracks[0]!, id: 'theirs', name: 'RETAIL' }),
  ],
  ['a second track of the same name', ({ tracks }) => tracks.push({ ...tracks.at(-1)!, id: 'theirs' })],
  [
    'a subscription to one of its channels',
    ({ channels, subscriptions }, { userId }) =>
      subscriptions.push({ channel_id: channels[0]!.id, user_id: userId }),
  ],
  [
    'access to one of its channels',
    ({ channels: [channel] }, { userId }) =>
      channel!.viewers.push({ channel_id: channel!.id, user_id: userId }),
  ],
])('a half-made game is kept if a colleague has added %s', async (_, add) => {
  const main = await startSetups()
  await leaveHalfMade(main)
  add(main.world, main.world.member('Luis Ferreira', 'admin'))
  const left = main.made()
  const page = main.openPage()
  await page.resume()
  await main.noneIsKept()
  expect(main.made()).toEqual(left)
  expect(await page.create()).toMatch(/^the game already exists\nThe half-made game stays/)

  // Then the colleague deletes it.
  Object.assign(main.world, { games: [], channels: [], tracks: [] })
  main.faults.next('POST */games', { status: 403, body: refusal })
  expect(await page.create()).toBe(refusal.errorMessage)
})

test('a set-up that a colleague finishes first stays finished', async () => {
  const { world, faults, openPage, made } = await startSetups()
  const { userId } = world.member('Luis Ferreira', 'admin')
  const saveAnswers = (status: 'INTEGRATION' | 'COMPLETED') =>
    addGameSetup(world, generateGameSetupInfo({ status, state }), { userId })
  saveAnswers('INTEGRATION').created_at = world.time(1)
  world.game('Ferrow Isle').row.game_setup_id = saveAnswers('COMPLETED').id
  for (const page of [openPage(), openPage()]) expect(await page.create()).toBe('the game already exists')
  expect(made()).toEqual({ ...nothing, games: ['Ferrow Isle'], setup: 'COMPLETED' })

  saveAnswers('COMPLETED')
  for (const status of [403, 503]) {
    faults.next('POST */game-setups', { status })
    expect(await openPage().create()).toBe('Uknown error')
  }
  expect(made().setup).toBe('COMPLETED')

  // A later set-up stays unfinished, even though a finished game has the same name.
  saveAnswers('INTEGRATION')
  expect(await openPage().create()).toBe('the game already exists')
  expect(made().setup).toBe('INTEGRATION')
})

test('members are told if the studio refuses to delete a half-made game, and a later start deletes it', async () => {
  const main = await startSetups()
  const { faults, openPage, made, noneIsKept } = main
  const mayDelete = faults.every('DELETE /profiling/namespaces/*/games/*', { status: 403 })
  const mayAdd = faults.every('POST */channels', { status: 403, body: refusal })
  const page = openPage()
  expect(await page.create()).toMatch(/^the studio is closed\nThe half-made game is still there/)
  expect(await page.create()).toMatch(/^the game already exists\nThe half-made game is still there/)
  mayAdd()
  expect(await page.create({ gameName: 'Tidewalker' })).toMatchObject({ newGame: { name: 'Tidewalker' } })
  await openPage().resume()
  expect(made().games).toEqual(['Ferrow Isle', 'Tidewalker'])
  mayDelete()
  await openPage().resume()
  await vi.waitFor(() => expect(made().games).toEqual(['Tidewalker']), patience)
  await noneIsKept()
  expect(made().setup).toBe('COMPLETED')
})

test('a half-made game is deleted only when the member who began it signs in again', async () => {
  const main = await startSetups()
  const { world, nora, openPage, makeSession, made, noneIsKept } = main
  const luis = world.member('Luis Ferreira', 'admin')
  const page = openPage({
    async send(address, options) {
      if ((address as string).endsWith('/tracks')) await AppStateSessionHelper.setSession(makeSession(luis))
      return fetch(address, options)
    },
  })
  await page.create()
  page.stop()
  expect(made()).toMatchObject({ games: ['Ferrow Isle'], tracks: ['DEBUG'] })
  await AppStateSessionHelper.setSession(makeSession(nora))
  await openPage().resume()
  await noneIsKept()
  expect(made()).toEqual({ ...nothing, setup: 'INTEGRATION' })
})
