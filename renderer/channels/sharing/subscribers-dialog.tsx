import { useState } from 'react'

import { fetchChannelSubscriber } from '../../../shared/api/channels/operations.ts'
import type { ChannelDetail } from '../../../shared/api/channels/records.ts'
import { isLeft, right } from '../../../shared/core/result.ts'
import { cachedQuery, everyPage, retried } from '../../foundation/backend/backend.ts'
import type { Caller } from '../../foundation/backend/backend.ts'
import { isUser } from '../../foundation/roles/roles.ts'
import { useMember } from '../../foundation/state/state.ts'
import { t } from '../../texts/texts.ts'
import { Dialog, DialogBody, DialogHeader } from '../../widgets/app/dialog.tsx'
import { Input } from '../../widgets/app/input.tsx'
import { ListItem } from '../../widgets/app/list-item.tsx'
import { FailedState, ItemList, LoadingState } from '../../widgets/screen/screen.ts'
import { AssigneeIcon } from './assignee.tsx'
import { findUsers } from './find-users.ts'
import styles from './sharing.module.css'

interface Question extends Caller {
  namespace: string
  gameId: string
  channelId: string
}

async function fetchSubscribers(channel: Question) {
  const subscribers = await everyPage(retried(fetchChannelSubscriber))(channel)
  if (isLeft(subscribers)) return subscribers
  const ids = new Set(subscribers.right.map(({ user_id }) => user_id))
  return right(await findUsers(channel, [...ids]))
}

const useSubscribers = cachedQuery(
  'channelSubscribers',
  Object.assign(fetchSubscribers, { repeats: true as const }),
)

interface SubscribersDialogProps {
  channel: ChannelDetail
  onClose(): void
}

export function SubscribersDialog({ channel, onClose }: SubscribersDialogProps) {
  const [wanted, setWanted] = useState('')
  const placeholder = t('inviteUserGroupDialog.search.placeholder')
  return (
    <Dialog
      className={styles.subscribers}
      dialogHeader={
        <DialogHeader
          title={t('AppComponent.channel.invite.subscribers.title', { channelName: `"${channel.name}"` })}
          onClose={onClose}
        />
      }
      dialogBody={
        <DialogBody className={styles.stack}>
          <Input
            inputProps={{
              'aria-label': placeholder,
              placeholder,
              value: wanted,
              onChange: ({ target }) => setWanted(target.value),
            }}
          />
          <Subscribers channel={channel} wanted={wanted.toLowerCase()} />
        </DialogBody>
      }
    />
  )
}

function Subscribers({ channel, wanted }: { channel: ChannelDetail; wanted: string }) {
  const { namespace, user } = useMember()
  const question = { namespace, gameId: channel.game_id, channelId: channel.id }
  const { data, error, refetch } = useSubscribers(question)
  if (error) return <FailedState error={error.error} label="Subscribers" onRefresh={() => void refetch()} />
  if (!data) return <LoadingState />
  // Plain users learn nobody's address.
  const people = isUser(user.roles) ? data.map((person) => ({ ...person, label: '' })) : data
  return (
    <ItemList>
      {people
        .filter(({ name, label }) => `${name}\n${label}`.toLowerCase().includes(wanted))
        .map(({ id, name, label }) => (
          <ListItem key={id} avatar={<AssigneeIcon type="user" />} title={name} subtitle={label} />
        ))}
    </ItemList>
  )
}
