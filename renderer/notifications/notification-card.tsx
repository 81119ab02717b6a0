import clsx from 'clsx'
import { useId } from 'react'
import type { ReactNode } from 'react'

import type { MaximumSchedulePurgeNotification } from '../../shared/devkits/notices/records.ts'
import { TimeFromNow } from '../foundation/dates/dates.ts'
import { keepFocusHere } from '../foundation/overlay/overlay.ts'
import { SettingIcon } from '../icons/core/core-icons.ts'
import { ChannelVisibilityIcon, describeVisibility } from '../page-shell/channel-visibility.tsx'
import { t } from '../texts/texts.ts'
import { CorelibTooltip, InitialAvatar } from '../widgets/screen/screen.ts'
import styles from './notifications.module.css'

interface EntryProps {
  mark: ReactNode
  /** The meaning of the icon. */
  hint?: string
  timestamp: number
  children: ReactNode
  actions?: ReactNode
  isPlaytest?: boolean
}

function Entry({ mark, hint, timestamp, children, actions, isPlaytest = false }: EntryProps) {
  const hintId = useId()
  const avatar = <InitialAvatar size="sm" isCircle={false} className={styles.mark} avatar={mark} />
  return (
    <div className={clsx(styles.card, isPlaytest && styles.isPlaytest)}>
      {hint ? (
        <CorelibTooltip id={hintId} content={hint} place="top">
          {avatar}
        </CorelibTooltip>
      ) : (
        avatar
      )}
      {/* The buttons of an invitation disappear once it is answered, so keep the focus in the card. */}
      <div className={styles.told} onFocus={keepFocusHere}>
        <p>{children}</p>
        <TimeFromNow timestamp={timestamp} />
        {actions}
      </div>
    </div>
  )
}

interface NotificationCardProps {
  isPrivate: boolean
  /** "distribution" or "playtest". */
  channelType: string
  timestamp: number
  message: ReactNode
  actions?: ReactNode
}

/** An entry about a channel. */
export function NotificationCard({ isPrivate, channelType, message, ...entry }: NotificationCardProps) {
  const channel = { public: !isPrivate, type: channelType }
  return (
    <Entry
      {...entry}
      mark={<ChannelVisibilityIcon channel={channel} size={16} />}
      hint={describeVisibility(channel)}
      isPlaytest={channelType === 'playtest'}
    >
      {message}
    </Entry>
  )
}

export const NotificationLocalCacheOptimization = ({
  timestamp,
  status,
}: MaximumSchedulePurgeNotification) => (
  <Entry mark={<SettingIcon size={16} />} timestamp={timestamp}>
    {status === 'queue'
      ? t('AppComponent.notificationPanel.localCacheOptimization.queue')
      : t('AppComponent.notificationPanel.localCacheOptimization.running')}
  </Entry>
)
