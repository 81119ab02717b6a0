import { useEffect, useState } from 'react'

import type { NotificationConsole } from '../../shared/devkits/notices/records.ts'
import { DeploymentResultDialog } from './deployment-result-dialog.tsx'
import type { Activity } from './entries.ts'
import { NotificationDeployCompletedCard } from './deploy-card.tsx'
import { NotificationCard, NotificationLocalCacheOptimization } from './notification-card.tsx'
import { NotificationList } from './notification-list.tsx'
import type { Pages } from './notification-list.tsx'
import { PlaytestMessage } from './playtest-message.tsx'

interface ActivityNotificationListProps extends Pages {
  gameId: string
  activities: readonly Activity[]
  markAsRead(notes: readonly NotificationConsole[]): void
}

const isUnreadDeploy = (activity: Activity): activity is NotificationConsole =>
  activity.type === 'deployment_completed' && !activity.isRead

/**
 * Lists the activities. Only playtests are loaded page by page, because only they reach back to before the start of
 * the hub.
 */
export function ActivityNotificationList(props: ActivityNotificationListProps) {
  const { gameId, activities, markAsRead, ...pages } = props
  const [opened, setOpened] = useState<NotificationConsole | null>(null)
  useEffect(() => {
    const unread = activities.filter(isUnreadDeploy)
    if (unread.length > 0) markAsRead(unread)
  }, [activities, markAsRead])

  return (
    <>
      <NotificationList
        context="activity"
        entries={activities}
        paged={activities.filter(({ type }) => type === 'playtest')}
        {...pages}
      >
        {activities.map((activity) => (
          <ActivityCard key={activity.id} activity={activity} gameId={gameId} onOpenResult={setOpened} />
        ))}
      </NotificationList>
      {opened && <DeploymentResultDialog notification={opened} onClose={() => setOpened(null)} />}
    </>
  )
}

interface ActivityCardProps {
  activity: Activity
  gameId: string
  onOpenResult(note: NotificationConsole): void
}

function ActivityCard({ activity, gameId, onOpenResult }: ActivityCardProps) {
  switch (activity.type) {
    case 'deployment_completed':
      return <NotificationDeployCompletedCard note={activity} onClickStatus={() => onOpenResult(activity)} />
    case 'initiateMaximumScheduleManagement':
      return <NotificationLocalCacheOptimization {...activity} />
    case 'playtest':
      return (
        <NotificationCard
          channelType="playtest"
          isPrivate={activity.isPrivate}
          timestamp={activity.timestamp}
          message={<PlaytestMessage activity={activity} gameId={gameId} />}
        />
      )
  }
}
