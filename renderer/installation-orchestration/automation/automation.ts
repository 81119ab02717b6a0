/** What the hub does with installed builds automatically, and the members' settings for it. */
import { lazily } from '../../page-shell/page-feature.tsx'
import type { PageFeature } from '../../page-shell/page-feature.tsx'
import { CachePurge } from './cache-purge.ts'

export { autoDeployPlayEvents } from './after-update.ts'
export type { UpdatedBuild } from './after-update.ts'
export {
  LocalBlocksCacheRoot,
  useClosestLocalBlocksCacheManager,
  useLocalBlocksCacheVerifier,
} from './blocks-cache-root.ts'
export type { LocalBlocksCacheManager } from './blocks-cache-root.ts'
export type { AddressCheck } from './blocks-cache.ts'
export {
  trackInstallationAutomationEvents,
  TrackInstallationAutomationPersistorProvider,
  useAutomationTrackPersistor,
} from './track-wishes.ts'
export type { TrackAutomation } from './track-wishes.ts'
export { DevkitWish } from './devkit-wish.ts'
export type { DevkitWishProps } from './devkit-wish.ts'
export { makeWish } from './edit-wish.ts'
export { useInsufficientStorageTrack, useTrackAutoUpdateState } from './update-states.ts'
export {
  DevkitSelection,
  NoDevkitRegistered,
  NoGDK,
  optionsPeriodFor12HourClock,
  WishGroup,
} from './wish-parts.tsx'

/** Opens from the menu of a track's card. */
export const TrackWishDialog = lazily(() => import('./wish-dialog.tsx'), 'TrackWishDialog')

/**
 * The first three workers sit behind dynamic imports, so their code is fetched separately.
 * `CachePurge` is a normal import and loads with this module, as do the modules that are
 * re-exported above. Importing a lazy worker directly as well would pull its code back in. The
 * second argument of `lazily` names the export to use, so renaming `AutoUpdates`, `AutoPlay` or
 * `RevokedBuilds` in its module requires the same change here.
 */
export const automation: PageFeature = {
  gameWorkers: [
    lazily(() => import('./use-auto-updates.ts'), 'AutoUpdates'),
    lazily(() => import('./use-auto-play.ts'), 'AutoPlay'),
    lazily(() => import('./use-revoked-builds.ts'), 'RevokedBuilds'),
    CachePurge,
  ],
}
