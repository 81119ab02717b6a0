import { expect, test } from 'vitest'

import {
  getHighestRole,
  getRoleName,
  getSelectedNamespaceRoles,
  isPowerUser,
  isUserRoleAllowed,
  NIMBREL_ROLES,
  NimbrelRoles,
} from './roles.ts'

const { ADMIN, DEVELOPER, QA, USER, GUEST } = NIMBREL_ROLES

test.each([
  [[GUEST, ADMIN], 'admin'],
  [[QA, DEVELOPER], 'developer'],
  [[GUEST, USER], 'user'],
  [['another role'], undefined],
  [[], undefined],
  [null, undefined],
])('the highest role of %j is %s', (roles, name) => expect(getHighestRole(roles)?.name).toBe(name))

test.each([
  [[ADMIN], [ADMIN, DEVELOPER], true],
  [[GUEST, QA], [QA], true],
  [[GUEST], [ADMIN], false],
  [[ADMIN], [], false],
  [[], [ADMIN], false],
  [[''], [''], false],
])('with the roles %j, a member is allowed where %j are required: %s', (roles, allowed, isAllowed) =>
  expect(isUserRoleAllowed(roles, allowed)).toBe(isAllowed),
)

test('an administrator is a plain user in every other namespace', () => {
  const member = { homeNamespace: 'studio', homeRoles: [ADMIN] }
  expect(getSelectedNamespaceRoles({ ...member, selectedNamespace: 'studio' })).toBe(member.homeRoles)
  expect(getSelectedNamespaceRoles({ ...member, selectedNamespace: 'partner' })).toEqual([USER])
})

test('only administrators and developers are power users', () => {
  const powerful = Object.values(NimbrelRoles).filter(({ id }) => isPowerUser([id]))
  expect(powerful.map(({ id }) => getRoleName(id))).toEqual(['admin', 'developer'])
  expect(getRoleName('another role')).toBeUndefined()
})
