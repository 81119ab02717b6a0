import { describe, expect, test } from 'vitest'

import { resetCodesOf } from '../../../studio/services/own-account.ts'
import { roleIds } from '../../../studio/world/roles.ts'
import { makeWorld } from '../../../studio/world/make-world.ts'
import type { World } from '../../../studio/world/world.ts'
import { checkOperations } from '../../../test/operation-cases.ts'
import { UserInputValidatorHelper } from './display-name.ts'
import * as operations from './operations.ts'
import { isHeadlessAccount, UserCodec } from './records.ts'

/** Adds a member of another studio who has access to this namespace. */
function addGuest(world: World) {
  const guest = world.member('Petra Novak', 'user', { namespace: 'harbor-works' })
  world.guests.push({ namespace: world.namespace, userId: guest.userId })
  return guest
}

const read = { headers: 'token only', ignoresCallerSignal: true } as const

checkOperations('users', operations, ({ world }) => {
  const { namespace } = world
  const ada = world.members[0]!
  const jonas = world.member('Jonas Weller', 'developer')
  const guest = addGuest(world)
  const group = world.group('Playtesters', [jonas])
  const ADMIN = `/iam/v3/admin/namespaces/${namespace}`
  const PUBLIC = `/iam/v3/public/namespaces/${namespace}`
  const invitation = {
    country: 'PT',
    displayName: 'Luis Ferreira',
    emailAddress: 'luis@northlight.example',
    roleId: roleIds.qa,
  }
  const home = { emailAddress: jonas.emailAddress, namespace }
  const address = encodeURIComponent(jonas.emailAddress)
  const newPassword = { newPassword: 'secret', languageTag: 'en' }
  const profile = { displayName: 'Ada B.', languageTag: 'en' }
  const reset = { emailAddress: jonas.emailAddress, code: 'a1b2', newPassword: 'secret' }
  resetCodesOf(world).set(jonas.emailAddress, 'a1b2')
  return {
    fetchCurrentUser: {
      with: {},
      asks: 'GET /iam/v3/admin/users/me',
      ...read,
      reply: { userId: ada.userId, roles: [roleIds.admin] },
    },
    fetchUserById: {
      with: { namespace, userId: guest.userId },
      asks: `GET ${ADMIN}/users/${guest.userId}`,
      ...read,
      reply: { displayName: 'Petra Novak' },
      mayLack: [
        'newEmailAddress',
        'phoneNumber',
        'platformId',
        'platformUserId',
        'userName',
        'lastLoginAt',
        'lastActiveAt',
        'isInactive',
        'schedAction',
        'schedCron',
        'schedRange',
      ],
      mayBeNull: ['userGroups'],
    },
    fetchUserList: [
      {
        with: { namespace, additionalParams: { query: 'jonas w', limit: 3 } },
        asks: `GET ${ADMIN}/users/search?query=jonas+w&limit=3`,
        ...read,
        reply: { data: [{ userId: jonas.userId }] },
      },
      {
        with: { namespace, additionalParams: {} },
        asks: `GET ${ADMIN}/users/search?`,
        ...read,
        reply: { total_data: 2 },
      },
    ],
    fetchExternalUserList: {
      with: { namespace, additionalParams: { userId: `x,${guest.userId}` } },
      asks: `GET ${ADMIN}/external/users/search?userId=x%2C${guest.userId}`,
      ...read,
      reply: { data: [{ userId: guest.userId }] },
    },
    fetchGlobalUserSearch: {
      with: { additionalParams: { emailAddress: jonas.emailAddress } },
      asks: `GET /iam/v3/public/users/search?emailAddress=${address}`,
      ...read,
      reply: home,
    },
    searchUserNamespace: {
      with: { emailAddress: jonas.emailAddress },
      asks: `GET /iam/v3/public/users/search?emailAddress=${address}`,
      headers: 'JSON',
      reply: home,
    },
    inviteUser: {
      with: { namespace, ...invitation },
      asks: `POST ${ADMIN}/users/invite`,
      body: invitation,
      reply: { displayName: 'Luis Ferreira', namespace },
      after: () => expect(world.members.at(-1)).toMatchObject({ roles: [roleIds.qa], defaultPassword: true }),
    },
    bulkInviteUser: {
      with: { namespace, payload: [invitation] },
      asks: `POST ${ADMIN}/users/invite/bulk`,
      body: [invitation],
      reply: [{ emailAddress: invitation.emailAddress }],
    },
    deleteUser: {
      with: { namespace, userId: jonas.userId },
      asks: `DELETE /iam/namespaces/${namespace}/users/${jonas.userId}`,
      after: () => {
        expect(world.members).not.toContain(jonas)
        expect(group.members).toEqual([])
      },
    },
    deleteExternalUser: {
      with: { namespace, userId: guest.userId },
      asks: `DELETE ${ADMIN}/external/users/${guest.userId}`,
      after: () => expect(world.guests).toEqual([]),
    },
    deleteBulkUsers: {
      with: { namespace, users: [jonas.userId] },
      asks: `DELETE ${ADMIN}/users`,
      body: [jonas.userId],
      after: () => expect(world.members).not.toContain(jonas),
    },
    deleteExternalBulkUsers: {
      with: { namespace, users: [guest.userId] },
      asks: `DELETE ${ADMIN}/external/users`,
      body: [guest.userId],
      after: () => expect(world.guests).toEqual([]),
    },
    editBulkUsers: {
      with: { namespace, roleid: roleIds.qa, users: [jonas.userId] },
      asks: `PUT ${ADMIN}/users/roles/${roleIds.qa}`,
      body: [jonas.userId],
      after: () => expect(jonas.roles).toEqual([roleIds.qa]),
    },
    changeUserRoles: {
      with: { namespace, userId: jonas.userId, roles: [roleIds.user] },
      asks: `PUT ${ADMIN}/users/${jonas.userId}/roles`,
      body: [roleIds.user],
      after: () => expect(jonas.roles).toEqual([roleIds.user]),
    },
    updateUser: {
      with: { namespace, userId: jonas.userId, country: 'AT' },
      asks: `PATCH ${ADMIN}/users/${jonas.userId}`,
      body: { country: 'AT' },
      after: () => expect(jonas).toMatchObject({ country: 'AT', displayName: 'Jonas Weller' }),
    },
    requestResetPassword: {
      with: { namespace, emailAddress: jonas.emailAddress },
      asks: `POST ${ADMIN}/users/forgot`,
      body: { emailAddress: jonas.emailAddress },
    },
    requestResetPasswordCode: {
      with: { namespace, emailAddress: 'nobody@northlight.example' },
      asks: `POST ${PUBLIC}/users/forgot`,
      body: { emailAddress: 'nobody@northlight.example' },
      headers: 'JSON',
      ignoresCallerSignal: true,
    },
    resetPassword: {
      with: { namespace, ...reset },
      asks: `POST ${PUBLIC}/users/reset`,
      body: reset,
      headers: 'JSON',
      ignoresCallerSignal: true,
      after: () => expect(resetCodesOf(world).size).toBe(0),
    },
    updateCurrentUserPassword: {
      with: { namespace, oldPassword: 'old', newPassword: 'new' },
      asks: `PUT ${PUBLIC}/users/me/password`,
      body: { oldPassword: 'old', newPassword: 'new' },
    },
    updateCurrentUserNewPassword: {
      with: { namespace, ...newPassword },
      asks: `POST ${PUBLIC}/users/me/newPassword`,
      body: newPassword,
      scripted: null,
    },
    updateCurrentUserProfile: {
      with: { namespace, ...profile },
      asks: `PUT ${PUBLIC}/users/me`,
      body: profile,
      reply: { userId: ada.userId, displayName: 'Ada B.' },
    },
    saveLastActiveTime: {
      with: { namespace },
      asks: `POST ${PUBLIC}/users/me/saveLastActiveTime`,
      after: () => expect(ada.lastActiveAt).toBeDefined(),
    },
    fetchUserGroupList: [
      {
        with: { namespace, limit: 20, offset: 0 },
        asks: `GET ${ADMIN}/groups?limit=20&offset=0`,
        ...read,
        reply: { data: [{ name: 'Playtesters', member_count: 1 }] },
        mayLack: ['created_at'],
      },
      {
        with: { namespace, offset: 0, additionalParams: { query: 'art', groupId: 'a,b' } },
        asks: `GET ${ADMIN}/groups?offset=0&query=art&groupId=a%2Cb`,
        ...read,
        reply: { data: [] },
      },
    ],
    createUserGroup: {
      with: { namespace, name: 'Artists', description: '' },
      asks: `POST ${ADMIN}/groups`,
      body: { name: 'Artists', description: '' },
      reply: { name: 'Artists' },
    },
    updateUserGroup: {
      with: { namespace, groupId: group.id, name: 'Testers' },
      asks: `PATCH ${ADMIN}/groups/${group.id}`,
      body: { name: 'Testers' },
      after: () => expect(group.name).toBe('Testers'),
    },
    deleteUserGroup: {
      with: { namespace, groupId: group.id },
      asks: `DELETE ${ADMIN}/groups/${group.id}`,
      body: {},
      after: () => {
        expect(world.groups).toEqual([])
        expect(jonas.userGroups).toEqual([])
      },
    },
    updateUserGroupMembers: {
      with: { namespace, groupId: group.id, members: new Set([ada.userId]) },
      asks: `PUT ${ADMIN}/groups/${group.id}/members`,
      body: [ada.userId],
      after: () => expect(group.members).toMatchObject([{ display_name: 'Ada Brandt' }]),
    },
    fetchUserNamespacesConfig: {
      with: { namespace },
      asks: `GET /config/v2/namespaces/${namespace}/users/me/config`,
      reply: { config: { pinned_namespaces: null } },
      mayLack: ['pinned_namespaces'],
    },
    createUserNamespacesConfig: {
      with: { namespace, body: { config: { pinned_namespaces: ['harbor-works'] } } },
      asks: `POST /config/v2/namespaces/${namespace}/users/me/config`,
      body: { config: { pinned_namespaces: ['harbor-works'] } },
    },
  }
})

describe('a display name', () => {
  const strict = { allowUnicode: true, strictlyAllowSpecialCharacters: true }
  const letters = (count: number) => 'a'.repeat(count)

  test.each([
    ["Ann-Marie O'Neil", undefined, null],
    ['Ann  Lee', undefined, null],
    ['田中太郎', undefined, null],
    ['-Ann', undefined, 'invalidFormat'],
    ['Ann ', undefined, 'invalidFormat'],
    [letters(48), undefined, null],
    [letters(49), undefined, 'exceedLengthLimit'],
    ['', undefined, 'empty'],
    ['Ann Lee', strict, null],
    ['Ann  Lee', strict, 'invalidFormat'],
    ['Ande\u0301 Lee', strict, null],
    ['Lee Ande\u0301', strict, 'invalidFormat'],
    ['Ann Lee', { allowUnicode: true }, 'invalidFormat'],
    ['', { allowUnicode: true }, null],
    [letters(256), { allowUnicode: true }, null],
    [letters(257), { allowUnicode: true }, 'exceedLengthLimit'],
    ['ann_lee1', {}, null],
    ['André', {}, 'invalidFormat'],
  ])('the name %j with the options %j: %j', (name, options, result) => {
    expect(UserInputValidatorHelper.validateDisplayName(name, options)).toBe(result)
  })
})

test('which fields of an account are optional', () => {
  const { userGroups: _, ...user } = makeWorld().member('Ada Brandt')
  expect(UserCodec.is(user)).toBe(true)
  expect(UserCodec.is({ ...user, userGroups: null })).toBe(true)
  expect(UserCodec.is({ ...user, permissions: [{ action: 2, resource: 'NAMESPACE' }] })).toBe(true)
  expect(UserCodec.is({ ...user, userGroups: 'playtesters' })).toBe(false)
  expect(UserCodec.is({ ...user, platformId: 'elsewhere' })).toBe(false)
  expect(isHeadlessAccount({ emailAddress: '' })).toBe(true)
})
