/** What members may do. The backend returns the ids of the roles that a member has in a namespace. */
import { buildSettings } from '../../../shared/build-settings.ts'

const { roles: ids } = buildSettings

export const NimbrelRoles = {
  ADMIN: { id: ids.admin, name: 'admin' },
  DEVELOPER: { id: ids.developer, name: 'developer' },
  GUEST: { id: ids.guest, name: 'guest' },
  USER: { id: ids.user, name: 'user' },
  QA: { id: ids.qa, name: 'qa' },
} as const
export type NimbrelRole = (typeof NimbrelRoles)[keyof typeof NimbrelRoles]

export const NIMBREL_ROLES = {
  ADMIN: ids.admin,
  DEVELOPER: ids.developer,
  QA: ids.qa,
  USER: ids.user,
  GUEST: ids.guest,
} as const

const { ADMIN, DEVELOPER, QA, USER, GUEST } = NimbrelRoles
const byRank: readonly NimbrelRole[] = [ADMIN, DEVELOPER, QA, USER, GUEST]

type RoleIds = readonly string[]

export function isUserRoleAllowed(roles: RoleIds, allowed: RoleIds): boolean {
  const allowedIds = new Set(allowed)
  // Roles without an id in this build's settings are empty texts, and must match nobody.
  return roles.some((role) => role !== '' && allowedIds.has(role))
}

const holds = (role: NimbrelRole) => (roles: RoleIds) => isUserRoleAllowed(roles, [role.id])

export const isAdminUser = holds(ADMIN)
export const isDeveloperUser = holds(DEVELOPER)
export const isQAUser = holds(QA)
export const isUser = holds(USER)
export const isGuestUser = holds(GUEST)
export const isPowerUser = (roles: RoleIds): boolean => isUserRoleAllowed(roles, [ADMIN.id, DEVELOPER.id])

export interface NamespaceRoles {
  selectedNamespace: string
  homeNamespace: string
  homeRoles: string[]
}

/** In every namespace but their own, members are plain users, administrators included. */
export const getSelectedNamespaceRoles = (member: NamespaceRoles): string[] =>
  member.selectedNamespace === member.homeNamespace ? member.homeRoles : [USER.id]

export const getHighestRole = (roles: RoleIds | null | undefined): NimbrelRole | null =>
  byRank.find((role) => holds(role)(roles ?? [])) ?? null

export const getRoleName = (roleId: string): NimbrelRole['name'] | undefined =>
  byRank.find(({ id }) => id !== '' && id === roleId)?.name
