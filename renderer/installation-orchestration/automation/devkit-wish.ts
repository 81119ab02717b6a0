import { place } from '../../page-shell/page-feature.tsx'
import type { TrackAutomation } from './track-wishes.ts'

export interface WishPartProps {
  /** Null while nothing is to happen by itself. */
  wish: TrackAutomation | null
  change(wish: TrackAutomation): void
}

/** In the form of a track whose builds run on devkits: to which one they go. */
export const DevkitWish = place<WishPartProps & { saved: TrackAutomation | null }>()
