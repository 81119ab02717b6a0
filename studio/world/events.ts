/** What the event service tells members, live and later: invitations, playtests, banners and the like. */
import { BaseAppEvent } from '../../shared/core/events.ts'
import { perWorld } from './world.ts'
import type { World } from './world.ts'

export interface StudioEvent {
  type: 'event'
  id: string
  event: string
  time: string
  game_id?: string
  user_id?: string
  payload: Record<string, unknown>
}

interface Published {
  namespace: string
  event: StudioEvent
}

export const streamsOf = perWorld(() => ({
  /** Newest first, as the history is read. */
  history: [] as Published[],
  /** "member/event" for every event that a member has read. */
  read: new Set<string>(),
  live: new BaseAppEvent<{ event: Published }>(),
}))

export interface EventOptions {
  /** The studio that hears of it: the world's own when not given. */
  namespace?: string
  gameId?: string
  userId?: string
  payload?: Record<string, unknown>
  /** For what happened earlier. */
  time?: string
}

/** Tells every subscriber, and keeps the event for those who come later. */
export function publishEvent(
  world: World,
  event: string,
  { namespace = world.namespace, gameId, userId, payload = {}, time = world.time() }: EventOptions = {},
): StudioEvent {
  const made: StudioEvent = {
    type: 'event',
    id: world.newId('event'),
    event,
    time,
    ...(gameId !== undefined && { game_id: gameId }),
    ...(userId !== undefined && { user_id: userId }),
    payload,
  }
  const { history, live } = streamsOf(world)
  const older = history.findIndex((other) => other.event.time <= time)
  history.splice(older === -1 ? history.length : older, 0, { namespace, event: made })
  live.emit('event', { namespace, event: made })
  return made
}

export function markRead(world: World, userId: string, eventId: string): void {
  streamsOf(world).read.add(`${userId}/${eventId}`)
}
