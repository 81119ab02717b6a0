/**
 * A game studio's backend on this machine, for `npm start`, the tests and the benchmarks. It has the same paths,
 * status codes, bodies and errors as the real one. Its data comes from a "world" that a few readable lines create.
 *
 *   const studio = await startStudio()
 *   const ada = studio.world.member('Ada Brandt', 'admin')
 *   const build = studio.world.game('Comet').version('1.0').build({ platform: 'windows', files: 3 })
 *   const session = studio.signIn(ada)
 *   studio.faults.next('GET /storage/*', { status: 503 })
 *   …
 *   await studio.stop()
 *
 * To change something while a page is open:
 *
 *   studio.faults.next('POST *', { status: 500 })           // the next call fails
 *   studio.faults.every('GET /channel/*', { delayMs: 800 }) // these calls are slow
 *   studio.dropEventSockets()                               // the backend restarts
 *   const nightly = comet.channel('Nightly', { public: false })
 *   const track = nightly.track('Desktop', build)
 *   nightly.admit(luis).subscribe(luis).invite(mina)        // members join the channel
 *   nightly.revoke(luis)                                    // Luis loses access, and his hub removes the builds
 *   track.add(hotfix)                                       // the track gets a new head
 *   publishEvent(studio.world, 'crash-limit-reached', { payload: { refresh_at } })
 *
 * To add a service, write it in a new file in `services/` and add it to `services/services.ts`:
 *
 *   export const notes = defineService('notes', {
 *     'GET /notes/namespaces/{namespace}/games/{gameId}': (call) => cutPage(call, notesOf(call.world)),
 *     'POST /notes/namespaces/{namespace}/games/{gameId}': onlyFor(['admin'], (call) => {
 *       const note = { id: call.world.newId('note'), ...bodyOf(call, NewNoteCodec) }
 *       notesOf(call.world).push(note)
 *       return note
 *     }),
 *     'GET /notes/terms': openly(() => ({ content: 'Be kind.' })),
 *   })
 *   export const notesOf = perWorld((world) => [] as Note[])
 *
 * `perWorld` creates the service's own data, and tests change it through the same function. Data that several services
 * share (members, games, builds, channels) is in the world's tables, in the backend's own format. A handler returns
 * JSON, or nothing for a 204. `refuse`, `existing` and `bodyOf` reply with the backend's errors.
 */
import { createServer } from 'node:http'
import type { AddressInfo } from 'node:net'

import { buildSettings } from '../shared/build-settings.ts'
import type { Clock } from '../shared/core/clock.ts'
import type { APIParam } from '../shared/request/api-param.ts'
import type { Backend } from './http/backend.ts'
import { makeFaults } from './http/faults.ts'
import type { Faults } from './http/faults.ts'
import { makeRouter } from './http/router.ts'
import { makeRequestListener } from './http/server.ts'
import type { LoggedRequest } from './http/server.ts'
import { makeStorage } from './http/storage.ts'
import { openEventSocket } from './services/event-socket.ts'
import { services } from './services/services.ts'
import type { Member } from './world/rows.ts'
import { hubClientId, issueSession } from './world/sessions.ts'
import type { SampleSession } from './world/sessions.ts'
import { makeWorld } from './world/make-world.ts'
import type { World } from './world/world.ts'

export type { SampleBuild } from './world/builders.ts'
export type { LoggedRequest, SampleSession, World }

export interface StudioOptions {
  /** 0 means any free port. */
  port?: number
  /** Determines ids, tokens and file contents. */
  seed?: string
  clock?: Clock
  fill?: (world: World) => void
  /** Turn this off for long runs and benchmarks, because the log of requests would only grow. */
  keepsRequests?: boolean
}

export interface Studio extends Backend {
  wsUrl: string
  /** The build settings with which a hub uses this studio. */
  hubVars: Record<'NIMBREL_BASE_URL' | 'NIMBREL_WS_URL' | 'CORVANE_CDN_URL' | 'SELF_UPDATE_URL', string>
  /** A URL that works like a blocks cache on the local network. */
  blocksCacheUrl: string
  /** All requests so far, oldest first. */
  requests: LoggedRequest[]
  faults: Faults
  /** Returns a session like the sign-in does. By default for the first member. */
  signIn(member?: Member): SampleSession & { client_id: string }
  /** The settings with which the typed clients call this studio as a member, by default as the first one. */
  apiParam(member?: Member): APIParam
  /** Closes all event sockets, as a restart of the backend would do. */
  dropEventSockets(): void
  stop(): Promise<void>
}

export async function startStudio({
  port = 0,
  seed,
  clock,
  fill,
  keepsRequests = true,
}: StudioOptions = {}): Promise<Studio> {
  const world = makeWorld({ ...(seed !== undefined && { seed }), ...(clock && { clock }) })
  fill?.(world)
  const server = createServer()
  await new Promise<void>((resolve, reject) => {
    server.once('error', reject)
    server.listen(port, '127.0.0.1', resolve)
  })
  const host = `127.0.0.1:${(server.address() as AddressInfo).port}`
  const baseUrl = `http://${host}`
  const faults = makeFaults()
  const storage = makeStorage(world, baseUrl)
  const requests: LoggedRequest[] = []
  const hubVars = {
    NIMBREL_BASE_URL: baseUrl,
    NIMBREL_WS_URL: `ws://${host}`,
    CORVANE_CDN_URL: `${baseUrl}/cdn`,
    SELF_UPDATE_URL: `${baseUrl}/updates/win32-x64/revamp`,
  }
  const urls = {
    baseUrl,
    cdnBaseURL: hubVars.CORVANE_CDN_URL,
    desktopReleaseURL: hubVars.SELF_UPDATE_URL,
    sdkReleaseURL: `${hubVars.CORVANE_CDN_URL}/release.json`,
    desktopRedirectURL: buildSettings.vars['REDIRECT_URI'] ?? '',
  }
  const studio: Studio = {
    baseUrl,
    wsUrl: hubVars.NIMBREL_WS_URL,
    hubVars,
    blocksCacheUrl: `${baseUrl}/blocks-cache`,
    world,
    requests,
    faults,
    storage,
    signIn(member = world.members[0] ?? world.member('Ada Brandt', 'admin')) {
      return { ...issueSession(world, member, hubClientId), client_id: hubClientId }
    },
    apiParam: (member) => ({ urls, accessToken: studio.signIn(member).access_token }),
    dropEventSockets: () => dropSockets(),
    async stop() {
      dropSockets()
      server.closeAllConnections()
      await new Promise((resolve) => server.close(resolve))
      await storage.close()
    },
  }
  const dropSockets = openEventSocket(server, studio)
  server.on(
    'request',
    makeRequestListener({
      studio,
      find: makeRouter(services),
      takeFault: faults.take,
      log: (request) => {
        if (keepsRequests) requests.push(request)
      },
    }),
  )
  return studio
}
