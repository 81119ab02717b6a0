/**
 * The app kit's icons. The core kit has a set of its own, in which the same name may stand for another
 * drawing, so that each screen says from which of the two it takes an icon.
 */
export * from './drawn-icons.tsx'
export * from './illustrations.tsx'
export { PlatformIcon } from './platform-icon.tsx'
export { IconDirection, IconStyles } from './styles.ts'
