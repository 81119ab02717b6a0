import type { DevkitPlatform } from '../platform.ts'

/** Without a tab: iOS devices have nothing to be set. */
export const ios: DevkitPlatform = {}
