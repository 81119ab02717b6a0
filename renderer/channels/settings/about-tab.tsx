import clsx from 'clsx'
import type { ReactNode } from 'react'

import type { ChannelDetail } from '../../../shared/api/channels/records.ts'
import { formatPrefferedDateFormat, TIME_NO_SECOND_FORMAT } from '../../foundation/dates/dates.ts'
import { useOpened } from '../../foundation/hooks/hooks.ts'
import { isAdminUser } from '../../foundation/roles/roles.ts'
import { useMember, usePreferredDateFormat } from '../../foundation/state/state.ts'
import { useUserById } from '../../page-shell/data/users.ts'
import { RichText, t } from '../../texts/texts.ts'
import { Button, ButtonVariant, CopyButton } from '../../widgets/screen/screen.ts'
import { Archiving, EditChannelDescriptionDialog, EditChannelNameDialog } from './edit-dialogs.tsx'
import { Section } from './section.tsx'
import styles from './settings.module.css'

export interface AboutTabProps {
  channel: ChannelDetail
  onClose(): void
  onLeaveChannel(): void
  onUnarchiveChannel(): void
  onDeleteChannel(): void
}

type Edited = 'name' | 'description' | 'archived'

export function AboutTab(props: AboutTabProps) {
  const { channel } = props
  const { opened: edited, open: edit, close: stop } = useOpened<{ what: Edited }>()
  const editing = (what: Edited) => (channel.archived ? undefined : () => edit({ what }))
  return (
    <>
      <Section title={t('AppComponent.channelSetting.channelName')} onEdit={editing('name')}>
        <div className={styles.name}>{channel.name}</div>
        <div className={styles.note}>
          {t('AppComponent.channelSetting.channelId')}({channel.id})
          <CopyButton text={channel.id} />
        </div>
      </Section>
      <Visibility isPublic={channel.public} />
      {channel.type === 'playtest' && <PlaytestTimes channel={channel} />}
      <Section title={t('AppComponent.channelSetting.description')} onEdit={editing('description')}>
        <div className={styles.text}>{channel.description}</div>
      </Section>
      <Creation channel={channel} />
      <Actions {...props} onArchiveChannel={() => edit({ what: 'archived' })} />
      {edited?.what === 'name' && <EditChannelNameDialog channel={channel} onClose={stop} />}
      {edited?.what === 'description' && <EditChannelDescriptionDialog channel={channel} onClose={stop} />}
      {edited?.what === 'archived' && (
        <Archiving channel={channel} onArchived={props.onClose} onClose={stop} />
      )}
    </>
  )
}

const Visibility = ({ isPublic }: { isPublic: boolean }) => (
  <Section>
    <div className={styles.name}>
      {isPublic
        ? t('AppComponent.channelSetting.publicChannel')
        : t('AppComponent.channelSetting.privateChannel')}
    </div>
    <div className={styles.note}>
      {isPublic
        ? t('AppComponent.channelSetting.publicChannel.description')
        : t('AppComponent.channelSetting.privateChannel.description')}
    </div>
  </Section>
)

function useDay({ timeFormat = '' } = {}) {
  const { isUKDateFormat: isUKFormat } = usePreferredDateFormat()
  return (date: string) => formatPrefferedDateFormat({ date, isUKFormat, extraFormat: timeFormat }).trim()
}

function PlaytestTimes({ channel: { playtest } }: { channel: ChannelDetail }) {
  const timeOf = useDay({ timeFormat: TIME_NO_SECOND_FORMAT })
  const [start, end] = [playtest?.start_time, playtest?.end_time]
  return (
    <Section title={t('aboutTab.dateAndTime')}>
      <div>{start ? <RichText i18nKey="aboutTab.start" values={{ startDate: timeOf(start) }} /> : '-'}</div>
      <div>{end ? <RichText i18nKey="aboutTab.end" values={{ endDate: timeOf(end) }} /> : '-'}</div>
    </Section>
  )
}

function Creation({ channel: { created_by, created_at } }: { channel: ChannelDetail }) {
  const { namespace } = useMember()
  const { data } = useUserById({ namespace, userId: created_by })
  const dayOf = useDay()
  return (
    <Section title={t('aboutTab.createdBy')}>
      {data?.displayName} on {dayOf(created_at)}
    </Section>
  )
}

/** A running playtest has no actions, and one that has not started can only be left. */
function Actions(props: AboutTabProps & { onArchiveChannel(): void }) {
  const { channel, onLeaveChannel, onUnarchiveChannel, onDeleteChannel, onArchiveChannel } = props
  const { roles } = useMember().user
  const { archived, playtest } = channel
  if (playtest?.state === 'in_progress') return null
  const isOver = !playtest || playtest.state === 'completed'
  return (
    <div className={styles.actions}>
      {archived && (
        <Action onClick={onUnarchiveChannel}>{t('AppComponent.channelSetting.unarchiveChannel')}</Action>
      )}
      <Action isDestructive onClick={onLeaveChannel}>
        {t('AppComponent.channelSetting.unsubscribe')}
      </Action>
      {!archived && isOver && (
        <Action isDestructive onClick={onArchiveChannel}>
          {t('AppComponent.channelSetting.archiveChannel')}
        </Action>
      )}
      {archived && isAdminUser(roles) && (
        <Action isDestructive onClick={onDeleteChannel}>
          {t('AppComponent.channelSetting.deleteChannel')}
        </Action>
      )}
    </div>
  )
}

interface ActionProps {
  isDestructive?: boolean
  onClick(): void
  children: ReactNode
}

const Action = ({ isDestructive, onClick, children }: ActionProps) => (
  <Button
    isCustomSize
    buttonVariant={ButtonVariant.text}
    className={clsx(styles.action, isDestructive && styles.destructive)}
    onClick={onClick}
  >
    {children}
  </Button>
)
