/** The entries of the panel, whatever their source, and which of them are new. */
import type {
  MaximumSchedulePurgeNotification,
  NotificationConsole,
} from '../../shared/devkits/notices/records.ts'
import type { EventOf, SubscribedEvents } from '../page-shell/events/events.ts'

type EventIn<Stream extends 'playtestEvent' | 'userEvent'> = SubscribedEvents[Stream]['messages'][number]

/** The start or end of a playtest whose channel the member follows. */
export interface PlaytestActivity {
  type: 'playtest'
  id: string
  timestamp: number
  /** The name of the event, such as the start of the playtest. */
  event: string
  channelId: string
  channelName: string
  isPrivate: boolean
  startTime: string | null | undefined
}

export type Activity = NotificationConsole | MaximumSchedulePurgeNotification | PlaytestActivity

export interface Invitation {
  id: string
  timestamp: number
  /** Missing if the channel was deleted. */
  channel: EventIn<'userEvent'>['payload']['channel']
  isRead: boolean
}

/** An event with an invalid time is sorted to the end. */
const describeEvent = ({ id, time }: EventOf<unknown>) => ({ id, timestamp: Date.parse(time) || 0 })

export function toPlaytestActivities(told: EventIn<'playtestEvent'>): PlaytestActivity[] {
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

/** Sorts the entries. The last copy of a duplicate wins. */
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
