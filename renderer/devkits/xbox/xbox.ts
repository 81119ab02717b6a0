/** Xbox devkits. The hub reaches them through the GDK's tools. */
import { CLICK_DATA_EVENTS } from '../../foundation/vocabulary/click-data.ts'
import { devkitParts } from '../../installation/installation.ts'
import { fill, lazily } from '../../page-shell/page-feature.tsx'
import { t } from '../../texts/texts.ts'
import type { DevkitPlatform } from '../platform.ts'
import { hearXbox } from './results.ts'

export const xbox: DevkitPlatform = {
  tab: {
    label: t('AppComponent.consoleManager.xbox'),
    path: '/xboxManager',
    clickData: CLICK_DATA_EVENTS.DEVICES_XBOX_TAB,
    Page: lazily(() => import('./devkits-page.tsx'), 'XboxManagerPage'),
  },
  parts: [
    fill(
      devkitParts.xbox,
      lazily(() => import('./card-part.tsx'), 'XboxCardPart'),
    ),
  ],
  hearResults: hearXbox,
}
