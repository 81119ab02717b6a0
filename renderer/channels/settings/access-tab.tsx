import { useState } from 'react'

import type { ChannelDetail } from '../../../shared/api/channels/records.ts'
import { useOpened } from '../../foundation/hooks/hooks.ts'
import { useNotify } from '../../foundation/overlay/overlay.ts'
import { useMember } from '../../foundation/state/state.ts'
import { useDeleteGroupChannel, useDeleteViewer } from '../../page-shell/data/channels.ts'
import { RichText, t } from '../../texts/texts.ts'
import {
  Checkbox,
  CommonError,
  EmptyState,
  EndOfList,
  FailedState,
  FormDialog,
  ItemList,
  ListItem,
  LoadingState,
  RemoveButton,
  SelectInputWithSearch,
} from '../../widgets/screen/screen.ts'
import { ChannelSettingAssignAccessDialog } from '../sharing/assign-access-dialog.tsx'
import { AssigneeIcon, AssigneeOption, describeAssignee, OwnerMark } from '../sharing/assignee.tsx'
import type { Assignee } from '../sharing/assignees.ts'
import { useGroupsWithAccess, usePeopleWithAccess } from '../sharing/channel-access.ts'
import { useAccessSearch } from '../sharing/use-access-search.ts'
import { useReadAccessAgain } from '../sharing/use-read-access-again.ts'
import styles from './settings.module.css'

/** The people and groups who may see a private channel. */
export function AccessTab({ channel }: { channel: ChannelDetail }) {
  const { namespace } = useMember()
  const { found, isSearching, error, search, reset, hasNext, onLoadMore } = useAccessSearch(namespace)
  const [added, setAdded] = useState<Assignee | null>(null)
  const { opened: removed, open: askToRemove, close: stopRemoving } = useOpened<Assignee>()
  const [isRemoteUninstall, setIsRemoteUninstall] = useState(true)

  return (
    <div className={styles.access}>
      <SelectInputWithSearch
        dynamicOptions
        isLoading={isSearching}
        hasMoreData={hasNext}
        onLoadMore={onLoadMore}
        placeholder={t('AppComponent.channel.assignAccess.placeholder')}
        options={found.map((assignee) => ({
          value: assignee.id,
          label: assignee.name,
          renderOption: <AssigneeOption assignee={assignee} />,
        }))}
        errorMessage={error && <CommonError onlyMessage error={error.error} label="People" />}
        onChange={search}
        onSelect={({ value }) => {
          setAdded(found.find(({ id }) => id === value) ?? null)
          reset()
        }}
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

  const rowOf = (assignee: Assignee) => (
    <AccessRow
      key={assignee.id}
      assignee={assignee}
      onRemove={assignee.id === ownerId ? undefined : () => onRemove(assignee)}
    />
  )
  // The owner comes first, and may come again with the others.
  const listed = new Map(people.rows.map((person) => [person.id, person]))
  return (
    <ItemList>
      {[...listed.values()].map(rowOf)}
      <EndOfList list={people} />
      {groups.map(rowOf)}
    </ItemList>
  )
}

interface AccessRowProps {
  assignee: Assignee
  /** Nobody takes a channel from its owner. */
  onRemove: (() => void) | undefined
}

const AccessRow = ({ assignee, onRemove }: AccessRowProps) => (
  <ListItem
    avatar={<AssigneeIcon type={assignee.type} />}
    title={assignee.name}
    subtitle={describeAssignee(assignee)}
    rightComponent={onRemove ? <RemoveButton name={assignee.name} onClick={onRemove} /> : <OwnerMark />}
  />
)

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
