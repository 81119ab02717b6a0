/**
 * What is installed, what may be done with it, and doing it.
 *
 *   const tokens = useCardAPISubscription({ query: 'byTrackIds', gameId, trackIds })  // a list of cards
 *   const build = useInstalledBuild(token)                                           // one card
 *   const builds = useInstalledBuilds(tokens)                                        // all of a list at once
 *   const actions = useIdenticalBuildLayer()?.actionApis                             // its buttons
 *
 * Jobs wait for their turn: `addInstallJob`, `addUpdateJob`, `addAutoUpdateJob`, `addUninstallJob`, `addCancelJob`.
 * The first three end when the download has begun, `onFinish` runs when it is complete. The others work at once:
 * `doPause`, `doResume`, `doExecute`, `doVerify`, `doRepair`, `doRenameFolder`, `sendDiagnostic`. All take the build's
 * binding, or the reference of its usage, and read the rest afresh.
 */
export type { BuildJobResult, BuildOrder } from './engine/build-job.ts'
export { makePath, parentOf } from './engine/install-folder.ts'
export { folderOf } from './engine/installers.ts'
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
export { findManifest } from './running/saved-manifest.ts'
export { addSavedProgress } from './running/saved-progress.ts'
