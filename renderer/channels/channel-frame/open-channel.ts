import type { ChannelDetail } from '../../../shared/api/channels/records.ts'
import type { ChannelTracks } from './use-channel-tracks.ts'

export interface OpenChannel {
  channel: ChannelDetail
  isSubscribed: boolean
  tracks: ChannelTracks
  /** Reads the channel, its members and its tracks again. */
  refresh(): void
}
