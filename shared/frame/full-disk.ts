/** Whether the disk has no room for what the hub itself keeps: settings, devkits, launch arguments and so on. */
import { channelTable, endpoint, publication } from '../bridge/channels.ts'
import { boolean, nothing } from '../core/codec.ts'

export const FullDiskChannels = channelTable('/module/fullDisk', {
  isFull: endpoint(nothing, boolean),
  onChange: publication(boolean),
})
