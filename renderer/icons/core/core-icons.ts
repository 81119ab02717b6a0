/**
 * The icons of the core kit. The app kit has its own set, and some names exist in both with different drawings. So
 * import each icon from the kit that the screen needs.
 */
export * from './direction-icons.tsx'
export * from './further-icons.tsx'
export * from './index-icons.tsx'
export * from './menu-icons.tsx'
export * from './platform-icons.tsx'
export { Direction, IconTypes } from './types.ts'
