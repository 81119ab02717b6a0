/** What a page can do with its own window. */
import { channelTable, endpoint, named, publication, syncObject } from '../bridge/channels.ts'
import { boolean, number, oneOf, record } from '../core/codec.ts'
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

export const OwnWindowChannels = {
  ...channelTable('module/own-window', {
    /** Always returns the current state, unlike other sync objects. */
    state: syncObject(OwnWindowStateCodec),
    /** Whether the hub has a tray icon. Without one, a hidden window could not be opened again. */
    nimbrelApplicationTray: named('tray', syncObject(boolean)),
  }),
  ...channelTable('/module/ownWindow', {
    setResizable: endpoint(boolean),
    setMinimumSize: endpoint(SizeCodec),
    setMaximumSize: endpoint(SizeCodec),
    setSize: endpoint(SizeCodec),
    center: endpoint(),
    focus: endpoint(),
    minimize: endpoint(),
    maximize: endpoint(),
    unmaximize: endpoint(),
    hide: endpoint(),
    /** Quits the hub. If that would interrupt work, the member is asked first. */
    close: endpoint(),
    onEvent: publication(OwnWindowEventCodec),
  }),
}
