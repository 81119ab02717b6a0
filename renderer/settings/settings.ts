/** The settings of this machine, and the screen that asks for the folders on the first start. */
import { SettingModal } from '../page-shell/frame/places.ts'
import { fill, lazily } from '../page-shell/page-feature.tsx'
import type { PageFeature } from '../page-shell/page-feature.tsx'

export { DownloadFolderGate } from './first-start/download-folder-gate.tsx'
export { FolderField } from './folder-field.tsx'

export const settings: PageFeature = {
  parts: [
    fill(
      SettingModal,
      lazily(() => import('./setting-modal.tsx'), 'SettingDialog'),
    ),
  ],
}
