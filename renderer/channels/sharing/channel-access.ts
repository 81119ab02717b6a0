/** The people and groups who may see a private channel, with their names. */
import { fetchChannelGroupList, fetchChannelViewerList } from '../../../shared/api/channels/operations.ts'
import { fetchUserGroupList } from '../../../shared/api/users/operations.ts'
import { isLeft, mapRight, right } from '../../../shared/core/result.ts'
import type { Result } from '../../../shared/core/result.ts'
import type { ExtendedFetchErrors } from '../../../shared/request/failures.ts'
import { cachedQuery, endlessList, everyPage, repeating, retried } from '../../foundation/backend/backend.ts'
import type { OfGame, OfNamespace, PageOfRows } from '../../foundation/backend/backend.ts'
import { describeGroup } from './assignees.ts'
import type { Assignee } from './assignees.ts'
import { findAll, findUsers, IDS_AT_ONCE } from './find-users.ts'

interface OfChannel extends OfGame {
  channelId: string
}

interface PageOfPeople extends OfChannel {
  /** Listed first, unless there are no viewers at all. */
  ownerId: string
  limit: number
  offset: number
}

/** Reads one page of viewers with their names, so that a long list shows at once. */
async function fetchPeople({
  ownerId,
  ...page
}: PageOfPeople): Promise<Result<ExtendedFetchErrors, PageOfRows<Assignee>>> {
  const viewers = await retried(fetchChannelViewerList)(page)
  if (isLeft(viewers)) return viewers
  const ids = viewers.right.data.map(({ user_id }) => user_id)
  const isStart = page.offset === 0 && ids.length > 0
  const { apiAsyncParam, namespace } = page
  const found = await findUsers({ apiAsyncParam, namespace }, [...new Set(isStart ? [ownerId, ...ids] : ids)])
  if (isLeft(found)) return found
  const data = found.right
  const { paging } = viewers.right
  // People who have left the studio have no name and are skipped. A page of only such people would look like the end
  // of the list, so the next one is read.
  const isGap = data.length === 0 && ids.length > 0 && paging.next !== ''
  return isGap ? fetchPeople({ ownerId, ...page, offset: page.offset + page.limit }) : right({ data, paging })
}

async function findGroups(caller: OfNamespace, ids: string[]) {
  const page = { limit: IDS_AT_ONCE, offset: 0, additionalParams: { groupId: ids.join(',') } }
  const found = await retried(fetchUserGroupList)({ ...caller, ...page })
  return mapRight(found, ({ data }) => data.map(describeGroup))
}

async function fetchGroups(channel: OfChannel) {
  const groups = await everyPage(retried(fetchChannelGroupList))(channel)
  if (isLeft(groups)) return groups
  const { apiAsyncParam, namespace } = channel
  const groupIds = groups.right.map(({ group_id }) => group_id)
  return findAll(groupIds, (ids) => findGroups({ apiAsyncParam, namespace }, ids))
}

async function fetchEverybody(channel: OfChannel) {
  const viewers = await everyPage(retried(fetchChannelViewerList))(channel)
  if (isLeft(viewers)) return viewers
  const groups = await fetchGroups(channel)
  if (isLeft(groups)) return groups
  const { apiAsyncParam, namespace } = channel
  const ids = new Set(viewers.right.map(({ user_id }) => user_id))
  const people = await findUsers({ apiAsyncParam, namespace }, [...ids])
  return mapRight(people, (found) => [...found, ...groups.right])
}

export const usePeopleWithAccess = endlessList('peopleWithAccess', repeating(fetchPeople), ({ id }) => id)
export const useGroupsWithAccess = cachedQuery('groupsWithAccess', repeating(fetchGroups))
/** Reads all people and groups at once. */
export const useChannelAccess = cachedQuery('channelAccess', repeating(fetchEverybody))
