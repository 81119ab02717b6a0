import { buildSettings } from '../../shared/build-settings.ts'

/** The ids that the backend uses for its five roles. */
export const roleIds = buildSettings.roles
export type Role = keyof typeof roleIds

/** All roles except guests. They may upload builds and change what belongs to builds. */
export const contributors: readonly Role[] = ['admin', 'developer', 'qa', 'user']
