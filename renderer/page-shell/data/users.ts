/*
 * Reads and changes users and their groups. Deleting a group and changing its members both go
 * through `readGroup` first, because they depend on what the group is now and not on what the
 * screen last showed. Lists of users come from two different requests, for members and for
 * outsiders, behind one hook. Most reads are retried, while the requests that change something are
 * sent through `once`.
 */
import { useCallback } from 'react'

import {
  createUserGroup,
  deleteUserGroup,
  fetchCurrentUser,
  fetchExternalUserList,
  fetchGlobalUserSearch,
  fetchUserById,
  fetchUserGroupList,
  fetchUserList,
  fetchUserNamespacesConfig,
  updateCurrentUserNewPassword,
  updateUserGroupMembers,
} from '../../../shared/api/users/operations.ts'
import type { UserGroupWithMember } from '../../../shared/api/users/records.ts'
import { isLeft, left, mapRight, right } from '../../../shared/core/result.ts'
import type { Result } from '../../../shared/core/result.ts'
import { FetchErrorWithResponse } from '../../../shared/request/failures.ts'
import type { ExtendedFetchErrors } from '../../../shared/request/failures.ts'
import { StatusCodes } from '../../../shared/request/status-codes.ts'
import {
  cachedQuery,
  deleteIfStill,
  editNow,
  fetchState,
  mutation,
  once,
  retried,
} from '../../foundation/backend/backend.ts'
import type { Caller, OfNamespace } from '../../foundation/backend/backend.ts'

export const useCurrentUser = fetchState(retried(fetchCurrentUser), { message: 'detail' })
export const useUserById = cachedQuery('user', once(fetchUserById))
export const useGlobalSearchUser = fetchState(retried(fetchGlobalUserSearch))
export const useUpdateCurrentUserNewPassword = mutation(once(updateCurrentUserNewPassword), {
  message: 'detail',
})

/** The member's own settings for a namespace. */
export const useUserNamespacesConfig = cachedQuery('userNamespacesConfig', once(fetchUserNamespacesConfig), {
  failsWith: 'failure',
  outlives: true,
  refetchOnWindowFocus: true,
})

export const useUserGroupList = fetchState(retried(fetchUserGroupList))
export const useCreateUserGroup = mutation(once(createUserGroup), { gives: 'reply' })

interface OneGroup extends OfNamespace {
  groupId: string
}

/**
 * Finds one group through the list request. Its failure has the same type as a failed request, so
 * callers handle both alike.
 */
async function readGroup({
  groupId,
  ...namespace
}: OneGroup): Promise<Result<ExtendedFetchErrors, UserGroupWithMember>> {
  const groups = await once(fetchUserGroupList)({ ...namespace, additionalParams: { groupId } })
  if (isLeft(groups)) return groups
  // The request already names the group, but the id is compared again, so another group in the
  // reply is never taken for it.
  const group = groups.right.data.find(({ id }) => id === groupId)
  // This failure is made here and not by the backend, which answers with a list that lacks the
  // group.
  return group ? right(group) : left(FetchErrorWithResponse.make({ code: StatusCodes.NOT_FOUND, url: '' }))
}

/**
 * The group as the member saw it when confirming. The name and count serve only the comparison and
 * aren't sent with the deletion.
 */
type SeenGroup = OneGroup & Pick<UserGroupWithMember, 'name' | 'member_count'>

/** Deletes the group only if colleagues haven't added or removed members since the member confirmed. */
export const useDeleteUserGroup = mutation(
  ({ name, member_count, ...group }: SeenGroup) =>
    deleteIfStill({
      read: () => readGroup(group),
      // A group confirmed with 5 members isn't deleted if it now has 6. A new name prevents it as
      // well.
      isStill: (now) => now.name === name && now.member_count === member_count,
      act: () => once(deleteUserGroup)(group),
    }),
  { gives: 'reply' },
)

interface GroupMembersChange extends OneGroup {
  /** User ids. */
  added?: readonly string[]
  removed?: readonly string[]
}

/** The backend replaces the whole list of members, so the current one is read first. */
export const useUpdateUserGroupMembers = mutation(
  ({ added = [], removed = [], ...group }: GroupMembersChange) =>
    editNow({
      // The change is given as a difference: `begun` has only the ids to remove and `wanted` only
      // those to add. Callers therefore don't need to know the other members. Users are reduced to
      // their ids, as the request takes nothing else of them.
      read: async () =>
        mapRight(await readGroup(group), ({ members }) => ({
          members: members.map(({ user_id }) => user_id),
        })),
      begun: { members: [...removed] },
      wanted: { members: [...added] },
      // `members` has to contain everyone who stays, because whoever is absent from the list loses
      // their place in the group.
      write: ({ members }) => once(updateUserGroupMembers)({ ...group, members }),
    }),
  { gives: 'reply' },
)

const fetchMembers = retried(fetchUserList)
const fetchOutsiders = retried(fetchExternalUserList)
type UserSearch = Parameters<typeof fetchMembers>[0]

/**
 * `isExternalUser` only chooses the request and is taken out of the search before it is sent.
 */
const useUserPage = fetchState(({ isExternalUser, ...search }: UserSearch & { isExternalUser: boolean }) =>
  isExternalUser ? fetchOutsiders(search) : fetchMembers(search),
)

/** The studio's own members, or with `isExternalUser` those invited from other studios. */
export function useUserList({
  isExternalUser = false,
  ...given
}: Partial<Caller> & { isExternalUser?: boolean }) {
  const { fetchData: fetchPage, ...state } = useUserPage(given)
  // Callers search without naming the kind of user, which is added here. The function changes when
  // `isExternalUser` does, so effects that depend on it run again.
  const fetchData = useCallback(
    (search: Omit<UserSearch, 'apiAsyncParam'>, asking?: Parameters<typeof fetchPage>[1]) =>
      fetchPage({ ...search, isExternalUser }, asking),
    [fetchPage, isExternalUser],
  )
  return { ...state, fetchData }
}
