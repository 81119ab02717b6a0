/** Autostart: whether the hub starts in the background when the member signs in to the system. */
import { channelTable, endpoint } from '../bridge/channels.ts'
import { boolean, nothing } from '../core/codec.ts'

export const AutostartManagerChannels = channelTable('/module/AutostartManager', {
  set: endpoint(boolean),
  isEnabled: endpoint(nothing, boolean),
})
