/** The ways to start a build beyond plain Play: with arguments of one's own, and as a test account. */
import { LaunchArgumentsDialog } from '../page-shell/frame/places.ts'
import { fill, lazily } from '../page-shell/page-feature.tsx'
import type { PageFeature } from '../page-shell/page-feature.tsx'

export type { CustomPlayParam } from './custom-play/custom-play-dialog.tsx'
export { removeTrackLocalLaunchArgumentV2 } from './own-arguments.ts'
export { PresetChoice } from './preset-choice.tsx'
export { usePresets } from './presets.ts'
export type { Preset } from './presets.ts'

/** Asks how a build is to be started. */
export const CustomPlayDialog = lazily(
  () => import('./custom-play/custom-play-dialog.tsx'),
  'CustomPlayDialog',
)

export const launchOptions: PageFeature = {
  parts: [
    fill(
      LaunchArgumentsDialog,
      lazily(() => import('./launch-arguments-dialog.tsx'), 'LaunchArgumentsDialog'),
    ),
  ],
}
