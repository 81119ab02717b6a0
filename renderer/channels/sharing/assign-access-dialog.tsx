import { useEffect, useState } from 'react'

import type { ChannelDetail } from '../../../shared/api/channels/records.ts'
import { isLeft } from '../../../shared/core/result.ts'
import { useNotify } from '../../foundation/overlay/overlay.ts'
import { TrashCanIcon } from '../../icons/core/core-icons.ts'
import {
  useCreateUserChannelViewer,
  useCreateUserGroupChannelViewer,
} from '../../page-shell/data/channels.ts'
import { useUserById } from '../../page-shell/data/users.ts'
import { t } from '../../texts/texts.ts'
import { ListItem } from '../../widgets/app/list-item.tsx'
import { SelectInputWithSearch } from '../../widgets/app/select-input-with-search.tsx'
import { Button, ButtonSize, ButtonVariant } from '../../widgets/corelib/button.tsx'
import { FormDialog, ItemList } from '../../widgets/screen/screen.ts'
import { AssigneeIcon, AssigneeOption, describeAssignee } from './assignee.tsx'
import { useAssigneeSearch } from './use-assignee-search.ts'
import type { Assignee } from './assignees.ts'

interface AssignAccessDialogProps {
  channel: ChannelDetail
  namespace: string
  /** Chosen already. */
  first?: Assignee
  dismissal?: string
  onClose(): void
}

/** For a channel that has just been made: whoever made it sees it too. */
export function SidebarAssignAccessDialog(props: AssignAccessDialogProps) {
  const { namespace } = props
  const { id: channelId, game_id: gameId, created_by } = props.channel
  const { mutate: admitCreator } = useCreateUserChannelViewer()
  useEffect(() => {
    void admitCreator({ namespace, gameId, channelId, bodyParams: { users: [created_by] } })
  }, [admitCreator, namespace, gameId, channelId, created_by])
  return <AssignAccessDialog {...props} />
}

/** Lets people and groups of the studio see a private channel. */
export function AssignAccessDialog(props: AssignAccessDialogProps) {
  const { channel, namespace, first, onClose } = props
  const { dismissal = t('common.skip', { defaultValue: 'Skip' }) } = props
  const [selected, setSelected] = useState<readonly Assignee[]>(first ? [first] : [])
  const { found, isSearching, search } = useAssigneeSearch(namespace)
  const { grant, isGranting } = useGrant(channel, namespace)

  function choose(id: string) {
    const assignee = found.find((one) => one.id === id)
    if (assignee) setSelected((others) => [...others.filter((other) => other.id !== id), assignee])
  }
  async function add() {
    await grant(selected)
    onClose()
  }
  return (
    <FormDialog
      title={t('AppComponent.channel.sidebarAssignAccess.title', { channelName: `"${channel.name}"` })}
      action={t('common.add')}
      onAction={selected.length > 0 ? () => void add() : undefined}
      isBusy={isGranting}
      dismissal={dismissal}
      onClose={onClose}
    >
      <SelectInputWithSearch
        dynamicOptions
        isLoading={isSearching}
        placeholder={t('AppComponent.channel.sidebarAssignAccess.placeholder')}
        options={found.map((assignee) => ({
          value: assignee.id,
          label: assignee.name,
          renderOption: <AssigneeOption assignee={assignee} />,
        }))}
        onChange={search}
        onSelect={({ value }) => choose(value)}
      />
      {selected.length > 0 && (
        <ItemList>
          {selected.map((assignee) => (
            <ListItem
              key={assignee.id}
              avatar={<AssigneeIcon type={assignee.type} />}
              title={assignee.name}
              subtitle={describeAssignee(assignee)}
              rightComponent={
                <Button
                  buttonVariant={ButtonVariant.icon}
                  buttonSize={ButtonSize.small}
                  iconBorder={false}
                  title="Remove"
                  icon={<TrashCanIcon size={16} />}
                  onClick={() => setSelected((others) => others.filter(({ id }) => id !== assignee.id))}
                />
              }
            />
          ))}
          <Owner namespace={namespace} userId={channel.created_by} />
        </ItemList>
      )}
    </FormDialog>
  )
}

function Owner({ namespace, userId }: { namespace: string; userId: string }) {
  const { data } = useUserById({ namespace, userId })
  return (
    <ListItem
      avatar={<AssigneeIcon type="user" />}
      title={data?.displayName}
      subtitle={data?.emailAddress}
      rightComponent={t('sidebarAssignAccessDialog.owner')}
    />
  )
}

function useGrant({ id: channelId, game_id: gameId, name }: ChannelDetail, namespace: string) {
  const users = useCreateUserChannelViewer()
  const groups = useCreateUserGroupChannelViewer()
  const notify = useNotify()

  /** Both lists are sent, also an empty one, but only those with somebody in them can fail the member. */
  async function grant(selected: readonly Assignee[]): Promise<void> {
    const idsOf = (type: Assignee['type']) => selected.filter((one) => one.type === type).map((one) => one.id)
    const channel = { namespace, gameId, channelId }
    const [userIds, groupIds] = [idsOf('user'), idsOf('group')]
    const forUsers = await users.mutate({ ...channel, bodyParams: { users: userIds } })
    const forGroups = await groups.mutate({ ...channel, bodyParams: { groups: groupIds } })
    const haveUsersFailed = userIds.length > 0 && forUsers !== null && isLeft(forUsers)
    const haveGroupsFailed = groupIds.length > 0 && forGroups !== null && isLeft(forGroups)
    if (haveUsersFailed || haveGroupsFailed) notify.warn(t('sidebarAssignAccessDialog.failed', { name }))
    else notify.success(t('sidebarAssignAccessDialog.success', { name }))
  }
  return { grant, isGranting: users.isLoading || groups.isLoading }
}
