import type { Unsubscribe } from '../../../shared/core/events.ts'
import { OwnWindowChannels, OwnWindowStateCodec } from '../../../shared/frame/own-window.ts'
import type { OwnWindowEvent, OwnWindowState } from '../../../shared/frame/own-window.ts'
import { makeIpcSyncObjectProviderConsumer, makeSubscriber } from '../bridge/bridge.ts'
import { makeBridgeOperations } from '../bridge/operations.ts'

const operations = makeBridgeOperations(OwnWindowChannels)

function read(property: keyof OwnWindowState): boolean {
  const state = makeIpcSyncObjectProviderConsumer(OwnWindowChannels.state)()
  return OwnWindowStateCodec.is(state) && state[property]
}

/** The window that shows this page. Its state is always of the moment. */
export const ownWindow = {
  isMinimized: () => read('isMinimized'),
  isMaximized: () => read('isMaximized'),
  canMinimize: () => read('canMinimize'),
  canMaximize: () => read('canMaximize'),
  /** Whether the hub has a tray. Without one nobody could find a hidden window again. */
  hasTray: () => makeIpcSyncObjectProviderConsumer(OwnWindowChannels.nimbrelApplicationTray)() === true,
  minimize: () => operations.minimize(null),
  maximize: () => operations.maximize(null),
  unmaximize: () => operations.unmaximize(null),
  hide: () => operations.hide(null),
  close: () => operations.close(null),
  center: () => operations.center(null),
  setResizable: operations.setResizable,
  setMinimumSize: operations.setMinimumSize,
  setMaximumSize: operations.setMaximumSize,
  setSize: operations.setSize,
  on(event: OwnWindowEvent, listener: () => void): Unsubscribe {
    return makeSubscriber(OwnWindowChannels.onEvent).events.subscribe('message', (happened) => {
      if (happened === event) listener()
    })
  },
}
export type OwnWindow = typeof ownWindow
