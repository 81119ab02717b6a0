/** Uploads as a feature of the hub. */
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

/** A page that has crashed has no last word. */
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
      // A tool that does not end in time must not leave the token behind.
      await Promise.all([manager.stop(), removeBearerTokenFiles(userDataDir)])
    })
    // Otherwise the track would deliver half a build until the next start.
    hub.onStop(manager.allLeft, { patienceMs: PAGE_PATIENCE_MS })
    makeCommonUploadManagerMainIpc(hub.bridge, manager)
  },
}
