/** Makes uploads a feature of the hub. */
import { intoAPIParamURLs } from '../../../shared/frame/app-vars.ts'
import { CommonUploadManagerChannels } from '../../../shared/installers/upload-channels.ts'
import type { MainBridge } from '../../bridge/bridge.ts'
import { logPlace } from '../../frame/logs/log-place.ts'
import type { Feature } from '../../frame/hub.ts'
import { sessionManager } from '../../frame/session/session.ts'
import { runningWork } from '../../frame/window/window.ts'
import { makeToolBindings } from '../tool/tool.ts'
import { removeBearerTokenFiles } from './bearer-file.ts'
import { makeCommonUploadManager } from './upload-manager.ts'
import type { CommonUploadManager } from './upload-manager.ts'

export function makeCommonUploadManagerMainIpc(bridge: MainBridge, manager: CommonUploadManager): void {
  const out = bridge.makePublisher(CommonUploadManagerChannels.out)
  const err = bridge.makePublisher(CommonUploadManagerChannels.err)
  manager.events.subscribe('out', out.sendToAll)
  manager.events.subscribe('err', err.sendToAll)
  const { utils } = manager
  bridge.bindEndpoints(CommonUploadManagerChannels, {
    upload: manager.upload,
    awaitOn: manager.awaitOn,
    getProgress: manager.getProgress,
    cancelUpload: (id) => (manager.cancel(id), null),
    leaveUpload: (id) => (manager.leave(id), null),
    initiateQueryPlatformHints: utils.initiateQueryPlatformHint,
    grabQueryPlatformHints: utils.grabQueryPlatformHint,
    cancelQueryPlatformHint: (id) => (utils.cancelQueryPlatformHint(id), null),
    isPlatformEntryPointExist: utils.isPlatformEntryPointExist,
  })
}

/** How long the hub waits for its page when it quits. A crashed page never finishes. */
const PAGE_PATIENCE_MS = 5000

export const uploadFeature: Feature = {
  name: 'upload manager',
  channels: [CommonUploadManagerChannels],
  async start(hub) {
    const { appVars, machine, userDataDir } = hub
    const session = hub.use(sessionManager)
    await removeBearerTokenFiles(userDataDir)
    const manager = makeCommonUploadManager({
      clock: machine.clock,
      userDataDir,
      logDir: hub.use(logPlace).folder,
      apiParamUnauthorized: { urls: intoAPIParamURLs(appVars) },
      libsBindingsStore: makeToolBindings(hub.libs),
      asyncSessionGet: session.safeGetSession,
    })
    session.events.subscribe('sessionChange', (current) => {
      if (!current) manager.cancelAll()
    })
    hub.use(runningWork).add(manager.isAnyRunning, 'The upload of your build will be cancelled.')
    hub.onStop(async () => {
      // The token must be removed even if a tool does not end in time.
      await Promise.all([manager.stop(), removeBearerTokenFiles(userDataDir)])
    })
    // The page first has to clean up after cancelled uploads. Otherwise, the track would deliver an incomplete build
    // until the next start.
    hub.onStop(manager.allLeft, { patienceMs: PAGE_PATIENCE_MS })
    makeCommonUploadManagerMainIpc(hub.bridge, manager)
  },
}
