/** What a page may do with the window that shows it. */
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
    /** Unlike other values that are read at once, this one is always of the moment. */
    state: syncObject(OwnWindowStateCodec),
    /** Whether the hub has a tray, so that a hidden window can be found again. */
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
    /** Closing the window means quitting, so the member may be asked first. */
    close: endpoint(),
    onEvent: publication(OwnWindowEventCodec),
  }),
}
