/** Updates the status of deploys while they are installed, and adds a notice when one has ended. */
import type { InstallProgress } from '../../../shared/devkits/installer.ts'
import type { NewNotice } from '../../../shared/devkits/notices/records.ts'
import { PS5InstallerDeviceListHelper } from '../../../shared/devkits/ps5/deploys.ts'
import type { DeployStatus, PS5InstallerDevice } from '../../../shared/devkits/ps5/deploys.ts'
import type { PS5InstallCommand } from '../../../shared/devkits/ps5/records.ts'
import type { Installer } from '../installer/installer.ts'
import type { NotificationConsoleStore } from '../notices/notices.ts'
import type { PS5InstallerDevices } from './installer-devices.ts'

const isUnderWay = ({ deployStatus }: PS5InstallerDevice): boolean =>
  deployStatus === 'in_progress' || deployStatus === 'enqueue'

/**
 * Returns the notice for a deploy that has just ended. A group gets a single notice, after its last devkit. Null if
 * the deploy is not in the list.
 */
export function makeDeployNotice(
  { additionalData: { trackId, deviceId }, deviceGroup }: PS5InstallCommand,
  devices: readonly PS5InstallerDevice[],
): NewNotice | null {
  if (trackId === undefined) return null
  const ofTrack = devices.filter(({ additionalData }) => additionalData.trackId === trackId)
  const notice = { trackId, type: 'deployment_completed' } as const
  if (deviceGroup) {
    const payload = ofTrack.filter((device) => device.deviceGroup?.id === deviceGroup.id)
    const devkitDevice = { type: 'group', id: deviceGroup.id } as const
    return payload.length === 0 || payload.some(isUnderWay) ? null : { ...notice, payload, devkitDevice }
  }
  const device = ofTrack.find((other) => !other.deviceGroup && other.additionalData.deviceId === deviceId)
  if (deviceId === undefined || !device) return null
  return { ...notice, payload: [device], devkitDevice: { type: 'device', id: deviceId } }
}

/** Returns the progress for pages that load during an install. */
export function followProgress({ queue, runner }: Installer<PS5InstallCommand, InstallProgress>) {
  let percent = 0
  queue.events.subscribe('installingCommandChanged', () => (percent = 0))
  runner?.events.subscribe('message', ({ body }) => {
    if (body.type === 'install-progress') percent = body.progress
  })
  return () => percent
}

export function followDeploys(
  { queue, runner }: Installer<PS5InstallCommand, InstallProgress>,
  devices: PS5InstallerDevices,
  notices: Pick<NotificationConsoleStore, 'addNotification'>,
): void {
  let hasSucceeded = false

  /** A cancelled install fails as well, and keeps its status. */
  function describeEnd(command: PS5InstallCommand): DeployStatus {
    if (hasSucceeded) return 'success'
    const device = devices.deviceList.find((other) => PS5InstallerDeviceListHelper.equal(other, command))
    return device?.deployStatus === 'cancelled' ? 'cancelled' : 'failed'
  }

  queue.events.subscribe('installingCommandChanged', (command) => {
    hasSucceeded = false
    if (command) devices.updateDeviceStatus(command, 'in_progress')
  })
  runner?.events.subscribe('message', ({ body }) => {
    if (body.type === 'install-success') hasSucceeded = true
  })
  runner?.events.subscribe('ended', (command) => {
    devices.updateDeviceStatus(command, describeEnd(command))
    const notice = makeDeployNotice(command, devices.deviceList)
    if (notice) notices.addNotification(notice)
  })
}
