/** Who may see a private channel, with their names. */
import { fetchChannelGroupList, fetchChannelViewerList } from '../../../shared/api/channels/operations.ts'
import { fetchUserGroupList } from '../../../shared/api/users/operations.ts'
import { isLeft, right } from '../../../shared/core/result.ts'
import { cachedQuery, everyPage, retried } from '../../foundation/backend/backend.ts'
import type { Caller } from '../../foundation/backend/backend.ts'
import { describeGroup } from './assignees.ts'
import type { Assignee } from './assignees.ts'
import { findUsers, IDS_AT_ONCE, inPortions } from './find-users.ts'
import type { OfNamespace } from './find-users.ts'

interface Question extends Caller {
  namespace: string
  gameId: string
  channelId: string
  /** Comes first, where there is anybody. */
  ownerId?: string
}

async function findGroups(caller: OfNamespace, ids: string[]): Promise<Assignee[]> {
  const page = { limit: IDS_AT_ONCE, offset: 0, additionalParams: { groupId: ids.join(',') } }
  const found = await retried(fetchUserGroupList)({ ...caller, ...page })
  return isLeft(found) ? [] : found.right.data.map(describeGroup)
}

async function fetchAccess({ ownerId, ...channel }: Question) {
  const viewers = await everyPage(retried(fetchChannelViewerList))(channel)
  if (isLeft(viewers)) return viewers
  const groups = await everyPage(retried(fetchChannelGroupList))(channel)
  if (isLeft(groups)) return groups

  const { apiAsyncParam, namespace } = channel
  const caller = { apiAsyncParam, namespace }
  const viewerIds = viewers.right.map(({ user_id }) => user_id)
  const userIds = new Set(viewerIds.length > 0 && ownerId ? [ownerId, ...viewerIds] : viewerIds)
  const groupIds = groups.right.map(({ group_id }) => group_id)
  const found = await Promise.all([
    findUsers(caller, [...userIds]),
    ...inPortions(groupIds).map((ids) => findGroups(caller, ids)),
  ])
  return right(found.flat())
}

export const useChannelAccess = cachedQuery(
  'channelAccess',
  Object.assign(fetchAccess, { repeats: true as const }),
)
