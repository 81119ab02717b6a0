/** Switch devkits. The hub reaches them through the console vendor's SDK. */
import { NintendoSwitchManagerProxy } from '../../foundation/proxies/proxies.ts'
import { CLICK_DATA_EVENTS } from '../../foundation/vocabulary/click-data.ts'
import { devkitParts } from '../../installation/installation.ts'
import { fill, lazily } from '../../page-shell/page-feature.tsx'
import { t, tPlain } from '../../texts/texts.ts'
import { hearInstalls } from '../kit/results.ts'
import type { DevkitPlatform } from '../platform.ts'

export const nintendoSwitch: DevkitPlatform = {
  tab: {
    label: t('AppComponent.consoleManager.nintendoSwitch'),
    path: '/nintendoSwitchManager',
    clickData: CLICK_DATA_EVENTS.DEVICES_NINTENDO_SWITCH_TAB,
    Page: lazily(() => import('./devkits-page.tsx'), 'NintendoSwitchManagerPage'),
  },
  parts: [
    fill(
      devkitParts['nintendo-switch'],
      lazily(() => import('./card-part.tsx'), 'SwitchCardPart'),
    ),
  ],
  hearResults: hearInstalls(NintendoSwitchManagerProxy.installer, {
    wordsOf: ({ deploymentName, appPath: appDirectory }, appName) => ({
      gameName: deploymentName || appDirectory,
      appDirectory,
      appName,
    }),
    success: (words) => tPlain('GameInstallation.NintendoSwitch.deploy.notification.success', words),
    missing: (words) => tPlain('GameInstallation.NintendoSwitch.deploy.notification.apkObbMissing', words),
    ambiguous: (words) => tPlain('GameInstallation.NintendoSwitch.deploy.notification.nspAmbiguous', words),
    unknown: (words) => tPlain('GameInstallation.NintendoSwitch.deploy.notification.unknownError', words),
  }),
}
