/**
 * The icons of the app kit. The core kit has its own set, and some names exist in both with different drawings. So
 * import each icon from the kit that the screen needs.
 */
export * from './drawn-icons.tsx'
export * from './illustrations.tsx'
export { PlatformIcon } from './platform-icon.tsx'
export { IconDirection, IconStyles } from './styles.ts'
