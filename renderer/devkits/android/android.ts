/** Android devices, which members attach to this machine. The hub reaches them through the Android SDK. */
import { AndroidProxy } from '../../foundation/proxies/proxies.ts'
import { CLICK_DATA_EVENTS } from '../../foundation/vocabulary/click-data.ts'
import { devkitParts } from '../../installation/installation.ts'
import { fill, lazily } from '../../page-shell/page-feature.tsx'
import { t } from '../../texts/texts.ts'
import { hearInstalls } from '../kit/results.ts'
import type { DevkitPlatform } from '../platform.ts'

export const android: DevkitPlatform = {
  tab: {
    label: t('AppComponent.consoleManager.android'),
    path: '/androidManager',
    clickData: CLICK_DATA_EVENTS.DEVICES_ANDROID_TAB,
    Page: lazily(() => import('./devices-page.tsx'), 'AndroidManagerPage'),
  },
  parts: [
    fill(
      devkitParts.android,
      lazily(() => import('./card-part.tsx'), 'AndroidCardPart'),
    ),
  ],
  hearResults: hearInstalls(AndroidProxy.installer, {
    wordsOf: ({ additionalData: { gameName }, appDirectory, serialNumber }, appName) => ({
      gameName,
      appDirectory,
      serialNumber,
      appName,
    }),
    success: (words) => t('GameInstallation.Android.deploy.notification.success', words),
    missing: (words) => t('GameInstallation.Android.deploy.notification.apkObbMissing', words),
    ambiguous: (words) => t('GameInstallation.Android.deploy.notification.apkObbAmbiguous', words),
    unknown: (words) => t('GameInstallation.Android.deploy.notification.unknownError', words),
  }),
}
