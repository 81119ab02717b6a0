import { useEffect, useState } from 'react'

import type { ChannelDetail } from '../../../shared/api/channels/records.ts'
import type { HookError } from '../../foundation/backend/backend.ts'
import { useCreateUserChannelViewer } from '../../page-shell/data/channels.ts'
import { useUserById } from '../../page-shell/data/users.ts'
import { t } from '../../texts/texts.ts'
import {
  CommonError,
  FormDialog,
  ItemList,
  ListItem,
  RemoveButton,
  SelectInputWithSearch,
} from '../../widgets/screen/screen.ts'
import { AssigneeIcon, AssigneeOption, describeAssignee, OwnerMark } from './assignee.tsx'
import type { Assignee } from './assignees.ts'
import { useAccessSearch } from './use-access-search.ts'
import { useAssigneeSearch } from './use-assignee-search.ts'
import { useGrant } from './use-grant.ts'
import { useReadAccessAgain } from './use-read-access-again.ts'

interface AssignAccessProps {
  channel: ChannelDetail
  namespace: string
  onClose(): void
}

/** For a channel that has just been made: whoever made it sees it too. */
export function SidebarAssignAccessDialog(props: AssignAccessProps) {
  const { namespace } = props
  const search = useAssigneeSearch(namespace)
  const { id: channelId, game_id: gameId, created_by } = props.channel
  const { mutate: admitCreator } = useCreateUserChannelViewer()
  const readAccessAgain = useReadAccessAgain(props.channel)
  useEffect(() => {
    const bodyParams = { users: [created_by] }
    void admitCreator({ namespace, gameId, channelId, bodyParams }, { onSuccess: readAccessAgain })
  }, [admitCreator, readAccessAgain, namespace, gameId, channelId, created_by])
  return <AssignAccessDialog {...props} search={search} dismissal={t('common.skip')} />
}

/** For a channel that is there already. It may reach people outside the studio too. */
export function ChannelSettingAssignAccessDialog(props: AssignAccessProps & { first: Assignee }) {
  const search = useAccessSearch(props.namespace)
  return <AssignAccessDialog {...props} search={search} dismissal={t('common.cancel')} />
}

interface AssignAccessDialogProps extends AssignAccessProps {
  search: {
    found: readonly Assignee[]
    isSearching: boolean
    error: HookError | null
    search(text: string): void
  }
  /** Chosen already. */
  first?: Assignee
  dismissal: string
}

function AssignAccessDialog(props: AssignAccessDialogProps) {
  const { channel, namespace, first, dismissal, onClose } = props
  const { found, isSearching, error, search } = props.search
  const [selected, setSelected] = useState<readonly Assignee[]>(first ? [first] : [])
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
        autoFocus
        dynamicOptions
        isLoading={isSearching}
        placeholder={t('AppComponent.channel.sidebarAssignAccess.placeholder')}
        options={found.map((assignee) => ({
          value: assignee.id,
          label: assignee.name,
          renderOption: <AssigneeOption assignee={assignee} />,
        }))}
        errorMessage={error && <CommonError onlyMessage error={error.error} label="People" />}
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
                <RemoveButton
                  name={assignee.name}
                  onClick={() => setSelected((others) => others.filter(({ id }) => id !== assignee.id))}
                />
              }
            />
          ))}
          {!first && <Owner namespace={namespace} userId={channel.created_by} />}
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
      rightComponent={<OwnerMark />}
    />
  )
}
