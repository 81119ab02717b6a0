import { Link } from 'react-router'

import type { GameKey } from '../foundation/backend/backend.ts'
import { linkToChannel } from '../foundation/vocabulary/hub-routes.ts'
import { useNavigateWhileOpen } from '../page-shell/hooks/navigate-from-here.ts'
import { t } from '../texts/texts.ts'
import type { Invitation } from './entries.ts'
import { InvitationActions } from './invitation-actions.tsx'
import { NotificationCard } from './notification-card.tsx'
import { NotificationList } from './notification-list.tsx'
import type { Pages } from './notification-list.tsx'
import styles from './notifications.module.css'

interface Invited extends GameKey {
  userId: string
}

interface InvitationNotificationListProps extends Pages, Invited {
  invitations: readonly Invitation[]
}

export function InvitationNotificationList(props: InvitationNotificationListProps) {
  const { invitations, userId, gameId, namespace, ...pages } = props
  const member = { userId, gameId, namespace }
  return (
    <NotificationList context="invitation" entries={invitations} {...pages}>
      {invitations.map((invitation) => (
        <InvitationCard key={invitation.id} invitation={invitation} member={member} />
      ))}
    </NotificationList>
  )
}

function InvitationCard({ invitation, member }: { invitation: Invitation; member: Invited }) {
  const { id, timestamp, channel, isRead } = invitation
  const navigate = useNavigateWhileOpen()
  if (!channel) return null
  const { to, state } = linkToChannel({ ...channel, game_id: member.gameId })
  return (
    <NotificationCard
      channelType={channel.type}
      isPrivate={!channel.public}
      timestamp={timestamp}
      message={
        <>
          {t('AppComponent.notificationPanel.notificationCard.invitation.message')} "
          <Link to={to} state={state} className={styles.link}>
            {channel.name}
          </Link>
          "
        </>
      }
      actions={
        !isRead && (
          <InvitationActions
            {...member}
            eventId={id}
            channelId={channel.id}
            onSuccess={() => navigate(to, { state })}
          />
        )
      }
    />
  )
}
