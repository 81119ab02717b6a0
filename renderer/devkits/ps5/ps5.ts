/** PS5 devkits. The hub reaches them through the console vendor's SDK. */
import { PS5InstallerDeviceListHelper } from '../../../shared/devkits/ps5/deploys.ts'
import type { PS5InstallCommand } from '../../../shared/devkits/ps5/records.ts'
import { PS5Proxy } from '../../foundation/proxies/proxies.ts'
import { CLICK_DATA_EVENTS } from '../../foundation/vocabulary/click-data.ts'
import { AssignDeviceDialog, devkitParts } from '../../installation/installation.ts'
import { fill, lazily } from '../../page-shell/page-feature.tsx'
import { t } from '../../texts/texts.ts'
import type { DevkitPlatform } from '../platform.ts'
import { hearConsole } from '../playstation/results.ts'
import { RunningBuilds } from '../playstation/running-builds.tsx'

const { deploys, installer, launcher } = PS5Proxy

/** Works because a deploy is marked as cancelled before its install is stopped. */
async function isCancelled(command: PS5InstallCommand): Promise<boolean> {
  const entries = (await deploys.ps5InstallerDeviceList()) ?? []
  const entry = entries.find(
    (other) =>
      PS5InstallerDeviceListHelper.equal(other, command) &&
      other.additionalData.trackId === command.additionalData.trackId,
  )
  return entry?.deployStatus === 'cancelled'
}

export const ps5: DevkitPlatform = {
  tab: {
    label: t('AppComponent.consoleManager.ps5'),
    path: '/ps5Manager',
    clickData: CLICK_DATA_EVENTS.DEVICES_PLAYSTATION_5_TAB,
    Page: lazily(() => import('./devkits-page.tsx'), 'PS5ManagerPage'),
  },
  parts: [
    fill(
      devkitParts.ps5,
      lazily(() => import('./card-part.tsx'), 'PS5CardPart'),
    ),
    fill(
      AssignDeviceDialog,
      lazily(() => import('../many/assign-device-dialog.tsx'), 'AssignDeviceDialog'),
    ),
  ],
  // Also follows the builds on PS4 devkits.
  gameWorkers: [RunningBuilds],
  hearResults: hearConsole({ console: 'PS5', installer, launcher, isCancelled }),
}
