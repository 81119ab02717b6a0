import { SubscriptionPayloadCodec } from '../../shared/bridge/wire.ts'
import { BaseAppEvent } from '../../shared/core/events.ts'
import type { MessageChannel, Page } from '../shell/shell.ts'

export interface WatchLists {
  events: BaseAppEvent<{ update: null }>
  update(change: { subscriber: Page; resourceIds: readonly string[] }): void
  watchersOf(id: string): ReadonlySet<Page>
  watchedIds(): string[]
}

/**
 * Knows which page watches which resource ids. A page's new list replaces its old one, and closing or reloading the
 * page removes it.
 */
export function makeWatchLists(channel: MessageChannel, subscribeChannel: string): WatchLists {
  const idsByPage = new Map<Page, Set<string>>()
  const pagesById = new Map<string, Set<Page>>()
  const events = new BaseAppEvent<{ update: null }>()

  const rebuildIndex = () => {
    pagesById.clear()
    for (const [page, ids] of idsByPage) {
      for (const id of ids) {
        const pages = pagesById.get(id)
        if (pages) pages.add(page)
        else pagesById.set(id, new Set([page]))
      }
    }
  }

  const forget = (page: Page) => {
    idsByPage.delete(page)
    rebuildIndex()
  }

  const lists: WatchLists = {
    events,
    update({ subscriber, resourceIds }) {
      if (!idsByPage.has(subscriber)) {
        const stop = subscriber.onGone(() => {
          stop()
          forget(subscriber)
        })
      }
      idsByPage.set(subscriber, new Set(resourceIds))
      rebuildIndex()
      events.emit('update', null)
    },
    watchersOf: (id) => pagesById.get(id) ?? new Set(),
    watchedIds: () => [...pagesById.keys()],
  }

  channel.on(subscribeChannel, (received, from) => {
    if (SubscriptionPayloadCodec.is(received)) lists.update({ subscriber: from, resourceIds: received })
  })
  return lists
}
