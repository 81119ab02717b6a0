import { expect, vi } from 'vitest'

import type { PageShell } from '../../../shared/bridge/page-shell.ts'
import { BaseAppEvent } from '../../../shared/core/events.ts'
import { PATIENCE_MS } from '../../../test/patience.ts'

type Events = BaseAppEvent<Record<string, unknown>>

const LIVES_AS_LONG_AS_THE_WINDOW = /\/page-shell\/start-page\.ts|bindtoMain/

/** The line of the page's code that has begun to listen; null for the main process, which runs beside it here. */
function findPlace(): string | null {
  const frames = new Error().stack?.split('\n').slice(1) ?? []
  if (frames.some((frame) => LIVES_AS_LONG_AS_THE_WINDOW.test(frame))) return null
  const place = frames.find((frame) => !/\/(shared|testing|node_modules)\//.test(frame))
  return place?.includes('/renderer/') ? place.trim() : null
}

/**
 * Notes who listens to an event of the page or to the main process, until `end` expects nobody. The one listener
 * that all subscribers of a channel share lives as long as the window.
 */
export function followListeners() {
  const open = new Map<unknown, string>()
  const note = (listener: unknown) => {
    const place = findPlace()
    if (place) open.set(listener, place)
  }
  // Many tests restore all their spies before the page goes, so these are none.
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
    /** React may clean up a moment after it has taken the page away. */
    async end(): Promise<void> {
      try {
        await vi.waitFor(() => expect([...open.values()]).toEqual([]), { timeout: PATIENCE_MS, interval: 10 })
      } finally {
        Object.assign(events, { subscribe, unsubscribe })
      }
    },
  }
}
