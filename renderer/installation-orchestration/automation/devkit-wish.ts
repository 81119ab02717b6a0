import { place } from '../../page-shell/page-feature.tsx'
import type { TrackAutomation } from './track-wishes.ts'

export interface WishPartProps {
  /** Null while nothing is to happen by itself. */
  wish: TrackAutomation | null
  change(wish: TrackAutomation): void
}

export interface DevkitWishProps extends WishPartProps {
  /** Of the track's builds. */
  platformName: string
  /** As the form was opened with it. */
  saved: TrackAutomation | null
}

/** In the form of a track whose builds run on devkits: to which one they go. */
export const DevkitWish = place<DevkitWishProps>()
