/** The Xbox devkits that the member uses, and the default devkit of each type. */
import { BaseAppEvent } from '../../../shared/core/events.ts'
import type { DefaultXbox, XboxDevice } from '../../../shared/devkits/xbox/records.ts'

interface DeviceEvents {
  add: XboxDevice
  remove: XboxDevice
  update: XboxDevice
}

interface DefaultDevice {
  readonly events: BaseAppEvent<{ update: DefaultXbox }>
  readonly value: DefaultXbox
  load(value: DefaultXbox): void
  /** Publishes no event if the devkit is already the default. */
  update(address: string | null): void
}

export interface XboxDeviceManager {
  readonly events: BaseAppEvent<DeviceEvents>
  /** By address. */
  readonly managedDevices: ReadonlyMap<string, XboxDevice>
  readonly xboxOneDefault: DefaultDevice
  readonly xsxDefault: DefaultDevice
  loadDevices(devices: readonly XboxDevice[]): void
  /** Does nothing if the address is already known. */
  addDevice(device: XboxDevice): void
  updateDevice(address: string, data: XboxDevice): void
  removeDeviceByAddress(address: string): void
}

function makeDefaultDevice(): DefaultDevice {
  const events: DefaultDevice['events'] = new BaseAppEvent()
  let value: DefaultXbox = null
  return {
    events,
    get value() {
      return value
    },
    load: (loaded) => void (value = loaded),
    update(address) {
      if (value !== null && value.address === address) return
      value = address === null ? null : { address }
      events.emit('update', value)
    },
  }
}

export function makeXboxDeviceManager(): XboxDeviceManager {
  const events: XboxDeviceManager['events'] = new BaseAppEvent()
  const managedDevices = new Map<string, XboxDevice>()
  const defaults = { xboxOneDefault: makeDefaultDevice(), xsxDefault: makeDefaultDevice() }

  return {
    events,
    managedDevices,
    ...defaults,
    loadDevices(devices) {
      for (const device of devices) managedDevices.set(device.address, device)
    },
    addDevice(device) {
      if (managedDevices.has(device.address)) return
      managedDevices.set(device.address, device)
      events.emit('add', device)
    },
    updateDevice(address, data) {
      if (!managedDevices.has(address)) return
      const device = { ...data, address }
      managedDevices.set(address, device)
      events.emit('update', device)
    },
    removeDeviceByAddress(address) {
      const device = managedDevices.get(address)
      if (!device) return
      managedDevices.delete(address)
      for (const preferred of Object.values(defaults)) {
        if (preferred.value?.address === address) preferred.update(null)
      }
      events.emit('remove', device)
    },
  }
}
