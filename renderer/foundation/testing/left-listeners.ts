import { expect, vi } from 'vitest'

import type { PageShell } from '../../../shared/bridge/page-shell.ts'
import { BaseAppEvent } from '../../../shared/core/events.ts'
import { PATIENCE_MS } from '../../../test/patience.ts'

type Events = BaseAppEvent<Record<string, unknown>>

const LIVES_AS_LONG_AS_THE_WINDOW = /\/page-shell\/start-page\.ts|bindtoMain/

/** The line of page code that subscribed. Null for the main process, which runs in the same process in tests. */
function findPlace(): string | null {
  const frames = new Error().stack?.split('\n').slice(1) ?? []
  if (frames.some((frame) => LIVES_AS_LONG_AS_THE_WINDOW.test(frame))) return null
  const place = frames.find((frame) => !/\/(shared|testing|node_modules)\//.test(frame))
  return place?.includes('/renderer/') ? place.trim() : null
}

/**
 * Records who subscribes to events of the page and the main process. `end` fails when a subscription is left. The one
 * listener that all subscribers of a channel share lives as long as the window, and does not count.
 */
export function followListeners() {
  const open = new Map<unknown, string>()
  const note = (listener: unknown) => {
    const place = findPlace()
    if (place) open.set(listener, place)
  }
  // Replaced by hand instead of with spies, because many tests restore all spies before the page unmounts.
  const events = BaseAppEvent.prototype as Events
  const { subscribe, unsubscribe } = events
  events.subscribe = function (this: Events, name, listener) {
    note(listener)
    return subscribe.call(this, name, listener)
  }
  events.unsubscribe = function (this: Events, name, listener) {
    open.delete(listener)
    unsubscribe.call(this, name, listener)
  }
  return {
    of: (shell: PageShell): PageShell => ({
      ...shell,
      on(name, listener) {
        const stop = shell.on(name, listener)
        if (new Error().stack?.includes('listenToBareMessages')) note(listener)
        return () => {
          open.delete(listener)
          stop()
        }
      },
    }),
    /** Waits a moment, because React may run its cleanups after the page has unmounted. */
    async end(): Promise<void> {
      try {
        await vi.waitFor(() => expect([...open.values()]).toEqual([]), { timeout: PATIENCE_MS, interval: 10 })
      } finally {
        Object.assign(events, { subscribe, unsubscribe })
      }
    },
  }
}
