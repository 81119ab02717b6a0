/**
 * A game studio's backend on this machine: for `npm start`, the tests and the benchmarks. It answers like the
 * real one, with the same paths, status codes, bodies and refusals, over a world made in readable lines.
 *
 *   const studio = await startStudio()
 *   const ada = studio.world.member('Ada Brandt', 'admin')
 *   const build = studio.world.game('Comet').version('1.0').build({ platform: 'windows', files: 3 })
 *   const session = studio.signIn(ada)
 *   studio.faults.next('GET /storage/*', { status: 503 })
 *   …
 *   await studio.stop()
 *
 * What can happen while a page is open:
 *
 *   studio.faults.next('POST *', { status: 500 })           // a failing call
 *   studio.faults.every('GET /channel/*', { delayMs: 800 }) // slow ones
 *   studio.dropEventSockets()                               // a backend that restarts
 *   const nightly = comet.channel('Nightly', { public: false })
 *   const track = nightly.track('Desktop', build)
 *   nightly.admit(luis).subscribe(luis).invite(mina)        // members who come …
 *   nightly.revoke(luis)                                    // … and one whose hub must remove the builds
 *   track.add(hotfix)                                       // a new head
 *   publishEvent(studio.world, 'crash-limit-reached', { payload: { refresh_at } })
 *
 * To add a service, write it into a file of its own in `services/` and name it in `services/services.ts`:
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
 * `perWorld` is the service's memory; tests fill it through the same function. What several services share
 * (members, games, builds, channels) stands in the world's tables, in the backend's own records. A handler
 * returns JSON, or nothing for a 204; `refuse`, `existing` and `bodyOf` answer with the backend's errors.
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
  /** 0 takes any free port. */
  port?: number
  /** Ids, tokens and file contents follow from it. */
  seed?: string
  clock?: Clock
  fill?: (world: World) => void
  /** For long runs and benchmarks, which would only pile up the log. */
  keepsRequests?: boolean
}

export interface Studio extends Backend {
  wsUrl: string
  /** The build settings that make a hub use this studio. */
  hubVars: Record<'NIMBREL_BASE_URL' | 'NIMBREL_WS_URL' | 'CORVANE_CDN_URL' | 'SELF_UPDATE_URL', string>
  /** An address that serves as the blocks cache of a local network. */
  blocksCacheUrl: string
  /** What has arrived, oldest first. */
  requests: LoggedRequest[]
  faults: Faults
  /** A session as the sign-in gives it. Without a member, of the first one. */
  signIn(member?: Member): SampleSession & { client_id: string }
  /** What the typed clients need to call this studio as that member, or as the first one. */
  apiParam(member?: Member): APIParam
  /** Breaks every open event socket, as a restarting backend does. */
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
