import { useState } from 'react'

import type { ChannelDetail } from '../../../shared/api/channels/records.ts'
import { useOpened } from '../../foundation/hooks/hooks.ts'
import { useNotify } from '../../foundation/overlay/overlay.ts'
import { useMember } from '../../foundation/state/state.ts'
import { useDeleteGroupChannel, useDeleteViewer } from '../../page-shell/data/channels.ts'
import { RichText, t } from '../../texts/texts.ts'
import {
  Checkbox,
  EmptyState,
  EndOfList,
  FailedState,
  FormDialog,
  ItemList,
  LoadingState,
} from '../../widgets/screen/screen.ts'
import { ChannelSettingAssignAccessDialog } from '../sharing/assign-access-dialog.tsx'
import { AssigneeRow, AssigneeSearch } from '../sharing/assignee-parts.tsx'
import type { Assignee } from '../sharing/assignees.ts'
import { useGroupsWithAccess, usePeopleWithAccess } from '../sharing/channel-access.ts'
import { useAccessSearch } from '../sharing/use-access-search.ts'
import { useReadAccessAgain } from '../sharing/use-read-access-again.ts'
import styles from './settings.module.css'

/** Lists the people and groups who may see a private channel, and lets its managers change them. */
export function AccessTab({ channel }: { channel: ChannelDetail }) {
  const { namespace } = useMember()
  const people = useAccessSearch(namespace)
  const [added, setAdded] = useState<Assignee | null>(null)
  const { opened: removed, open: askToRemove, close: stopRemoving } = useOpened<Assignee>()
  const [isRemoteUninstall, setIsRemoteUninstall] = useState(true)

  return (
    <div className={styles.access}>
      <AssigneeSearch
        people={people}
        placeholder={t('AppComponent.channel.assignAccess.placeholder')}
        onChoose={setAdded}
      />
      <h3 className={styles.note}>{t('AppComponent.channelSettings.accessTab.peopleOrGroups')}</h3>
      <AccessList channel={channel} onRemove={askToRemove} />
      {added && (
        <ChannelSettingAssignAccessDialog
          channel={channel}
          namespace={namespace}
          first={added}
          onClose={() => setAdded(null)}
        />
      )}
      {removed && (
        <DeleteAccess
          channel={channel}
          assignee={removed}
          isRemoteUninstall={isRemoteUninstall}
          setIsRemoteUninstall={setIsRemoteUninstall}
          onClose={stopRemoving}
        />
      )}
    </div>
  )
}

interface AccessListProps {
  channel: ChannelDetail
  onRemove(assignee: Assignee): void
}

function AccessList({ channel, onRemove }: AccessListProps) {
  const { namespace } = useMember()
  const { id: channelId, game_id: gameId, created_by: ownerId } = channel
  const people = usePeopleWithAccess({ namespace, gameId, channelId, ownerId })
  const { data: groups, error: groupsError } = useGroupsWithAccess({ namespace, gameId, channelId })
  const readAgain = useReadAccessAgain(channel)

  const isUnknown = people.rows.length === 0 && people.isFetching
  const error = (people.rows.length === 0 && people.error) || (!groups && groupsError)
  if (error && !isUnknown) return <FailedState error={error.error} label="Access" onRefresh={readAgain} />
  if (isUnknown || !groups) return <LoadingState />
  if (people.rows.length + groups.length === 0) return <EmptyState title="Nobody has been added yet" />

  // The owner cannot be removed.
  const rowOf = (assignee: Assignee) => (
    <AssigneeRow
      key={assignee.id}
      assignee={assignee}
      isOwner={assignee.id === ownerId}
      onRemove={() => onRemove(assignee)}
    />
  )
  // The owner is listed first and may be in the list again, so duplicates are removed.
  const listed = new Map(people.rows.map((person) => [person.id, person]))
  return (
    <ItemList>
      {[...listed.values()].map(rowOf)}
      <EndOfList list={people} />
      {groups.map(rowOf)}
    </ItemList>
  )
}

interface DeleteAccessProps {
  channel: ChannelDetail
  assignee: Assignee
  isRemoteUninstall: boolean
  setIsRemoteUninstall(isWanted: boolean): void
  onClose(): void
}

function DeleteAccess(props: DeleteAccessProps) {
  const { channel, assignee, isRemoteUninstall, setIsRemoteUninstall, onClose } = props
  const { namespace } = useMember()
  const users = useDeleteViewer()
  const groups = useDeleteGroupChannel()
  const readAccessAgain = useReadAccessAgain(channel)
  const notify = useNotify()

  function remove() {
    const access = {
      namespace,
      gameId: channel.game_id,
      channelId: channel.id,
      remoteDelete: isRemoteUninstall,
      onRepaired: readAccessAgain,
    }
    const callbacks = {
      onSuccess() {
        notify.success(t('AppComponent.channelSetting.accessRemove.success', { name: assignee.name }))
        readAccessAgain()
        onClose()
      },
      onError: notify.failure,
    }
    if (assignee.type === 'user') void users.mutate({ ...access, userId: assignee.id }, callbacks)
    else void groups.mutate({ ...access, groupId: assignee.id }, callbacks)
  }
  return (
    <FormDialog
      isQuestion
      isDestructive
      title={t('channelSettingDeleteAccess.title')}
      action={t('common.delete')}
      onAction={remove}
      isBusy={users.isLoading || groups.isLoading}
      onClose={onClose}
    >
      <div className={styles.revocation}>
        <RichText
          i18nKey="channelSettingDeleteAccess.info"
          values={{ removedAccessName: assignee.name, channelName: channel.name }}
          components={{ 0: <p />, 1: <p />, '0.1': <b />, '0.3': <b /> }}
        />
        <Checkbox
          label={t('channelSettingDeleteAccess.remoteUninstall')}
          checked={isRemoteUninstall}
          onChange={setIsRemoteUninstall}
        />
      </div>
    </FormDialog>
  )
}
