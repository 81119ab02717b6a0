/** Places in the channel pages that later features fill. */
import type { ChannelDetail } from '../../../shared/api/channels/records.ts'
import { place } from '../../page-shell/page-feature.tsx'

interface ChannelDropAreaProps {
  channel: ChannelDetail
  /** True if the member cannot upload to this channel. */
  isDisabled: boolean
  /** Reloads the tracks. */
  onUploadComplete(): void
}

/** Mounted while a channel's page is open. A folder that is dropped beside the cards becomes a new track. */
export const ChannelDropArea = place<ChannelDropAreaProps>()

/** In the card that adds a track. Offers to drop or choose a folder for it. */
export const NewTrackUpload = place<{ channel: ChannelDetail }>()
