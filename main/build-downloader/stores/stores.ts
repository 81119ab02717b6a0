/** What the hub saves about the builds on this machine. */
export { controlBindings } from './control-binding-map.ts'
export { DownloadManagerPathsHelper } from './paths.ts'
export type { DownloaderPaths } from './paths.ts'
export { makeRecordStoreFeature } from './record-store-feature.ts'
