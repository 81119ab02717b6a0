/** The events for members, live and as a history: invitations, playtests, banners and others. */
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
  /** Newest first. */
  history: [] as Published[],
  /** Contains "member/event" for every event that a member has read. */
  read: new Set<string>(),
  live: new BaseAppEvent<{ event: Published }>(),
}))

export interface EventOptions {
  /** The namespace of the studio that gets the event. By default, the world's own. */
  namespace?: string
  gameId?: string
  userId?: string
  payload?: Record<string, unknown>
  /** For an event in the past. */
  time?: string
}

/** Sends the event to all subscribers and adds it to the history. */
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
