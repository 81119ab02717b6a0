/** What the hub does with installed builds by itself, and what members want of it. */
export {
  LocalBlocksCacheRoot,
  useClosestLocalBlocksCacheManager,
  useLocalBlocksCacheVerifier,
} from './blocks-cache-root.ts'
export type { Verification } from './blocks-cache.ts'
export {
  trackInstallationAutomationEvents,
  TrackInstallationAutomationPersistorProvider,
  useAutomationTrackPersistor,
} from './track-wishes.ts'
export type { TrackAutomation } from './track-wishes.ts'
