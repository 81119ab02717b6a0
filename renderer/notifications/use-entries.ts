import { useCallback, useEffect, useMemo, useState } from 'react'

import { InitiateMaximumScheduleManagementType } from '../../shared/devkits/notices/records.ts'
import type {
  MaximumSchedulePurgeNotification,
  NotificationConsole,
} from '../../shared/devkits/notices/records.ts'
import { reportTo } from '../foundation/logging/page-logger.ts'
import { NotificationConsoleProxyHelper, smartBuildManagerProxy } from '../foundation/proxies/proxies.ts'
import { useSubscribedEvent } from '../page-shell/events/events.ts'
import type { EventOf, EventStream } from '../page-shell/events/events.ts'
import { newestFirst, toInvitation, toPlaytestActivities } from './entries.ts'
import type { Activity, Invitation } from './entries.ts'

type DeployNotes = Readonly<Record<string, NotificationConsole>>

function useDeployNotes() {
  const [notes, setNotes] = useState<DeployNotes>({})
  useEffect(() => {
    const take = (note: NotificationConsole) =>
      setNotes((known) => (known[note.id]?.isRead === note.isRead ? known : { ...known, [note.id]: note }))
    const stops = [
      NotificationConsoleProxyHelper.onAdd(take),
      NotificationConsoleProxyHelper.onMarkAsRead(take),
    ]
    // Events that arrived in the meantime are newer than this list.
    NotificationConsoleProxyHelper.listNotification()
      .then((listed) => setNotes((told) => ({ ...listed, ...told })))
      .catch(reportTo('[notifications] / read'))
    return () => stops.forEach((stop) => stop())
  }, [])

  /** Marks all of them in one step. There may be hundreds, and separate updates would draw the list again for each. */
  const markAsRead = useCallback((unread: readonly NotificationConsole[]) => {
    const read = unread.map((note) => [note.id, { ...note, isRead: true }] as const)
    setNotes((known) => ({ ...known, ...Object.fromEntries(read) }))
    const notificationIds = unread.map(({ id }) => id)
    NotificationConsoleProxyHelper.markAllAsRead({ notificationIds }).catch(
      reportTo('[notifications] / markAllAsRead'),
    )
  }, [])
  return { notes, markAsRead }
}

/** These notices are not stored, so the list is empty after the page has reloaded. */
function useCacheNotices() {
  const [notices, setNotices] = useState<readonly MaximumSchedulePurgeNotification[]>([])
  useEffect(
    () =>
      smartBuildManagerProxy.initiateMaximumSchedule((told) =>
        setNotices((known) => [
          ...known,
          { ...told, type: InitiateMaximumScheduleManagementType, id: String(told.timestamp) },
        ]),
      ),
    [],
  )
  return notices
}

/**
 * The events of one stream, as entries. They stay visible while the connection is lost, until the stream itself drops
 * them.
 */
function useTold<Payload, Entry extends { id: string; timestamp: number }>(
  gameId: string,
  stream: EventStream<Payload> | undefined,
  toEntry: (event: EventOf<Payload>) => Entry | readonly Entry[],
): Entry[] {
  const [known, setKnown] = useState({ gameId, stream })
  const isReal = stream?.isSubscribed || stream?.messageHistories === null
  const isNewer = known.gameId !== gameId || (isReal && stream !== known.stream)
  if (isNewer) setKnown({ gameId, stream })
  const { messages, messageHistories } = known.stream ?? {}
  return useMemo(
    () => newestFirst([...(messages ?? []), ...(messageHistories?.data ?? [])].flatMap(toEntry)),
    [messages, messageHistories, toEntry],
  )
}

export function useActivities(gameId: string) {
  const { notes, markAsRead } = useDeployNotes()
  const cacheNotices = useCacheNotices()
  const playtests = useTold(gameId, useSubscribedEvent().playtestEvent, toPlaytestActivities)
  const activities = useMemo(
    () => newestFirst<Activity>([...Object.values(notes), ...cacheNotices, ...playtests]),
    [notes, cacheNotices, playtests],
  )
  return { activities, markAsRead }
}

export const useInvitations = (gameId: string): Invitation[] =>
  useTold(gameId, useSubscribedEvent().userEvent, toInvitation)
