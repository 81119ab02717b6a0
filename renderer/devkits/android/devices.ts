/** The Android devices that are attached to this machine. */
import { isLeft, right, rightOrNull } from '../../../shared/core/result.ts'
import type {
  ADBDevicesDetailed,
  ADBShellInformationDevice,
} from '../../../shared/devkits/android/records.ts'
import { AndroidProxy } from '../../foundation/proxies/proxies.ts'
import { orFailure } from '../kit/poll.ts'
import { polled } from '../kit/polled.ts'
import { lookedFor } from '../kit/tools.ts'

const { adb } = AndroidProxy

export interface AndroidDevice extends ADBDevicesDetailed {
  /** Null if the device gives no details, for example while it is offline. */
  info: ADBShellInformationDevice | null
}

export const useAndroidTools = lookedFor(() => adb.checkSDK())

async function complete(device: ADBDevicesDetailed): Promise<AndroidDevice> {
  const { serialNumber, status } = device
  const told = status === 'device' ? await adb.informationDevice({ serialNumber }) : null
  return { ...device, info: told && rightOrNull(told) }
}

export const useAndroidDevices = polled({
  everyMs: 30_000,
  async read() {
    const listed = orFailure(await adb.listDevices())
    return isLeft(listed) ? listed : right(await Promise.all(listed.right.map(complete)))
  },
})
