/** What the page may ask of the hub as a whole. */
import { channelTable, endpoint, publication } from '../bridge/channels.ts'
import { boolean, nothing, oneOf, text } from '../core/codec.ts'

export const AppActionsChannels = channelTable('/module/ActionApp', {
  /** Asks the member first when downloads would be paused. */
  quit: endpoint(),
  /** Whether a quit would interrupt something. */
  isBusy: endpoint(nothing, boolean),
  /** Shows a file or folder selected in the system's file manager. */
  openPath: endpoint(text),
  /** Reloads the page; the hub keeps running. */
  relaunch: endpoint(),
  /** Sent each time the page has finished loading. */
  onLaunch: publication(oneOf('first_launch', 'launch')),
})
