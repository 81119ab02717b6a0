/**
 * The installed builds: their state, the possible actions, and the jobs that change them.
 *
 *   const tokens = useCardAPISubscription({ query: 'byTrackIds', gameId, trackIds })  // a list of cards
 *   const build = useInstalledBuild(token)                                           // one card
 *   const builds = useInstalledBuilds(tokens)                                        // all of a list at once
 *   const actions = useIdenticalBuildLayer()?.actionApis                             // its buttons
 *
 * Jobs run in queues: `addInstallJob`, `addUpdateJob`, `addAutoUpdateJob`, `addUninstallJob`, `addCancelJob`. The
 * first three resolve when the download has started; `onFinish` is called when it is complete. The others run at once:
 * `doPause`, `doResume`, `doExecute`, `doVerify`, `doRepair`, `doRenameFolder`, `sendDiagnostic`. All take the build's
 * binding or its reference, and read the current state themselves.
 */
export type { BuildJobResult, BuildOrder } from './engine/build-job.ts'
export { makePath, parentOf } from './engine/install-folder.ts'
export { folderOf } from './engine/installers.ts'
export { describeForProgress } from './engine/orders.ts'
export { describeRefusal } from './engine/refusals.ts'
export {
  addOrUpdateHelperLog,
  addOrUpdatePlayTelemetry,
  addOrUpdateTelemetry,
  getPlayTelemetryByControlId,
} from './engine/telemetry.ts'
export { useIdenticalBuildLayer, useInstallationFinishCallbackHook } from './identical-build-layer.ts'
export type { IdenticalBuildLayer } from './identical-build-layer.ts'
export { listAvailableActions } from './installed/available-actions.ts'
export type { AvailableAction } from './installed/available-actions.ts'
export { isBusy, isInRepair, isUnfinished } from './installed/build-state.ts'
export type { BuildState } from './installed/build-state.ts'
export type { CardToken } from './installed/card-tokens.ts'
export { useCardAPISubscription, useInstalledBuild, useInstalledBuilds } from './installed/installed-hooks.ts'
export type { InstalledBuild, InstalledBuilds } from './installed/installed-hooks.ts'
export type { BuildBinding } from './installed/mirrors.ts'
export { buildNews } from './running/build-news.ts'
export type { BuildNews, Watch } from './running/build-news.ts'
export { fetchDefaultArguments } from './running/default-arguments.ts'
export { limitDownloadSpeed } from './running/limit-speed.ts'
export type { PlayRequest } from './running/play.ts'
export { fetchManifestWithLocalAsPriority } from './running/saved-manifest.ts'
export { addSavedProgress } from './running/saved-progress.ts'
