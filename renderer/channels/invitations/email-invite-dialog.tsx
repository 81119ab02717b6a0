import { useState } from 'react'

import type { ChannelDetail } from '../../../shared/api/channels/records.ts'
import { isAnswerLost } from '../../../shared/request/failures.ts'
import type { HookError } from '../../foundation/backend/backend.ts'
import { useNotify } from '../../foundation/overlay/overlay.ts'
import { useMember } from '../../foundation/state/state.ts'
import { useInviteBulkChannel } from '../../page-shell/data/channels.ts'
import { t } from '../../texts/texts.ts'
import { CommonError, FailedState, FormDialog, ItemList, LoadingState } from '../../widgets/screen/screen.ts'
import { AssigneeRow, AssigneeSearch } from '../sharing/assignee-parts.tsx'
import type { Assignee } from '../sharing/assignees.ts'
import { choose, listRecipients, nameUnreached } from './invitees.ts'
import { useJoinLink } from './join-link.ts'
import { useInvitees } from './use-invitees.ts'

interface EmailInviteDialogProps {
  channel: ChannelDetail
  onClose(): void
}

/** How many more people are listed each time the member reaches the end of the list. */
const OFFERED_AT_ONCE = 50

const describe = ({ type, label }: Assignee): string =>
  type === 'group' ? t('emailInviteDialog.groupMember.options', { user: label }) : String(label)

/** Mails people and groups of the studio a link to the channel. */
export function EmailInviteDialog({ channel, onClose }: EmailInviteDialogProps) {
  const [chosen, setChosen] = useState<readonly Assignee[]>([])
  const [offeredCount, setOfferedCount] = useState(OFFERED_AT_ONCE)
  const { offered, isLoading, search, ...invitees } = useInvitees(channel)
  const { invite, isInviting, error } = useInvitation(channel, onClose)

  function searchAnew(text: string) {
    search(text)
    setOfferedCount(OFFERED_AT_ONCE)
  }
  const people = {
    found: offered.slice(0, offeredCount),
    isSearching: isLoading,
    error: null,
    search: searchAnew,
    reset: () => searchAnew(''),
    hasNext: offered.length > offeredCount,
    onLoadMore: () => setOfferedCount(offeredCount + OFFERED_AT_ONCE),
  }
  return (
    <FormDialog
      title={t('AppComponent.channel.invite.title', { channelName: `"${channel.name}"` })}
      action={t('common.sendInvitation')}
      onAction={chosen.length > 0 ? () => invite(chosen) : undefined}
      isBusy={isInviting}
      onClose={onClose}
    >
      <AssigneeSearch
        autoFocus
        people={people}
        describe={describe}
        placeholder={t('emailInviteDialog.placeholder.peopleOrGroup')}
        errorMessage={error && <NotInvited error={error.error} />}
        onChoose={(invitee) => setChosen(choose(chosen, invitee))}
      />
      {!channel.public && isLoading && <LoadingState />}
      {invitees.error && (
        <FailedState error={invitees.error.error} label="People" onRefresh={invitees.readAgain} />
      )}
      {chosen.length > 0 && (
        <ItemList>
          {chosen.map((invitee) => (
            <AssigneeRow
              key={invitee.id}
              assignee={invitee}
              describe={describe}
              onRemove={() => setChosen(chosen.filter(({ id }) => id !== invitee.id))}
            />
          ))}
        </ItemList>
      )}
    </FormDialog>
  )
}

/**
 * After a lost connection the hub cannot find out whether the mail was sent, so the member decides whether to send it
 * again.
 */
const NotInvited = ({ error }: Pick<HookError, 'error'>) =>
  isAnswerLost(error) ? (
    'The connection was lost. The invitation may have been sent anyway.'
  ) : (
    <CommonError onlyMessage error={error} label={t('emailInviteDialog.inviteUser.error')} />
  )

function useInvitation(channel: ChannelDetail, onSent: () => void) {
  const { namespace, user } = useMember()
  const link = useJoinLink(channel)
  const notify = useNotify()
  const { mutate, isLoading, error } = useInviteBulkChannel()

  function invite(chosen: readonly Assignee[]): void {
    const bodyParams = {
      link,
      sender_email_address: user.emailAddress,
      sender_user_id: user.userId,
      recipient: listRecipients(chosen),
    }
    void mutate(
      { namespace, gameId: channel.game_id, channelId: channel.id, bodyParams },
      {
        onSuccess({ errors }) {
          if (errors?.length) notify.warn(`Failed to invite ${nameUnreached(errors)}`)
          else notify.success(t('inviteAccess.success', { channelName: channel.name }))
          onSent()
        },
      },
    )
  }
  return { invite, isInviting: isLoading, error }
}
