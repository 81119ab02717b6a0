import { anything } from '../../core/codec.ts'
import { operation, publicOperation, rest } from '../operation/operation.ts'
import {
  BulkInviteUserResponseCodec,
  CreateUserGroupCodec,
  GetUserListResponseCodec,
  ListUserGroupsResponseCodec,
  PostUserResponseCodec,
  SearchUserNamespaceCodec,
  UserCodec,
  UserNamespacesConfigCodec,
} from './records.ts'
import type { BulkInviteUserRequestBody, User, UserInvite } from './records.ts'

const ADMIN = 'iam/v3/admin/namespaces/{namespace}'
const PUBLIC = 'iam/v3/public/namespaces/{namespace}'
const ME = `${PUBLIC}/users/me`
const MY_CONFIG = 'config/v2/namespaces/{namespace}/users/me/config'

/** These reads ignore the caller's abort signal. */
const read = { headers: 'token only', signal: 'none' } as const

export interface UserSearch {
  query?: string
  limit?: number
  offset?: number
  /** One or more user ids, separated by commas. */
  userId?: string
}

export interface GroupSearch {
  query?: string
  /** One or more group ids, separated by commas. */
  groupId?: string
}

export type UserGroupFields = Record<string, unknown>
export type PasswordFields = Record<string, unknown>

export const fetchCurrentUser = operation('GET iam/v3/admin/users/me', UserCodec, read)

export const fetchUserById = operation(`GET ${ADMIN}/users/{userId}`, UserCodec, read)

export const fetchUserList = operation(`GET ${ADMIN}/users/search`, GetUserListResponseCodec, {
  ...read,
  query: ({ additionalParams }: { additionalParams: UserSearch }) => additionalParams,
})

/** Lists users of other studios who have access to this namespace. */
export const fetchExternalUserList = operation(
  `GET ${ADMIN}/external/users/search`,
  GetUserListResponseCodec,
  { ...read, query: ({ additionalParams }: { additionalParams: UserSearch }) => additionalParams },
)

export const fetchGlobalUserSearch = operation('GET iam/v3/public/users/search', SearchUserNamespaceCodec, {
  ...read,
  query: ({ additionalParams }: { additionalParams: { emailAddress?: string } }) => additionalParams,
})

/** Like `fetchGlobalUserSearch`, but works without signing in. */
export const searchUserNamespace = publicOperation(
  'GET iam/v3/public/users/search',
  SearchUserNamespaceCodec,
  { query: rest<{ emailAddress: string }>() },
)

export const inviteUser = operation(`POST ${ADMIN}/users/invite`, PostUserResponseCodec, {
  body: ({ country, displayName, emailAddress, roleId }: UserInvite) => ({
    country,
    displayName,
    emailAddress,
    roleId,
  }),
})

export const bulkInviteUser = operation(`POST ${ADMIN}/users/invite/bulk`, BulkInviteUserResponseCodec, {
  body: ({ payload }: { payload: BulkInviteUserRequestBody }) => payload,
})

export const deleteUser = operation('DELETE iam/namespaces/{namespace}/users/{userId}', anything)
export const deleteExternalUser = operation(`DELETE ${ADMIN}/external/users/{userId}`, anything)

export interface SeveralUsers {
  /** User ids. */
  users: string[]
}

export const deleteBulkUsers = operation(`DELETE ${ADMIN}/users`, anything, {
  body: ({ users }: SeveralUsers) => users,
})

export const deleteExternalBulkUsers = operation(`DELETE ${ADMIN}/external/users`, anything, {
  body: ({ users }: SeveralUsers) => users,
})

/** Gives all these users the role. */
export const editBulkUsers = operation(`PUT ${ADMIN}/users/roles/{roleid}`, anything, {
  body: ({ users }: SeveralUsers) => users,
})

export const changeUserRoles = operation(`PUT ${ADMIN}/users/{userId}/roles`, anything, {
  body: ({ roles }: { roles: string[] }) => roles,
})

export const updateUser = operation(`PATCH ${ADMIN}/users/{userId}`, anything, {
  body: rest<Partial<User>>(),
})

export const requestResetPassword = operation(`POST ${ADMIN}/users/forgot`, anything, {
  body: rest<PasswordFields>(),
})

/** Requests the code for `resetPassword`. Works without signing in. */
export const requestResetPasswordCode = publicOperation(`POST ${PUBLIC}/users/forgot`, anything, {
  body: rest<PasswordFields>(),
  signal: 'none',
})

export const resetPassword = publicOperation(`POST ${PUBLIC}/users/reset`, anything, {
  body: rest<PasswordFields>(),
  signal: 'none',
})

export const updateCurrentUserPassword = operation(`PUT ${ME}/password`, anything, {
  body: rest<PasswordFields>(),
})

/** For members who still use the initial password of their account. It doesn't ask for the old password. */
export const updateCurrentUserNewPassword = operation(`POST ${ME}/newPassword`, anything, {
  body: ({ newPassword, languageTag }: { newPassword: string; languageTag: string }) => ({
    newPassword,
    languageTag,
  }),
})

export const updateCurrentUserProfile = operation(`PUT ${ME}`, UserCodec, {
  body: ({ displayName, languageTag }: { displayName: string; languageTag: string }) => ({
    displayName,
    languageTag,
  }),
})

/** Reports that the member is active now. */
export const saveLastActiveTime = operation(`POST ${ME}/saveLastActiveTime`, anything)

export const fetchUserGroupList = operation(`GET ${ADMIN}/groups`, ListUserGroupsResponseCodec, {
  ...read,
  query: ({
    limit,
    offset,
    additionalParams,
  }: {
    limit?: number
    offset?: number
    additionalParams?: GroupSearch
  }) => ({ limit, offset, ...additionalParams }),
})

export const createUserGroup = operation(`POST ${ADMIN}/groups`, CreateUserGroupCodec, {
  body: rest<UserGroupFields>(),
})

export const updateUserGroup = operation(`PATCH ${ADMIN}/groups/{groupId}`, anything, {
  body: rest<UserGroupFields>(),
})

export const deleteUserGroup = operation(`DELETE ${ADMIN}/groups/{groupId}`, anything, {
  body: rest<UserGroupFields>(),
})

/** Replaces all members of the group. */
export const updateUserGroupMembers = operation(`PUT ${ADMIN}/groups/{groupId}/members`, anything, {
  body: ({ members }: { members: Iterable<string> }) => [...members],
})

export const fetchUserNamespacesConfig = operation(`GET ${MY_CONFIG}`, UserNamespacesConfigCodec)

export const createUserNamespacesConfig = operation(`POST ${MY_CONFIG}`, anything, {
  body: ({ body }: { body: object }) => body,
})
