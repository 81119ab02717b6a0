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
import { cachedQuery, fetchState, mutation, once, retried } from '../../foundation/backend/backend.ts'
import type { Caller } from '../../foundation/backend/backend.ts'

export const useCurrentUser = fetchState(retried(fetchCurrentUser), { message: 'detail' })
export const useUserById = cachedQuery('user', once(fetchUserById))
export const useGlobalSearchUser = fetchState(retried(fetchGlobalUserSearch))
export const useUpdateCurrentUserNewPassword = mutation(once(updateCurrentUserNewPassword), {
  message: 'detail',
})

/** What members have set for themselves in a namespace. */
export const useUserNamespacesConfig = cachedQuery('userNamespacesConfig', once(fetchUserNamespacesConfig), {
  failsWith: 'failure',
  outlives: true,
  refetchOnWindowFocus: true,
})

export const useUserGroupList = fetchState(retried(fetchUserGroupList))
export const useCreateUserGroup = mutation(once(createUserGroup), { gives: 'reply' })
export const useDeleteUserGroup = mutation(once(deleteUserGroup), { gives: 'reply' })
export const useUpdateUserGroupMembers = mutation(once(updateUserGroupMembers), { gives: 'reply' })

const fetchMembers = retried(fetchUserList)
const fetchOutsiders = retried(fetchExternalUserList)
type UserSearch = Parameters<typeof fetchMembers>[0]

const useUserPage = fetchState(({ isExternalUser, ...search }: UserSearch & { isExternalUser: boolean }) =>
  isExternalUser ? fetchOutsiders(search) : fetchMembers(search),
)

/** The studio's own members, or those whom it has invited from elsewhere. */
export function useUserList({
  isExternalUser = false,
  ...given
}: Partial<Caller> & { isExternalUser?: boolean }) {
  const { fetchData: fetchPage, ...state } = useUserPage(given)
  const fetchData = useCallback(
    (search: Omit<UserSearch, 'apiAsyncParam'>, asking?: Parameters<typeof fetchPage>[1]) =>
      fetchPage({ ...search, isExternalUser }, asking),
    [fetchPage, isExternalUser],
  )
  return { ...state, fetchData }
}
