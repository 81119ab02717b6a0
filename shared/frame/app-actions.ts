/** Actions of the page that concern the whole hub. */
import { channelTable, endpoint, publication } from '../bridge/channels.ts'
import { boolean, nothing, oneOf, text } from '../core/codec.ts'

export const AppActionsChannels = channelTable('/module/ActionApp', {
  /** If work is running that quitting would interrupt, the member is asked first. */
  quit: endpoint(),
  /** Whether an install, a download or an upload is running, which quitting would interrupt. */
  isBusy: endpoint(nothing, boolean),
  /** Opens the system's file manager and selects this file or folder. */
  openPath: endpoint(text),
  /** Reloads the page. The main process keeps running. */
  relaunch: endpoint(),
  /** Sent whenever the page has loaded. "first_launch" means the first start of the hub on this machine. */
  onLaunch: publication(oneOf('first_launch', 'launch')),
})
