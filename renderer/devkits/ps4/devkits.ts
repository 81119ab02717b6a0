/** The PS4 devkits that the target manager on this machine knows. */
import { isLeft, right, rightOrNull } from '../../../shared/core/result.ts'
import { PS4DeviceHelper } from '../../../shared/devkits/ps4/records.ts'
import type { PS4Device, PS4DeviceInfo } from '../../../shared/devkits/ps4/records.ts'
import { PS4Proxy } from '../../foundation/proxies/proxies.ts'
import { orFailure } from '../kit/poll.ts'
import type { PollAnswer } from '../kit/poll.ts'
import { polled } from '../kit/polled.ts'
import { lookedFor } from '../kit/tools.ts'
import { devkitsOf } from '../playstation/devkits-of.ts'
import type { Power } from '../playstation/devkits.ts'

const { orbisCtrl, sdk } = PS4Proxy

export const usePS4Tools = lookedFor(() => sdk.checkOrbis())

interface ListedDevkit {
  device: PS4Device
  /** Null if the tools report no details. The devkit then counts as not connected to this machine. */
  info: PS4DeviceInfo | null
}

async function listDevkits(): Promise<PollAnswer<ListedDevkit[]>> {
  const devices = orFailure(await orbisCtrl.list())
  if (isLeft(devices)) return devices
  const infos = rightOrNull(orFailure(await orbisCtrl.info())) ?? []
  return right(
    devices.right.map((device) => ({ device, info: infos.find(({ host }) => host === device.host) ?? null })),
  )
}

const useDeviceList = polled({ everyMs: 6000, read: listDevkits })

const powers: Record<PS4Device['powerStatus'], Power> = {
  POWER_STATUS_ON: 'on',
  POWER_STATUS_MAIN_ON_STANDBY: 'resting',
  POWER_STATUS_STANDBY: 'standby',
  POWER_STATUS_SUSPEND: 'suspended',
  POWER_STATUS_OFF: 'off',
  POWER_STATUS_UNKNOWN: 'unknown',
}
const asleep: ReadonlySet<Power> = new Set(['standby', 'suspended', 'off'])

/** Gives up if the devkit does not power on. */
async function connect(address: string, byForce: boolean): Promise<void> {
  if (byForce) await orbisCtrl.forceDisconnect(address)
  const isOn = await orbisCtrl.on(address)
  if (isOn && !isLeft(isOn)) await orbisCtrl.connect(address)
}

export const usePS4Devkits = devkitsOf<ListedDevkit>({
  useList: () => useDeviceList(usePS4Tools().phase === 'ready' || null),
  describe({ device, info }) {
    const power = powers[device.powerStatus]
    return {
      address: device.host,
      name: device.name ?? '',
      sdkVersion: info?.sdkVersion ?? null,
      isDefault: device.default,
      power,
      isAwake: !asleep.has(power),
      use: 'unknown',
      // If the tools do not say who uses a devkit, the member is asked before it is taken.
      holder: device.connectionInfo === '' ? null : (device.connectionInfo ?? ''),
    }
  },
  isHeldBy: ({ info }, usernameAndUserDomain) =>
    info !== null && PS4DeviceHelper.isConnectedByUser({ device: info, usernameAndUserDomain }),
  add: orbisCtrl.add,
  connect,
  setDefault: orbisCtrl.setDefault,
  remove: (address) => orbisCtrl.delete([address]),
  turnOn: orbisCtrl.on,
})
