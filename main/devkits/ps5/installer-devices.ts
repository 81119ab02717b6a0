/** The deploys that the member has started, kept only in memory. Entries are replaced, never changed. */
import { BaseAppEvent } from '../../../shared/core/events.ts'
import type { DeployPlace } from '../../../shared/devkits/playstation/records.ts'
import { PS5InstallerDeviceListHelper } from '../../../shared/devkits/ps5/deploys.ts'
import type { DeployStatus, PS5InstallerDevice } from '../../../shared/devkits/ps5/deploys.ts'

interface DeviceEvents {
  add: PS5InstallerDevice
  update: PS5InstallerDevice
}

export interface PS5InstallerDevices {
  readonly events: BaseAppEvent<DeviceEvents>
  /** In the order in which they were added. */
  readonly deviceList: readonly PS5InstallerDevice[]
  addOrUpdateDevice(device: PS5InstallerDevice): void
  updateDevice(device: PS5InstallerDevice): void
  updateDeviceStatus(place: DeployPlace, status: DeployStatus): void
  /** Publishes no event. */
  removeDeviceByTrackId(trackId: string): void
  forgetAll(): void
}

export function makePS5InstallerDevices(): PS5InstallerDevices {
  const events: PS5InstallerDevices['events'] = new BaseAppEvent()
  let deviceList: readonly PS5InstallerDevice[] = []
  const find = (place: DeployPlace) =>
    deviceList.findIndex((device) => PS5InstallerDeviceListHelper.equal(device, place))

  function change(place: DeployPlace, intoNew: (device: PS5InstallerDevice) => PS5InstallerDevice): void {
    const at = find(place)
    const device = deviceList[at]
    if (!device) return
    const changed = intoNew(device)
    deviceList = deviceList.with(at, changed)
    events.emit('update', changed)
  }
  const updateDevice = (device: PS5InstallerDevice) => change(device, () => device)

  return {
    events,
    get deviceList() {
      return deviceList
    },
    updateDevice,
    addOrUpdateDevice(device) {
      if (find(device) !== -1) return updateDevice(device)
      deviceList = [...deviceList, device]
      events.emit('add', device)
    },
    updateDeviceStatus: (place, deployStatus) => change(place, (device) => ({ ...device, deployStatus })),
    removeDeviceByTrackId(trackId) {
      deviceList = deviceList.filter(({ additionalData }) => additionalData.trackId !== trackId)
    },
    forgetAll() {
      deviceList = []
    },
  }
}
