import type { ChannelDetail } from '../../../shared/api/channels/records.ts'
import type { ChannelTracks } from './use-channel-tracks.ts'

export interface OpenChannel {
  channel: ChannelDetail
  isSubscribed: boolean
  tracks: ChannelTracks
  /** Reloads the channel, its subscribers and its tracks. */
  refresh(): void
}
