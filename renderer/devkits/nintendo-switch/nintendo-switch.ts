import { CLICK_DATA_EVENTS } from '../../foundation/vocabulary/click-data.ts'
import { StillToCome } from '../../page-shell/still-to-come.tsx'
import { t } from '../../texts/texts.ts'
import type { DevkitPlatform } from '../platform.ts'

export const nintendoSwitch: DevkitPlatform = {
  tab: {
    label: t('AppComponent.consoleManager.nintendoSwitch'),
    path: '/nintendoSwitchManager',
    clickData: CLICK_DATA_EVENTS.DEVICES_NINTENDO_SWITCH_TAB,
    Page: StillToCome,
  },
}
