import type { ChannelDetail } from '../../../shared/api/channels/records.ts'
import { isLeft } from '../../../shared/core/result.ts'
import { useNotify } from '../../foundation/overlay/overlay.ts'
import {
  useCreateUserChannelViewer,
  useCreateUserGroupChannelViewer,
} from '../../page-shell/data/channels.ts'
import { t } from '../../texts/texts.ts'
import { useEditChannel } from '../use-edit-channel.ts'
import type { Assignee } from './assignees.ts'
import { useReadAccessAgain } from './use-read-access-again.ts'
import { useShareChannelMultiple } from './use-share-channel.ts'

/** Gives people and groups access to a private channel. */
export function useGrant(channel: ChannelDetail, namespace: string) {
  const { id: channelId, game_id: gameId, name } = channel
  const users = useCreateUserChannelViewer()
  const groups = useCreateUserGroupChannelViewer()
  const outsiders = useShareChannelMultiple()
  const { edit, isLoading: isOpening } = useEditChannel()
  const readAccessAgain = useReadAccessAgain(channel)
  const notify = useNotify()

  /** Turns on sharing with outsiders, which the backend requires before one of them is invited. */
  const openToOutsiders = async () =>
    channel.external_share ||
    new Promise<boolean>((resolve) =>
      edit(
        channel,
        { begun: { external_share: false }, wanted: { external_share: true } },
        { onSuccess: () => resolve(true), onError: () => resolve(false) },
      ),
    )

  async function invite(emails: readonly string[]): Promise<boolean> {
    if (!(await openToOutsiders())) return false
    const shared = await outsiders.mutate({ namespace, gameId, channelId, bodyParams: { emails } })
    return shared !== null && !isLeft(shared)
  }

  /** The requests for members and groups are sent even with empty lists, but then their errors are ignored. */
  async function grant(selected: readonly Assignee[]): Promise<void> {
    const idsOf = (type: Assignee['type']) => selected.filter((one) => one.type === type).map((one) => one.id)
    const asked = { namespace, gameId, channelId, onRepaired: readAccessAgain }
    const [userIds, groupIds, emails] = [idsOf('user'), idsOf('group'), idsOf('external')]
    const forUsers = await users.mutate({ ...asked, bodyParams: { users: userIds } })
    const forGroups = await groups.mutate({ ...asked, bodyParams: { groups: groupIds } })
    const haveFailed =
      (userIds.length > 0 && forUsers !== null && isLeft(forUsers)) ||
      (groupIds.length > 0 && forGroups !== null && isLeft(forGroups)) ||
      (emails.length > 0 && !(await invite(emails)))
    readAccessAgain()
    if (haveFailed) notify.warn(t('sidebarAssignAccessDialog.failed', { name }))
    else notify.success(t('sidebarAssignAccessDialog.success', { name }))
  }
  const isGranting = users.isLoading || groups.isLoading || outsiders.isLoading || isOpening
  return { grant, isGranting }
}
