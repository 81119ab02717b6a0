import { Link } from 'react-router'

import type { NotificationConsole } from '../../shared/devkits/notices/records.ts'
import { linkToChannel } from '../foundation/vocabulary/hub-routes.ts'
import { t } from '../texts/texts.ts'
import { NotificationCard } from './notification-card.tsx'
import styles from './notifications.module.css'

interface NotificationDeployCompletedCardProps {
  note: NotificationConsole
  onClickStatus(): void
}

/** Reports a finished deploy to a devkit or to a group of devkits. */
export function NotificationDeployCompletedCard({
  note,
  onClickStatus,
}: NotificationDeployCompletedCardProps) {
  const [first] = note.payload
  if (!first) return null
  const { channel, track } = first
  const isGroup = note.devkitDevice.type === 'group'
  return (
    <NotificationCard
      channelType={channel.type}
      isPrivate={!channel.public}
      timestamp={note.timestamp}
      message={
        <>
          <b>{t('AppComponent.notificationPanel.deploymentComplete')}</b>{' '}
          {t('AppComponent.notificationPanel.deploymentComplete.forTrack', { trackName: track.name })}
          <br />“
          <Link {...linkToChannel({ ...channel, game_id: track.game_id })} className={styles.link}>
            {channel.name}
          </Link>
          ”.{' '}
          <span className={styles.status}>
            {t('AppComponent.notificationPanel.deploymentComplete.Check')}{' '}
            <button type="button" className={styles.link} onClick={onClickStatus}>
              {isGroup
                ? t('AppComponent.notificationPanel.deploymentComplete.status')
                : t('AppComponent.notificationPanel.deploymentComplete.statusSingle')}
            </button>
            {!isGroup && ` ${t('AppComponent.notificationPanel.deploymentComplete.forSingleDevice')}`}
          </span>
        </>
      }
    />
  )
}
