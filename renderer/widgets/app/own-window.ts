/*
 * Sends commands to the page's own window over the bridge and tells React whether it is maximized.
 * useIsMaximized subscribes to window messages and reads the synced state again after each one.
 * Without window.hubShell, it subscribes to nothing and answers false.
 */
import { useSyncExternalStore } from 'react'

import type { PageShell } from '../../../shared/bridge/page-shell.ts'
import { memoize } from '../../../shared/core/cache.ts'
import { OwnWindowChannels, OwnWindowStateCodec } from '../../../shared/frame/own-window.ts'
import { makeIpcSyncObjectProviderConsumer, makeSubscriber } from '../../foundation/bridge/bridge.ts'
import { makeBridgeOperations } from '../../foundation/bridge/operations.ts'

const operations = makeBridgeOperations(OwnWindowChannels)

/**
 * Any value other than true counts as no tray, in which case minimizeToTray closes the window.
 */
const hasTray = () => makeIpcSyncObjectProviderConsumer(OwnWindowChannels.nimbrelApplicationTray)() === true

/** The window that shows this page. */
export const ownWindow = {
  minimize: () => operations.minimize(null),
  maximize: () => operations.maximize(null),
  unmaximize: () => operations.unmaximize(null),
  /** Without a tray nobody could find a hidden window again. */
  minimizeToTray: () => (hasTray() ? operations.hide(null) : operations.close(null)),
}

/**
 * The shell serves only as the cache key, so subscriptions for the same shell share one
 * subscriber.
 */
const connect = memoize((_shell: PageShell) => makeSubscriber(OwnWindowChannels.onEvent))

function subscribe(onChange: () => void) {
  if (!window.hubShell) return () => {}
  return connect(window.hubShell).events.subscribe('message', onChange)
}

function isMaximized(): boolean {
  if (!window.hubShell) return false
  const state = makeIpcSyncObjectProviderConsumer(OwnWindowChannels.state)()
  return OwnWindowStateCodec.is(state) && state.isMaximized
}

export const useIsMaximized = (): boolean => useSyncExternalStore(subscribe, isMaximized)
