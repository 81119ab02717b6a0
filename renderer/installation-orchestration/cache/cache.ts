/**
 * The backend's records of installed builds. Each record is requested once for the whole page, and components only
 * render again when it has changed:
 *
 *   const builds = useBuildPersistedMapSubscription(useRecordStores()?.builds ?? null, [{ gameId, buildId }])
 *   const build = builds?.get({ gameId, buildId })
 */
export { sortTracks, useInstallationsWorker } from './installations.ts'
export {
  useLatestBuildByChannelIdWorker,
  useLatestBuildByTrackIdsForAutoUpdateWorker,
} from './latest-builds.ts'
export { useLocalBuildsInstallation } from './local-builds.ts'
export type { LocalBuilds } from './local-builds.ts'
export { useManifestMapOfBuildsSystem, useSBManifestMapOfBuildsSystem } from './manifest-maps.ts'
export {
  RecordStoresProvider,
  useBuildPersistedMapSubscription,
  useGamePersistedMapSubscription,
  useRecordStores,
  useTrackPersistedMapSubscription,
  useVersionPersistedMapSubscription,
} from './persisted-maps.ts'
export { SortTypeCodec } from './version-filters.ts'
export type { SortType } from './version-filters.ts'
export { useVersionList } from './version-list.ts'
export { useVersionsListPaginated } from './version-pages.ts'
