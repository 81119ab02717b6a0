import { useState } from 'react'

import { Enum } from '../../shared/core/enum.ts'
import type { NameOf } from '../../shared/core/enum.ts'
import { countNewActivities, countUnread } from './entries.ts'
import { useNotificationDetail } from './notification-detail.ts'
import { useActivities, useInvitations } from './use-entries.ts'

export const NotificationEnum = Enum('activity', 'invitation')
type TabId = NameOf<typeof NotificationEnum>

/**
 * The entries of both tabs, and the number of new ones. Opening a tab sets its number to 0 until the entries change.
 */
export function useNotificationNews(userId: string, gameId: string) {
  const { activities, markAsRead } = useActivities(gameId)
  const invitations = useInvitations(gameId)
  const { getNotificationDetail, saveNotificationDetail } = useNotificationDetail()
  const lastOpened = getNotificationDetail(userId, gameId)?.lastOpened

  const [seen, setSeen] = useState({ activities, invitations, tabs: [] as readonly TabId[] })
  const isUnchanged = seen.activities === activities && seen.invitations === invitations
  const seenTabs = isUnchanged ? seen.tabs : []
  const look = (tab: TabId) => setSeen({ activities, invitations, tabs: [...seenTabs, tab] })

  return {
    activities,
    invitations,
    counts: {
      activity: seenTabs.includes('activity') ? 0 : countNewActivities(activities, lastOpened),
      invitation: seenTabs.includes('invitation') ? 0 : countUnread(invitations),
    },
    markAsRead,
    look,
    lookIntoPanel() {
      saveNotificationDetail(userId, gameId, { lastOpened: new Date().toISOString() })
      look('activity')
    },
  }
}

export type News = ReturnType<typeof useNotificationNews>
