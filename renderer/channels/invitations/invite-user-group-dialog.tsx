import { useRef, useState } from 'react'

import type { ChannelDetail } from '../../../shared/api/channels/records.ts'
import { useFromTop } from '../../foundation/hooks/hooks.ts'
import { isPowerUser, isUser } from '../../foundation/roles/roles.ts'
import { useMember } from '../../foundation/state/state.ts'
import { PlusIcon } from '../../icons/core/core-icons.ts'
import { t } from '../../texts/texts.ts'
import {
  Button,
  ButtonVariant,
  Dialog,
  DialogBody,
  DialogFooter,
  DialogHeader,
  FailedState,
  LoadingState,
  SearchBar,
  WindowedList,
} from '../../widgets/screen/screen.ts'
import { AssigneeRow } from '../sharing/assignee-parts.tsx'
import { useSubscribers } from '../sharing/subscribers.ts'
import { EmailInviteDialog } from './email-invite-dialog.tsx'
import styles from './invitations.module.css'
import { findInvitees } from './invitees.ts'

interface InviteUserGroupDialogProps {
  channel: ChannelDetail
  onClose(): void
}

/** Lists the subscribers of a channel. Administrators and developers can invite others from here. */
export function InviteUserGroupDialog({ channel, onClose }: InviteUserGroupDialogProps) {
  const { roles } = useMember().user
  const [typed, setTyped] = useState('')
  const [isInviting, setIsInviting] = useState(false)
  return (
    <>
      <Dialog
        className={styles.subscribers}
        dialogHeader={
          <DialogHeader
            title={t('AppComponent.channel.invite.subscribers.title', { channelName: `"${channel.name}"` })}
            onClose={onClose}
          />
        }
        dialogBody={
          <DialogBody className={styles.list}>
            <SearchBar placeholder={t('inviteUserGroupDialog.search.placeholder')} onChange={setTyped} />
            <h3 className={styles.label}>{t('inviteUserGroupDialog.subscribers')}</h3>
            <Subscribers channel={channel} typed={typed} />
          </DialogBody>
        }
        dialogFooter={
          isPowerUser(roles) && (
            <DialogFooter>
              <Button
                buttonVariant={ButtonVariant.secondary}
                icon={<PlusIcon size={16} />}
                onClick={() => setIsInviting(true)}
              >
                {t('AppComponent.inviteUserGroupDialog.inviteSubscribers')}
              </Button>
            </DialogFooter>
          )
        }
      />
      {isInviting && <EmailInviteDialog channel={channel} onClose={() => setIsInviting(false)} />}
    </>
  )
}

/** The height of a row with a name and an address. */
const USUAL_HEIGHT = 48

function Subscribers({ channel, typed }: { channel: ChannelDetail; typed: string }) {
  const { namespace, user } = useMember()
  const question = { namespace, gameId: channel.game_id, channelId: channel.id }
  const { data, error, refetch } = useSubscribers(question)
  const list = useRef<HTMLUListElement>(null)
  useFromTop(list, typed)
  if (error) return <FailedState error={error.error} label="Subscribers" onRefresh={() => void refetch()} />
  if (!data) return <LoadingState />
  // Members with the user role do not see addresses.
  const people = isUser(user.roles) ? data.map((person) => ({ ...person, label: '' })) : data
  return (
    <ul ref={list} className="itemList">
      <WindowedList
        box={list}
        rows={findInvitees(people, typed)}
        keyOf={({ id }) => id}
        usualHeight={USUAL_HEIGHT}
      >
        {(person) => <AssigneeRow assignee={person} />}
      </WindowedList>
    </ul>
  )
}
