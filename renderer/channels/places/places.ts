/** What later features draw in the pages of channels. */
import type { ChannelDetail } from '../../../shared/api/channels/records.ts'
import { place } from '../../page-shell/page-feature.tsx'

interface ChannelDropAreaProps {
  channel: ChannelDetail
  /** Nothing may be dropped here now. */
  isDisabled: boolean
  /** Reads the tracks again. */
  onUploadComplete(): void
}

/** Mounted as long as a channel's page is open. What is dropped on the page, and on none of its cards, is for a new track. */
export const ChannelDropArea = place<ChannelDropAreaProps>()

/** In the card that adds a track: a build may be dropped on it, or chosen. */
export const NewTrackUpload = place<{ channel: ChannelDetail }>()
