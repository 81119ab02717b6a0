/** The ways to start a build beyond plain Play: with arguments of one's own, and as a test account. */
import { LaunchArgumentsDialog } from '../page-shell/frame/places.ts'
import { fill, lazily, WhenLoaded } from '../page-shell/page-feature.tsx'
import type { PageFeature } from '../page-shell/page-feature.tsx'
import type { CustomPlayDialogProps } from './custom-play/custom-play-dialog.tsx'

export type { CustomPlayParam } from './custom-play/custom-play-dialog.tsx'
export { ArgumentText } from './argument-text.tsx'
export { removeTrackLocalLaunchArgumentV2 } from './own-arguments.ts'
export { PlatformSelect } from './platform-select.tsx'
export { PresetChoice } from './preset-choice.tsx'
export { usePresets } from './presets.ts'
export type { Preset } from './presets.ts'

const CustomPlay = lazily(() => import('./custom-play/custom-play-dialog.tsx'), 'CustomPlayDialog')

/** Asks the member how a build is to start. Whoever opens it starts the build then: see `CustomPlayParam`. */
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
