import { place } from '../../page-shell/page-feature.tsx'
import type { TrackAutomation } from './track-wishes.ts'

export interface WishPartProps {
  /** Null while nothing is automatic. */
  wish: TrackAutomation | null
  change(wish: TrackAutomation): void
}

export interface DevkitWishProps extends WishPartProps {
  /** The platform of the track's builds. */
  platformName: string
  /** The settings as they were when the form was opened. */
  saved: TrackAutomation | null
}

/** The part of the form that chooses a devkit, for tracks whose builds run on one. */
export const DevkitWish = place<DevkitWishProps>()
