/*
 * Lets the user collect people and groups and give them access to a channel in one step. Two
 * exported dialogs wrap the same inner one and differ in the search they pass in, the label of the
 * dismissal and the person selected at the start. The inner dialog holds the selection, hands it
 * to grant and closes when that is done.
 */
import { useEffect, useState } from 'react'

import type { ChannelDetail } from '../../../shared/api/channels/records.ts'
import { useCreateUserChannelViewer } from '../../page-shell/data/channels.ts'
import { useUserById } from '../../page-shell/data/users.ts'
import { t } from '../../texts/texts.ts'
import { FormDialog, ItemList } from '../../widgets/screen/screen.ts'
import { AssigneeRow, AssigneeSearch } from './assignee-parts.tsx'
import { describeUser } from './assignees.ts'
import type { Assignee, SearchForAssignees } from './assignees.ts'
import { useAccessSearch } from './use-access-search.ts'
import { useAssigneeSearch } from './use-assignee-search.ts'
import { useGrant } from './use-grant.ts'
import { useReadAccessAgain } from './use-read-access-again.ts'

interface AssignAccessProps {
  channel: ChannelDetail
  namespace: string
  onClose(): void
}

/** For a new channel. Also gives its creator access. */
export function SidebarAssignAccessDialog(props: AssignAccessProps) {
  const { namespace } = props
  const people = useAssigneeSearch(namespace)
  const { id: channelId, game_id: gameId, created_by } = props.channel
  const { mutate: admitCreator } = useCreateUserChannelViewer()
  const readAccessAgain = useReadAccessAgain(props.channel)
  // Runs when the dialog appears, so the creator is admitted whether the user then adds somebody
  // or skips. It runs again when a dependency changes, so admitCreator and readAccessAgain must
  // keep their identity between renders; otherwise the request would be repeated.
  useEffect(() => {
    const creator = { namespace, gameId, channelId, bodyParams: { users: [created_by] } }
    void admitCreator({ ...creator, onRepaired: readAccessAgain }, { onSuccess: readAccessAgain })
  }, [admitCreator, readAccessAgain, namespace, gameId, channelId, created_by])
  return <AssignAccessDialog {...props} people={people} dismissal={t('common.skip')} />
}

/** For an existing channel. Can also add people from outside the studio. */
export function ChannelSettingAssignAccessDialog(props: AssignAccessProps & { first: Assignee }) {
  const people = useAccessSearch(props.namespace)
  return <AssignAccessDialog {...props} people={people} dismissal={t('common.cancel')} />
}

interface AssignAccessDialogProps extends AssignAccessProps {
  people: SearchForAssignees
  /** Selected from the start. */
  first?: Assignee
  dismissal: string
}

/**
 * The selection and the owner's row are separate: the owner is shown for information, is never in
 * selected and so is not passed to grant. The row appears only without a first person and once
 * somebody is selected. With an empty selection there is no add action.
 */
function AssignAccessDialog(props: AssignAccessDialogProps) {
  const { channel, namespace, people, first, dismissal, onClose } = props
  // first counts on the first render only. After that it is an ordinary entry, which the user can
  // remove.
  const [selected, setSelected] = useState<readonly Assignee[]>(first ? [first] : [])
  const { grant, isGranting } = useGrant(channel, namespace)

  // Serves removing and choosing alike. Choosing A again in [A, B] gives [B, A]: the person moves
  // to the end and is not listed twice, which also keeps the ids unique as row keys.
  const without = (id: string) => selected.filter((other) => other.id !== id)
  async function add() {
    // The dialog stays until grant has finished, and isGranting marks it as busy meanwhile.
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
      <AssigneeSearch
        // The search field opens its list on focus, which would cover the person who is already selected.
        autoFocus={!first}
        people={people}
        placeholder={t('AppComponent.channel.sidebarAssignAccess.placeholder')}
        onChoose={(assignee) => setSelected([...without(assignee.id), assignee])}
      />
      {selected.length > 0 && (
        <ItemList>
          {selected.map((assignee) => (
            <AssigneeRow
              key={assignee.id}
              assignee={assignee}
              onRemove={() => setSelected(without(assignee.id))}
            />
          ))}
          {!first && <Owner namespace={namespace} userId={channel.created_by} />}
        </ItemList>
      )}
    </FormDialog>
  )
}

function Owner({ namespace, userId }: { namespace: string; userId: string }) {
  // Until the user has been loaded there is no data, and no row is drawn.
  const { data } = useUserById({ namespace, userId })
  return data && <AssigneeRow isOwner assignee={describeUser(data)} />
}
