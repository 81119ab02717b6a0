/** Provides the signed-in member to the main process and to every page. */
import { intoAPIParamURLs } from '../../../shared/frame/app-vars.ts'
import type { APIAsyncParam, APIParamUnauthorized } from '../../../shared/request/api-param.ts'
import { SessionManagerChannels } from '../../../shared/session/channels.ts'
import type { MainBridge } from '../../bridge/bridge.ts'
import { dataDirPaths } from '../data-folders/data-dir-paths.ts'
import { service } from '../hub.ts'
import type { Feature } from '../hub.ts'
import { makeSessionFile, SessionPersistPathsHelper } from './session-file.ts'
import { makeSessionManager, REFRESH_PATIENCE_MS } from './session-manager.ts'
import type { SessionManager } from './session-manager.ts'

export { followMember, whenSomebodyElseComes, whenStudioChanges } from './follow-member.ts'
export type { SessionManager } from './session-manager.ts'

export const sessionManager = service<SessionManager>('session')

/** For `APIParamCall`: makes backend calls as the member who is signed in at that moment. */
export const backendAccess = service<APIAsyncParam>('backend access')

export function makeSessionManagerMainIpc(bridge: MainBridge, manager: SessionManager): void {
  bridge.bindEndpoints(SessionManagerChannels, {
    setSession: (session) => manager.setSession(session),
    async moveSession(place) {
      await manager.moveSession(place)
      return null
    },
    refreshSession: () => manager.refreshSession(),
    async clearSession() {
      await manager.clearSession()
      return null
    },
    safeGetSession: () => manager.getSessionForPage(),
  })
  const sessionChange = bridge.makePublisher(SessionManagerChannels.onSessionChange)
  const forcedLogout = bridge.makePublisher(SessionManagerChannels.onForcedLogout)
  manager.events.subscribe('sessionChange', (session) => sessionChange.sendToAll(session))
  manager.events.subscribe('forcedLogout', () => forcedLogout.sendToAll(null))
}

export const sessionFeature: Feature = {
  name: 'session',
  channels: [SessionManagerChannels],
  async start(hub) {
    const { clock, fetch } = hub.machine
    const apiParam: APIParamUnauthorized = { urls: intoAPIParamURLs(hub.appVars), fetch }
    const file = SessionPersistPathsHelper.getPersistUserSessionDataDir(hub.use(dataDirPaths))
    const manager = makeSessionManager(
      { apiParam, clock },
      makeSessionFile({ file, secrets: hub.shell.secrets, clock }),
    )
    hub.onStop(() => manager.stop(), { patienceMs: REFRESH_PATIENCE_MS })
    await manager.loadSession()
    makeSessionManagerMainIpc(hub.bridge, manager)
    hub.provide(sessionManager, manager)
    hub.provide(backendAccess, {
      ...apiParam,
      getSessionFn: manager.safeGetSession,
      getAbortControllerSignal: () => undefined,
      getForUnauthorized: () => apiParam,
    })
  },
}
