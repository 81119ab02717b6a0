import { BaseAppEvent } from '../../../shared/core/events.ts'
import type { Page } from '../shell.ts'
import { toJsonText } from './message-channel.ts'

/** A page as its window sees it. After a reload, the same page shows a new document. */
export interface OpenPage {
  readonly page: Page
  /** A new document has loaded; the previous one is gone. */
  begin(): void
  end(): void
}

/** `deliver` gets what is sent while a document is loaded. Without one, messages are dropped. */
export function makeOpenPage(id: number, deliver: (channel: string, text: string) => void): OpenPage {
  const events = new BaseAppEvent<{ gone: null }>()
  let hasDocument = false

  function end(): void {
    if (!hasDocument) return
    hasDocument = false
    events.emit('gone', null)
  }

  return {
    page: {
      id,
      send(channel, value) {
        if (hasDocument) deliver(channel, toJsonText(value))
      },
      onGone: (listener) => events.subscribe('gone', () => listener()),
    },
    begin() {
      end()
      hasDocument = true
    },
    end,
  }
}
