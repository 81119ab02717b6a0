/** The PS5 devkits that the target manager on this machine knows. */
import { sleep } from '../../../shared/core/clock.ts'
import { isLeft, right, rightOrNull } from '../../../shared/core/result.ts'
import { PS5DeviceHelper } from '../../../shared/devkits/ps5/records.ts'
import type { PS5Device } from '../../../shared/devkits/ps5/records.ts'
import { PS5Proxy } from '../../foundation/proxies/proxies.ts'
import { compareAddresses } from '../kit/addresses.ts'
import { orFailure } from '../kit/poll.ts'
import type { PollAnswer } from '../kit/poll.ts'
import { polled } from '../kit/polled.ts'
import { lookedFor } from '../kit/tools.ts'
import { devkitWork } from '../kit/work.ts'
import { devkitsOf } from '../playstation/devkits-of.ts'
import type { ConsoleDevkit, Power } from '../playstation/devkits.ts'

const { connection, power, sdk, target } = PS5Proxy

export const usePS5Tools = lookedFor(() => sdk.checkProspero())

async function readVersion(hostName: string): Promise<string | null> {
  const answer = await target.info(hostName)
  const [info] = (answer && rightOrNull(answer)) ?? []
  return info?.sdkVersion || null
}

interface AskedDevkit {
  /**
   * What the tools had listed about the devkit when its version was requested. The version changes only with a
   * restart, which also changes this text.
   */
  listed: string
  isAnswered: boolean
  version: string | null | undefined
  answer: Promise<unknown>
}

const askedByAddress = new Map<string, AskedDevkit>()

function askForVersion(hostName: string, listed: string): AskedDevkit {
  const last = askedByAddress.get(hostName)
  // A devkit without a known version is asked again at each listing.
  if (last?.listed === listed && (last.version || !last.isAnswered)) return last
  const asked: AskedDevkit = {
    listed,
    isAnswered: false,
    version: last?.version,
    answer: readVersion(hostName)
      .catch(() => null)
      .then((version) => Object.assign(asked, { isAnswered: true, version })),
  }
  askedByAddress.set(hostName, asked)
  return asked
}

/** The tool may wait a minute for a devkit that is off. */
const VERSION_PATIENCE_MS = 3000

/** Adds the SDK version, which the tool's list does not contain. */
async function completeDevice(device: PS5Device): Promise<PS5Device> {
  const asked = askForVersion(device.hostName, JSON.stringify(device))
  await Promise.race([asked.answer, sleep(VERSION_PATIENCE_MS)])
  return { ...device, sdkVersion: asked.version }
}

async function listDevices(): Promise<PollAnswer<PS5Device[]>> {
  const listed = orFailure(await target.list())
  if (isLeft(listed)) return listed
  const devices = await Promise.all(listed.right.map(completeDevice))
  return right(devices.toSorted((one, other) => compareAddresses(one.hostName, other.hostName)))
}

const useDeviceList = polled({ everyMs: 6000, read: listDevices })

const powers: Record<NonNullable<PS5Device['displayPowerState']>, Power> = {
  DISPLAY_POWER_STATE_ON: 'on',
  DISPLAY_POWER_STATE_OFF: 'off',
  DISPLAY_POWER_STATE_REST_MODE_SUSPEND_TO_STORAGE: 'resting',
  DISPLAY_POWER_STATE_POWERING_ON: 'coming on',
  DISPLAY_POWER_STATE_POWERING_OFF: 'changing',
  DISPLAY_POWER_STATE_GOING_TO_REST_MODE: 'changing',
}
const uses: Record<NonNullable<PS5Device['availability']>, ConsoleDevkit['use']> = {
  AVAILABILITY_AVAILABLE: 'free',
  AVAILABILITY_INUSE: 'in use',
  AVAILABILITY_UNKNOWN: 'unknown',
}

/** The tool prints this if nobody uses a devkit. */
const NOBODY = "''"

const useListedDevkits = devkitsOf<PS5Device>({
  useList: () => useDeviceList(usePS5Tools().phase === 'ready' || null),
  describe(device) {
    const { hostName, currentOwner: owner = '' } = device
    const state = device.displayPowerState ? powers[device.displayPowerState] : 'unknown'
    return {
      address: hostName,
      name: device.devkitName,
      sdkVersion: device.sdkVersion,
      isDefault: device.default,
      power: state,
      isAwake: state === 'on',
      use: device.availability ? uses[device.availability] : 'unknown',
      holder: owner === '' || owner === NOBODY ? null : owner,
    }
  },
  isHeldBy: (device, usernameAndUserDomain) =>
    PS5DeviceHelper.isConnectedByUser({ device, usernameAndUserDomain }),
  add: target.add,
  connect: (hostName, force) => connection.connect({ hostName, force }),
  setDefault: target.setDefault,
  remove: target.delete,
  turnOn: (address) => power.on({ target: address }),
})

const useDiscovery = devkitWork<'discovering'>()
/** Takes the place of an address, for work on the whole network. */
const NETWORK = ''

export function usePS5Devkits() {
  const devkits = useListedDevkits()
  const { isDoing, run } = useDiscovery()
  return {
    ...devkits,
    isDiscovering: isDoing(NETWORK, 'discovering'),
    /** Adds all devkits that the tool finds in the network. Resolves to false if that fails. */
    async discover(): Promise<boolean> {
      const hasWorked = await run(NETWORK, 'discovering', async () => {
        const found = orFailure(await target.find())
        if (isLeft(found)) return false
        const added = found.right.length === 0 ? right(null) : await devkits.add(found.right)
        return !isLeft(added)
      })
      return hasWorked ?? true
    },
  }
}
