/** Whether the disk is too full to save the hub's own data, such as settings, devkits and launch arguments. */
import { channelTable, endpoint, publication } from '../bridge/channels.ts'
import { boolean, nothing } from '../core/codec.ts'

export const FullDiskChannels = channelTable('/module/fullDisk', {
  isFull: endpoint(nothing, boolean),
  onChange: publication(boolean),
})
