import { CLICK_DATA_EVENTS } from '../../foundation/vocabulary/click-data.ts'
import { StillToCome } from '../../page-shell/still-to-come.tsx'
import { t } from '../../texts/texts.ts'
import type { DevkitPlatform } from '../platform.ts'

export const android: DevkitPlatform = {
  tab: {
    label: t('AppComponent.consoleManager.android'),
    path: '/androidManager',
    clickData: CLICK_DATA_EVENTS.DEVICES_ANDROID_TAB,
    Page: StillToCome,
  },
}
