/** What a page may do with the window that shows it. */
import { endpoint, publication, syncObject } from '../bridge/channels.ts'
import { boolean, nothing, number, oneOf, record } from '../core/codec.ts'
import type { TypeOf } from '../core/codec.ts'

export const OwnWindowStateCodec = record(
  {
    isVisible: boolean,
    isMinimized: boolean,
    isMaximized: boolean,
    canMinimize: boolean,
    canMaximize: boolean,
  },
  'OwnWindowState',
)
export type OwnWindowState = TypeOf<typeof OwnWindowStateCodec>

export const OwnWindowEventCodec = oneOf('maximize', 'unmaximize', 'minimize', 'restore', 'hide', 'show')
export type OwnWindowEvent = TypeOf<typeof OwnWindowEventCodec>

const SizeCodec = record({ width: number, height: number })

const name = (operation: string) => `/module/ownWindow/bridge/${operation}`

export const OwnWindowChannels = {
  /** Unlike other values that are read at once, this one is always of the moment. */
  state: syncObject('module/own-window/state', OwnWindowStateCodec),
  /** Whether the hub has a tray, so that a hidden window can be found again. */
  nimbrelApplicationTray: syncObject('module/own-window/tray', boolean),
  setResizable: endpoint(name('setResizable'), boolean, nothing),
  setMinimumSize: endpoint(name('setMinimumSize'), SizeCodec, nothing),
  setMaximumSize: endpoint(name('setMaximumSize'), SizeCodec, nothing),
  setSize: endpoint(name('setSize'), SizeCodec, nothing),
  center: endpoint(name('center'), nothing, nothing),
  focus: endpoint(name('focus'), nothing, nothing),
  minimize: endpoint(name('minimize'), nothing, nothing),
  maximize: endpoint(name('maximize'), nothing, nothing),
  unmaximize: endpoint(name('unmaximize'), nothing, nothing),
  hide: endpoint(name('hide'), nothing, nothing),
  /** Closing the window means quitting, so the member may be asked first. */
  close: endpoint(name('close'), nothing, nothing),
  onEvent: publication('/module/ownWindow/pubsub/onEvent', OwnWindowEventCodec),
}
