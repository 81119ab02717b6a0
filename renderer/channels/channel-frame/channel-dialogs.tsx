import type { Dispatch, SetStateAction } from 'react'

import type { ChannelDetail } from '../../../shared/api/channels/records.ts'
import { RichText, t } from '../../texts/texts.ts'
import { FormDialog } from '../../widgets/screen/screen.ts'
import { ChannelUnsubscribeDialog } from '../header/membership-dialogs.tsx'
import { InviteUserGroupDialog, ShareInviteDialog } from '../invitations/invitations.ts'
import { ChannelSettingsDialog } from '../settings/channel-settings-dialog.tsx'
import type { useArchivedChannel } from '../use-archived-channel.ts'
import type { useMembership } from '../use-membership.ts'

export type ChannelQuestion = 'leave' | 'delete' | 'settings' | 'share' | 'subscribers'

interface ChannelDialogsProps {
  channel: ChannelDetail
  question: ChannelQuestion | null
  ask: Dispatch<SetStateAction<ChannelQuestion | null>>
  membership: ReturnType<typeof useMembership>
  archived: ReturnType<typeof useArchivedChannel>
}

/** The dialogs that open from the header of a channel's page. */
export function ChannelDialogs({ channel, question, ask, membership, archived }: ChannelDialogsProps) {
  // A deletion goes on after its dialog was closed. When it ends, it must not close another dialog.
  const onClose = () => ask((now) => (now === question ? null : now))
  if (question === 'share') return <ShareInviteDialog channel={channel} onClose={onClose} />
  if (question === 'subscribers') return <InviteUserGroupDialog channel={channel} onClose={onClose} />
  if (question === 'settings') {
    return (
      <ChannelSettingsDialog
        channel={channel}
        onClose={onClose}
        onLeaveChannel={() => ask('leave')}
        onDeleteChannel={() => ask('delete')}
        onUnarchiveChannel={() => {
          archived.unarchive(channel)
          onClose()
        }}
      />
    )
  }
  if (question === 'leave') {
    return (
      <ChannelUnsubscribeDialog
        channelName={channel.name}
        isBusy={membership.isLeaving}
        onSubmit={() => membership.leave(channel)}
        onClose={onClose}
      />
    )
  }
  return (
    question === 'delete' && (
      <FormDialog
        isQuestion
        isDestructive
        title={
          channel.type === 'playtest'
            ? t('playtestPage.confirmation.deleteChannelHeader')
            : t('AppComponent.distribution.archive.confirmation.deleteChannelHeader')
        }
        action={t('common.delete')}
        onAction={() => archived.remove(channel, onClose)}
        isBusy={archived.isDeleting}
        onClose={onClose}
      >
        <RichText
          i18nKey="AppComponent.distribution.archive.confirmation.deleteChannel"
          values={{ channelName: channel.name }}
        />
      </FormDialog>
    )
  )
}
