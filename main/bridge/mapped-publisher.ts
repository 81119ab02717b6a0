import { makePayload } from '../../shared/bridge/wire.ts'
import type { WatchLists } from './watch-lists.ts'

/**
 * Sends updates about a resource to the pages that watch it. Updates are neither throttled nor kept for later
 * subscribers.
 */
export interface MappedPublisher<Payload> {
  events: WatchLists['events']
  update: WatchLists['update']
  publish(id: string, payload: Payload): void
  /** Returns each watched id with a function that publishes its current state, for pages that have just subscribed. */
  triggerPublishAll(): { id: string; publish(payload: Payload): void }[]
}

export function makeMappedPublisher<Payload>(
  lists: WatchLists,
  publishChannel: string,
): MappedPublisher<Payload> {
  const publish = (id: string, payload: Payload) => {
    const watchers = lists.watchersOf(id)
    if (watchers.size === 0) return
    const message = makePayload(id, payload)
    for (const page of watchers) page.send(publishChannel, message)
  }
  return {
    events: lists.events,
    update: lists.update,
    publish,
    triggerPublishAll: () =>
      lists.watchedIds().map((id) => ({ id, publish: (payload: Payload) => publish(id, payload) })),
  }
}
