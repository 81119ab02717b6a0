/** The ways to start a build beyond plain Play: with arguments of one's own, and as a test account. */
export { removeTrackLocalLaunchArgumentV2 } from './own-arguments.ts'
export { PresetChoice } from './preset-choice.tsx'
export { usePresets } from './presets.ts'
export type { Preset } from './presets.ts'
