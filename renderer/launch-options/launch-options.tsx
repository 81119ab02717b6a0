/** Other ways to start a build than plain Play: with the member's own arguments, or with a test account. */
import { LaunchArgumentsDialog } from '../page-shell/frame/places.ts'
import { fill, lazily, WhenLoaded } from '../page-shell/page-feature.tsx'
import type { PageFeature } from '../page-shell/page-feature.tsx'
import type { CustomPlayDialogProps } from './custom-play/custom-play-dialog.tsx'

export type { CustomPlayParam } from './custom-play/custom-play-dialog.tsx'
export { ArgumentText } from './argument-text.tsx'
export { removeTrackLocalLaunchArgumentV2 } from './own-arguments.ts'
export { StudioPlatformSelect } from './platform-select.tsx'
export { PresetChoice } from './preset-choice.tsx'
export { usePresets } from './presets.ts'
export type { Preset } from './presets.ts'

const CustomPlay = lazily(() => import('./custom-play/custom-play-dialog.tsx'), 'CustomPlayDialog')

/** Asks the member how to start a build. The caller then starts it: see `CustomPlayParam`. */
export const CustomPlayDialog = (props: CustomPlayDialogProps) => (
  <WhenLoaded>
    <CustomPlay {...props} />
  </WhenLoaded>
)

export const launchOptions: PageFeature = {
  parts: [
    fill(
      LaunchArgumentsDialog,
      lazily(() => import('./launch-arguments-dialog.tsx'), 'LaunchArgumentsDialog'),
    ),
  ],
}
