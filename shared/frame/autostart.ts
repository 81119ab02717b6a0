/** Whether the hub starts, hidden, when the member signs in to the system. */
import { endpoint } from '../bridge/channels.ts'
import { boolean, nothing } from '../core/codec.ts'

export const AutostartManagerChannels = {
  set: endpoint('/module/AutostartManager/bridge/set', boolean, nothing),
  isEnabled: endpoint('/module/AutostartManager/bridge/isEnabled', nothing, boolean),
}
