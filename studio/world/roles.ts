import { buildSettings } from '../../shared/build-settings.ts'

/** The backend knows its five roles by id. */
export const roleIds = buildSettings.roles
export type Role = keyof typeof roleIds

/** Everybody but guests: who may upload builds and change what belongs to them. */
export const contributors: readonly Role[] = ['admin', 'developer', 'qa', 'user']
