import { makePayload } from '../../shared/bridge/wire.ts'
import type { WatchLists } from './watch-lists.ts'

/** Sends what concerns one resource to the pages that watch it. It neither throttles nor keeps the last payload. */
export interface MappedPublisher<Payload> {
  events: WatchLists['events']
  update: WatchLists['update']
  publish(id: string, payload: Payload): void
  /** For each watched id a way to send its current state, for pages that have just subscribed. */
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
