/**
 * Makes the downloader of plain builds a feature of the hub: collects what it needs from other features, and connects
 * it to the pages.
 */
import { fetchBuildInfoManifest } from '../../../shared/api/build-info/operations.ts'
import { isRecord } from '../../../shared/core/codec.ts'
import { isLeft, rightOrNull } from '../../../shared/core/result.ts'
import { intoAPIParamURLs } from '../../../shared/frame/app-vars.ts'
import { NimbrelControlBindingCriteriaCodec } from '../../../shared/installers/control-binding.ts'
import type { ControlBinding } from '../../../shared/installers/control-binding.ts'
import { DownloadManagerChannels } from '../../../shared/installers/download-manager-channels.ts'
import { APIParamCall } from '../../../shared/request/api-param-call.ts'
import { APIAsyncParam } from '../../../shared/request/api-param.ts'
import type { MainBridge } from '../../bridge/bridge.ts'
import { dataDirPaths } from '../../frame/data-folders/data-dir-paths.ts'
import { isOnlyTheHubs } from '../../frame/data-folders/own-folders.ts'
import { supportBundles } from '../../frame/diagnostics/diagnostics.ts'
import { logPlace } from '../../frame/logs/log-place.ts'
import { service } from '../../frame/hub.ts'
import type { Feature, Hub } from '../../frame/hub.ts'
import { backendAccess, sessionManager } from '../../frame/session/session.ts'
import { runningWork } from '../../frame/window/running-work.ts'
import { makeSpawner } from '../../processes/spawner.ts'
import { folderFinder, installationDirectories, usedFolders } from '../folders/folders.ts'
import { heldBuilds } from '../held-builds/held-builds.ts'
import { controlBindings } from '../stores/control-binding-map.ts'
import type { ControlBindingMap } from '../stores/control-binding-map.ts'
import { DownloadManagerPathsHelper } from '../stores/paths.ts'
import { loadSpeedLimitConfig, syncSpeedLimitConfig } from '../stores/speed-limit-config.ts'
import {
  getDifferPath,
  makeBlockFetcher,
  makeBuildInfoDifferBinding,
  makeChecksums,
  makeSpeedLimitState,
  speedLimitConfigInit,
} from '../transfer/transfer.ts'
import { makeDownloadManager } from './manager.ts'
import type { DownloadManager, DownloadManagerOptions } from './manager.ts'
import { makePublishers } from './publishers.ts'

export type { DownloadManager } from './manager.ts'

export const downloadManager = service<DownloadManager>('download manager')

/** Keeps the bindings of smart builds. Their list is not lost, and their cards show what the bindings say. */
function dropPlainBindings(bindings: ControlBindingMap): void {
  const isSmartBuild = ({ criteria: { base } }: ControlBinding) =>
    isRecord(base) && base['type'] === 'smartbuild'
  bindings.import(bindings.getAll().filter(isSmartBuild))
}

function makeManifestFetcher(hub: Hub): DownloadManagerOptions['fetchManifest'] {
  const access = APIAsyncParam.withAnswerLimit(hub.use(backendAccess), hub.machine)
  return async (controlId) => {
    const criteria = hub.use(controlBindings).getByControlId(controlId)?.criteria
    const session = await access.getSessionFn()
    if (!session || !NimbrelControlBindingCriteriaCodec.is(criteria)) return null
    const { gameId: appId, buildId: version, namespace = session.namespace } = criteria
    const build = { namespace, appId, version }
    return rightOrNull(await APIParamCall.call(access, fetchBuildInfoManifest, build))
  }
}

async function gatherOptions(hub: Hub): Promise<DownloadManagerOptions> {
  const { appVars, machine } = hub
  const { clock, fetch, platform } = machine
  const paths = DownloadManagerPathsHelper.make(hub.use(dataDirPaths))
  const session = hub.use(sessionManager)
  const speedLimitState = makeSpeedLimitState(clock)
  await speedLimitConfigInit(speedLimitState, {
    load: () => loadSpeedLimitConfig(paths),
    save: (values) => syncSpeedLimitConfig(paths, values),
  })
  return {
    paths,
    dropBindings: () => dropPlainBindings(hub.use(controlBindings)),
    heldBuilds: hub.use(heldBuilds),
    usedFolders: hub.use(usedFolders),
    findFolder: hub.use(folderFinder),
    fetchManifest: makeManifestFetcher(hub),
    isOnlyTheHubs: (folder) => isOnlyTheHubs(folder, machine),
    clock,
    fetch,
    platform,
    apiParamUnauthorized: { urls: intoAPIParamURLs(appVars), fetch },
    asyncSessionGet: session.safeGetSession,
    onUnauthorized: session.refreshSession,
    blockFetcher: makeBlockFetcher(),
    checksums: makeChecksums(),
    speedLimitState,
    // Each comparison gets its own binding, so that it can be stopped alone.
    libsBindingsStore: { cloneDiffer: () => makeBuildInfoDifferBinding([getDifferPath(hub.libs)], clock) },
    log: {
      folder: hub.use(logPlace).folder,
      clock,
      showSignedUrls: appVars.vars.DIRECTIVE_DISABLE_SIGNED_URL_REDACTION_ON_LOG,
    },
    spawner: makeSpawner({ platform, onStop: hub.onStop }),
    bundleTools: {
      ...hub.use(supportBundles),
      logDir: hub.use(logPlace).folder,
      contentDeliveryUrl: appVars.vars.CORVANE_CDN_URL,
      getAllDiskUsage: hub.use(installationDirectories).getAllDiskUsage,
    },
    isVerbose: Boolean(appVars.vars.DIRECTIVE_ENABLE_VERBOSE_LOGGING),
  }
}

export function makeDownloadManagerMainIpc(bridge: MainBridge, manager: DownloadManager): void {
  bridge.bindEndpoints(DownloadManagerChannels, {
    setSpeedLimit: manager.setSpeedLimit,
    generateControlId: manager.generateControlId,
    getControl: manager.getControl,
    getControls: manager.getControls,
    isBuildRunning: manager.isBuildRunning,
    removeControl: manager.removeControl,
    execute: manager.execute,
    abortExecution: manager.abortExecution,
    install: manager.install,
    pauseInstallation: manager.pauseInstallation,
    resumeInstallation: manager.resumeInstallation,
    repair: manager.repair,
    uninstall: manager.uninstall,
    renameFolder: manager.renameFolder,
    update: manager.update,
    verify: manager.verify,
    createLinkDirectory: manager.createLinkDirectory,
    removeLinkDirectory: manager.removeLinkDirectory,
    loadManifest: manager.loadManifest,
    makeDownloadStateTree: manager.makeImmediateDownloadStateTree,
    getProgressError: (controlId) => manager.progressCache.lastLoadErrorMap.get(controlId) ?? null,
    setLocalBlocksCache: manager.setLocalBlocksCacheAddresses,
    getWrittenLocalData: manager.getWrittenLocalData,
    zipAppData: manager.zipAppData,
  })
}

export const downloadManagerFeature: Feature = {
  name: 'download manager',
  channels: [DownloadManagerChannels],
  async start(hub) {
    const options = await gatherOptions(hub)
    const made = await makeDownloadManager(options)
    if (isLeft(made)) return made.left
    const manager = hub.provide(downloadManager, made.right)
    hub.use(sessionManager).events.subscribe('sessionChange', (session) => {
      if (!session) manager.stopAllActivity()
    })
    hub.onStop(async () => {
      await manager.endAllWork()
      await Promise.all([options.blockFetcher.close(), options.checksums.close()])
    })
    hub.use(runningWork).add(manager.isInstalling)
    makeDownloadManagerMainIpc(hub.bridge, manager)
    makePublishers(hub.bridge, manager.news, options.clock)
  },
}
