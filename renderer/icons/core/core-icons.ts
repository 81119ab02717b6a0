/**
 * The core kit's icons. The app kit has a set of its own, in which the same name may stand for another
 * drawing, so that each screen says from which of the two it takes an icon.
 */
export * from './direction-icons.tsx'
export * from './further-icons.tsx'
export * from './index-icons.tsx'
export * from './menu-icons.tsx'
export * from './platform-icons.tsx'
export { Direction, IconTypes } from './types.ts'
