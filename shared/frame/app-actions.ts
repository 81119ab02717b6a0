/** What the page may ask of the hub as a whole. */
import { endpoint, publication } from '../bridge/channels.ts'
import { nothing, oneOf, text } from '../core/codec.ts'

const ROOT = '/module/ActionApp'

export const AppActionsChannels = {
  /** Asks the member first when downloads would be paused. */
  quit: endpoint(`${ROOT}/bridge/quit`, nothing, nothing),
  /** Shows a file or folder selected in the system's file manager. */
  openPath: endpoint(`${ROOT}/bridge/openPath`, text, nothing),
  /** Reloads the page; the hub keeps running. */
  relaunch: endpoint(`${ROOT}/bridge/relaunch`, nothing, nothing),
  /** Sent each time the page has finished loading. */
  onLaunch: publication(`${ROOT}/pubsub/onLaunch`, oneOf('first_launch', 'launch')),
}
