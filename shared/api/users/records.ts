/** User accounts, user groups, and the member's pinned namespaces. */
import { boolean, list, nameOf, number, optional, optionalOrNull, record, text } from '../../core/codec.ts'
import type { TypeOf } from '../../core/codec.ts'
import { Enum } from '../../core/enum.ts'
import { ResponseBodyWithPagination } from '../../request/pagination.ts'

/** The platform that an account signs in with. */
export const UserPlatformType = Enum(
  'google',
  'azuresaml',
  'okta',
  'externalvantor',
  '',
  'atlassian',
  'jiraserver',
)

export const UserPermissionCodec = record(
  {
    action: number,
    resource: text,
    schedAction: optional(number),
    schedCron: optional(text),
    schedRange: optional(list(text)),
  },
  'UserPermission',
)

export const UserCodec = record(
  {
    authType: text,
    bans: list(record({ ban: text, banId: text, endDate: text })),
    country: text,
    createdAt: text,
    dateOfBirth: text,
    displayName: text,
    deletionStatus: boolean,
    emailVerified: boolean,
    enabled: boolean,
    lastDateOfBirthChangedTime: text,
    lastEnabledChangedTime: text,
    /** Empty for headless accounts, which have no e-mail address. */
    emailAddress: text,
    /** The account's home namespace. */
    namespace: text,
    oldEmailAddress: text,
    permissions: list(UserPermissionCodec),
    phoneVerified: boolean,
    /** The ids of the account's roles in its home namespace. */
    roles: list(text),
    userId: text,
    /** True until the member has changed the initial password. */
    defaultPassword: boolean,
    newEmailAddress: optional(text),
    phoneNumber: optional(text),
    platformId: optional(nameOf(UserPlatformType)),
    platformUserId: optional(text),
    userName: optional(text),
    lastLoginAt: optional(text),
    lastActiveAt: optional(text),
    /** The ids of the account's user groups. */
    userGroups: optionalOrNull(list(text)),
    isInactive: optional(boolean),
  },
  'User',
)
export type User = TypeOf<typeof UserCodec>

export const isHeadlessAccount = ({ emailAddress }: Pick<User, 'emailAddress'>): boolean =>
  emailAddress === ''

export const GetUserListResponseCodec = ResponseBodyWithPagination(list(UserCodec))

export const UserInviteCodec = record(
  { country: text, displayName: text, emailAddress: text, roleId: text },
  'UserInvite',
)
export type UserInvite = TypeOf<typeof UserInviteCodec>

export const BulkInviteUserRequestBodyCodec = list(UserInviteCodec)
export type BulkInviteUserRequestBody = TypeOf<typeof BulkInviteUserRequestBodyCodec>

/** An invited user. */
export const PostUserResponseCodec = record(
  {
    authType: text,
    country: text,
    dateOfBirth: text,
    displayName: text,
    emailAddress: text,
    namespace: text,
    userId: text,
  },
  'PostUserResponse',
)

export const BulkInviteUserResponseCodec = list(PostUserResponseCodec)

export const UserGroupMembershipCodec = record(
  { display_name: text, user_id: text, email_address: text },
  'UserGroupMembership',
)

export const UserGroupWithMemberCodec = record(
  {
    description: text,
    id: text,
    member_count: number,
    members: list(UserGroupMembershipCodec),
    name: text,
    created_at: optional(text),
  },
  'UserGroupWithMember',
)
export type UserGroupWithMember = TypeOf<typeof UserGroupWithMemberCodec>

export const ListUserGroupsResponseCodec = ResponseBodyWithPagination(list(UserGroupWithMemberCodec))

export const CreateUserGroupCodec = record({ description: text, id: text, name: text }, 'CreateUserGroup')

export const UserNamespacesConfigCodec = record(
  { config: record({ pinned_namespaces: optionalOrNull(list(text)) }) },
  'UserNamespacesConfig',
)

/** The home namespace of the account with this e-mail address. */
export const SearchUserNamespaceCodec = record(
  { emailAddress: text, namespace: text, platformId: text },
  'SearchUserNamespace',
)
