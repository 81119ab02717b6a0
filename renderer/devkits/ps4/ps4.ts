/** PS4 devkits. The hub reaches them through the console vendor's SDK. */
import { PS4Proxy } from '../../foundation/proxies/proxies.ts'
import { CLICK_DATA_EVENTS } from '../../foundation/vocabulary/click-data.ts'
import { devkitParts } from '../../installation/installation.ts'
import { fill, lazily } from '../../page-shell/page-feature.tsx'
import { t } from '../../texts/texts.ts'
import type { DevkitPlatform } from '../platform.ts'
import { hearConsole } from '../playstation/results.ts'

const { installer, launcher } = PS4Proxy

export const ps4: DevkitPlatform = {
  tab: {
    label: t('AppComponent.consoleManager.ps4'),
    path: '/ps4Manager',
    clickData: CLICK_DATA_EVENTS.DEVICES_PLAYSTATION_4_TAB,
    Page: lazily(() => import('./devkits-page.tsx'), 'PS4ManagerPage'),
  },
  parts: [
    fill(
      devkitParts.ps4,
      lazily(() => import('./card-part.tsx'), 'PS4CardPart'),
    ),
  ],
  hearResults: hearConsole({ console: 'PS4', installer, launcher }),
}
