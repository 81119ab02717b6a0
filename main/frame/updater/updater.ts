/** Keeps the hub itself up to date if its build has an update feed. */
import { waitAtMost } from '../../../shared/core/clock.ts'
import { SelfUpdaterChannels } from '../../../shared/frame/updater/channels.ts'
import { LatestManifestAvailable } from '../../../shared/frame/updater/manifest.ts'
import type { MainBridge } from '../../bridge/bridge.ts'
import { dataDirPaths } from '../data-folders/data-dir-paths.ts'
import type { Feature, Hub } from '../hub.ts'
import { sessionManager } from '../session/session.ts'
import { uiWrapper } from '../window/window.ts'
import { makeUpdaterCore } from './core.ts'
import { loadElectronMacUpdater } from './electron-mac-updater.ts'
import { fetchLatestManifest } from './feed.ts'
import { makeLastAttempt } from './last-attempt.ts'
import { makeMacFlow } from './mac-flow.ts'
import { SelfUpdaterPathsHelper } from './paths.ts'
import { makeSelfUpdaterWrapper } from './self-updater.ts'
import type { SelfUpdaterWrapper } from './self-updater.ts'
import { makeWindowsFlow } from './windows-flow.ts'

/** Without an updater, the same endpoints answer that there is none. */
export function makeSelfUpdaterMainIpc(bridge: MainBridge, updater: SelfUpdaterWrapper | null): void {
  bridge.bindEndpoints(SelfUpdaterChannels, {
    checkSelfUpdater: () => updater !== null,
    async fetchLatestManifest() {
      const manifest = await updater?.fetchLatestManifest()
      if (!manifest) return null
      return manifest._tag === 'Left' ? manifest.left : manifest.right
    },
    getSelfUpdaterState: () => updater?.getState() ?? null,
    checkForUpdate: async () => (await updater?.checkForUpdate()) ?? null,
    downloadUpdate: async () => (await updater?.downloadUpdate()) ?? null,
    cancelUpdate() {
      updater?.cancelUpdate()
      return null
    },
    quitAndInstall: async () => (await updater?.quitAndInstall()) ?? null,
    async relaunchApp() {
      await updater?.relaunchApp()
      return null
    },
  })
  const onStateChange = bridge.makePublisher(SelfUpdaterChannels.onStateChange)
  const onDownloadProgress = bridge.makePublisher(SelfUpdaterChannels.onDownloadProgress)
  const onError = bridge.makePublisher(SelfUpdaterChannels.onError)
  updater?.events.subscribe('stateChange', onStateChange.sendToAll)
  updater?.events.subscribe('downloadProgress', onDownloadProgress.sendToAll)
  updater?.events.subscribe('error', onError.sendToAll)
}

/** The installer soon starts the new hub, and this one must have ended by then. */
const STOP_PATIENCE_MS = 3000

/**
 * Ends all work except running games. Otherwise the tools that install and upload would keep running beside those that
 * the new hub starts for the same builds.
 */
const endWork = ({ machine, stop }: Hub): Promise<unknown> =>
  waitAtMost(STOP_PATIENCE_MS, stop({ gamesPlayOn: true }), machine.clock)

function makeUpdater(hub: Hub, selfUpdateUrl: string): SelfUpdaterWrapper {
  const { appVars, machine, shell } = hub
  const ui = hub.use(uiWrapper)
  const core = makeUpdaterCore()
  const paths = SelfUpdaterPathsHelper.make(hub.use(dataDirPaths))
  const common = { core, appVars, selfUpdateUrl }
  const flow =
    machine.platform === 'darwin'
      ? makeMacFlow({ ...common, loadMacUpdater: loadElectronMacUpdater })
      : makeWindowsFlow({
          ...common,
          ...machine,
          paths,
          isWindowVisible: () => ui.window?.state().visible ?? false,
          holdRefresh: () => hub.use(sessionManager).holdRefresh(),
          async endHub() {
            await endWork(hub)
            return shell.exit(0)
          },
        })
  return makeSelfUpdaterWrapper({
    core,
    flow,
    mayQuit: hub.mayQuit,
    lastAttempt: makeLastAttempt(paths.lastAttempt),
    mode: LatestManifestAvailable.modeFromString(appVars.vars.NIMBREL_SELF_UPDATE_MECHANISM),
    fetchLatestManifest: () => fetchLatestManifest(selfUpdateUrl, machine),
    async relaunchApp() {
      // A restart ends uploads and deploys as a quit does.
      if (await hub.mayQuit()) await hub.restart()
    },
  })
}

export const selfUpdaterFeature: Feature = {
  name: 'self-updater',
  channels: [SelfUpdaterChannels],
  start(hub) {
    const { SELF_UPDATE_URL } = hub.appVars.vars
    makeSelfUpdaterMainIpc(hub.bridge, SELF_UPDATE_URL ? makeUpdater(hub, SELF_UPDATE_URL) : null)
  },
}
