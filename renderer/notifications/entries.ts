/** What the panel lists, from wherever it comes, and what of it is new. */
import type {
  MaximumSchedulePurgeNotification,
  NotificationConsole,
} from '../../shared/devkits/notices/records.ts'
import type { EventOf, SubscribedEvents } from '../page-shell/events/events.ts'

type EventIn<Stream extends 'playtestEvent' | 'userEvent'> = SubscribedEvents[Stream]['messages'][number]

/** A playtest of a channel that the member follows begins or ends. */
export interface PlaytestNews {
  type: 'playtest'
  id: string
  timestamp: number
  /** Names what has happened. */
  event: string
  channelId: string
  channelName: string
  isPrivate: boolean
  startTime: string | null | undefined
}

export type Activity = NotificationConsole | MaximumSchedulePurgeNotification | PlaytestNews

export interface Invitation {
  id: string
  timestamp: number
  /** Missing once the channel is gone. */
  channel: EventIn<'userEvent'>['payload']['channel']
  isRead: boolean
}

/** An event whose time cannot be read comes last. */
const describeEvent = ({ id, time }: EventOf<unknown>) => ({ id, timestamp: Date.parse(time) || 0 })

export function toPlaytestNews(told: EventIn<'playtestEvent'>): PlaytestNews[] {
  const { name, channel_id: channelId, public: isPublic, start_time: startTime } = told.payload
  if (!name) return []
  const channel = { channelId, channelName: name, isPrivate: isPublic !== true }
  return [{ type: 'playtest', ...describeEvent(told), event: told.event, ...channel, startTime }]
}

export const toInvitation = (told: EventIn<'userEvent'>): Invitation => ({
  ...describeEvent(told),
  channel: told.payload.channel,
  isRead: told.payload.is_read === true,
})

/** Of an entry that comes twice, the later one counts. */
export const newestFirst = <Entry extends { id: string; timestamp: number }>(
  entries: readonly Entry[],
): Entry[] =>
  [...new Map(entries.map((entry) => [entry.id, entry])).values()].sort((a, b) => b.timestamp - a.timestamp)

/** Deploys are new until they have been shown, everything else until the panel has been opened. */
export function countNewActivities(activities: readonly Activity[], lastOpened?: string): number {
  const openedMs = lastOpened ? Date.parse(lastOpened) : -Infinity
  return activities.filter((activity) =>
    activity.type === 'deployment_completed' ? !activity.isRead : activity.timestamp > openedMs,
  ).length
}

export const countUnread = (invitations: readonly Invitation[]): number =>
  invitations.filter(({ isRead }) => !isRead).length
