import { right } from '../../../shared/core/result.ts'
import type { IosDevice } from '../../../shared/devkits/ios/records.ts'
import { IosManagerProxy } from '../../foundation/proxies/proxies.ts'
import { polled } from '../kit/polled.ts'

/** The devices that are attached to this Mac. */
export const useIosDevices = polled({
  everyMs: 30_000,
  async read() {
    const devices = await IosManagerProxy.common.getListDevkitTarget()
    // The tool ends each name with a line break.
    return right(devices.map(({ deviceId, name }): IosDevice => ({ deviceId, name: name.trim() })))
  },
})

/** Not every device has a name. */
export const labelOfDevice = ({ name, deviceId }: IosDevice): string => name || deviceId
