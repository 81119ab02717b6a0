/**
 * Makes the smart-build installer a feature of the hub: collects what it needs from other features, and connects it to
 * the pages.
 */
import type { Clock } from '../../shared/core/clock.ts'
import { right } from '../../shared/core/result.ts'
import { intoAPIParamURLs } from '../../shared/frame/app-vars.ts'
import { SmartBuildChannels } from '../../shared/installers/smart-build-channels.ts'
import type { MainBridge } from '../bridge/bridge.ts'
import { folderFinder, installationDirectories, usedFolders } from '../build-downloader/folders/folders.ts'
import { heldBuilds } from '../build-downloader/held-builds/held-builds.ts'
import { controlBindings, DownloadManagerPathsHelper } from '../build-downloader/stores/stores.ts'
import { dataDirPaths } from '../frame/data-folders/data-dir-paths.ts'
import { service } from '../frame/hub.ts'
import type { Feature, Hub } from '../frame/hub.ts'
import { stateManager } from '../frame/named-states/named-states.ts'
import { desktopNotification } from '../frame/notifications/notifications.ts'
import { sessionManager } from '../frame/session/session.ts'
import { runningWork } from '../frame/window/running-work.ts'
import { makeSpawner } from '../processes/spawner.ts'
import { makeSmartBuildManager } from './manager/manager.ts'
import type { SmartBuildManager } from './manager/manager.ts'
import { makeSmartBuildPublishers } from './manager/publishers.ts'
import type { SmartBuildManagerOptions } from './manager/state.ts'
import { smartBuildControlBindings } from './stores/control-bindings.ts'
import { LocalCacheDirPathsHelper } from './stores/local-cache-directory.ts'
import { operationDiagnostics } from './stores/operation-diagnostics.ts'
import { makeToolBindings } from './tool/tool.ts'

export type { SmartBuildManager } from './manager/manager.ts'

export const smartBuildManager = service<SmartBuildManager>('smart-build manager')

function gatherOptions(hub: Hub): SmartBuildManagerOptions {
  const { appVars, machine } = hub
  const { clock, platform } = machine
  const session = hub.use(sessionManager)
  const dataDirs = hub.use(dataDirPaths)
  return {
    clock,
    platform,
    isVerbose: Boolean(appVars.vars.DIRECTIVE_ENABLE_VERBOSE_LOGGING),
    smartBuildControlBindingMap: hub.use(smartBuildControlBindings),
    controlBindingMap: hub.use(controlBindings),
    smartBuildOperationDiagnosticMap: hub.use(operationDiagnostics),
    libsBindingsStore: makeToolBindings(hub.libs),
    apiParamUnauthorized: { urls: intoAPIParamURLs(appVars) },
    asyncSessionGet: session.safeGetSession,
    onUnauthorized: session.refreshSession,
    localCacheDir: LocalCacheDirPathsHelper.make(dataDirs, DownloadManagerPathsHelper.make(dataDirs)),
    desktopNotification: hub.use(desktopNotification),
    stateManager: hub.use(stateManager),
    downloadInstallationDirectories: hub.use(installationDirectories),
    usedFolders: hub.use(usedFolders),
    findFolder: hub.use(folderFinder),
    heldBuilds: hub.use(heldBuilds),
    machine,
    spawner: makeSpawner({ platform, onStop: hub.onStop }),
  }
}

export function makeSmartBuildManagerMainIpc(
  bridge: MainBridge,
  manager: SmartBuildManager,
  clock: Clock,
): void {
  const nothing = () => null
  bridge.bindEndpoints(SmartBuildChannels, {
    makeDownloadState: manager.makeDownloadState,
    isBuildRunning: manager.isBuildRunning,
    isProcessRunning: manager.isProcessRunning,
    addDownloadJob: (job) => (manager.addDownloadJob(job), null),
    checkIsAvailableDiskSpace: async (request) => right(await manager.checkIsAvailableDiskSpace(request)),
    getPredownloadInfo: manager.getPreDownloadInfo,
    addUpdateDownloadJob: manager.addUpdateDownloadJob,
    addRepairJob: (controlId) => (manager.addRepairJob(controlId), null),
    addVerifyJob: (controlId) => (manager.addVerifyJob(controlId), null),
    execute: manager.execute,
    abortExecution: manager.abortExecution,
    renameFolder: manager.renameFolder,
    uninstall: manager.uninstall,
    cancelProgress: manager.cancelProgress,
    getLocalCacheDirectory: manager.getLocalCacheDirectory,
    getSizeLocalCacheDirectory: manager.getSizeLocalCacheDirectory,
    clearLocalCacheDirectory: manager.clearLocalCacheDirectory,
    changeLocalCacheDirectory: manager.changeLocalCacheDirectory,
    generateControlId: manager.generateControlId,
    initiateMaximumSchedulerManagement: () => manager.initiateMaximumSchedulerManagement().then(nothing),
    stopMaximumSchedulerManagement: () => (manager.stopMaximumSchedulerManagement(), null),
    getActiveDiagnostic: manager.getActiveDiagnostic,
  })
  makeSmartBuildPublishers(bridge, manager.state, clock)
}

export const smartBuildFeature: Feature = {
  name: 'smart-build manager',
  channels: [SmartBuildChannels],
  async start(hub) {
    const manager = hub.provide(smartBuildManager, await makeSmartBuildManager(gatherOptions(hub)))
    const { downloadSimpleMap, stagingMap } = manager.state
    hub.use(runningWork).add(() => downloadSimpleMap.mapLock.size + stagingMap.mapLock.size > 0)
    hub.onStop(manager.stop)
    makeSmartBuildManagerMainIpc(hub.bridge, manager, hub.machine.clock)
  },
}
