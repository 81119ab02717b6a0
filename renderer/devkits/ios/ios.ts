/**
 * iOS devices, which members attach to their Mac. They have no tab on the Devices page, since they have no settings.
 */
import { IosManagerProxy } from '../../foundation/proxies/proxies.ts'
import { devkitParts } from '../../installation/installation.ts'
import { fill, lazily } from '../../page-shell/page-feature.tsx'
import { tPlain } from '../../texts/texts.ts'
import { hearInstalls } from '../kit/results.ts'
import type { DevkitPlatform } from '../platform.ts'

export const ios: DevkitPlatform = {
  parts: [
    fill(
      devkitParts.ios,
      lazily(() => import('./card-part.tsx'), 'IosCardPart'),
    ),
  ],
  hearResults: hearInstalls(IosManagerProxy.installer, {
    wordsOf: ({ deploymentName, appPath: appDirectory }, appName) => ({
      gameName: deploymentName || appDirectory,
      appDirectory,
      appName,
    }),
    success: (words) => tPlain('GameInstallation.iOS.deploy.notification.success', words),
    missing: (words) => tPlain('GameInstallation.iOS.deploy.notification.fileMissing', words),
    ambiguous: (words) => tPlain('GameInstallation.iOS.deploy.notification.ipaAmbiguous', words),
    unknown: (words) => tPlain('GameInstallation.iOS.deploy.notification.unknownError', words),
  }),
}
