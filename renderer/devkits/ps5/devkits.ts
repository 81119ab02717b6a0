/** The PS5 devkits that the target manager on this machine knows, and what a member does with them. */
import { isLeft, right, rightOrNull } from '../../../shared/core/result.ts'
import { PS5DeviceHelper } from '../../../shared/devkits/ps5/records.ts'
import type { PS5Device } from '../../../shared/devkits/ps5/records.ts'
import { PS5Proxy } from '../../foundation/proxies/proxies.ts'
import { compareAddresses } from '../kit/addresses.ts'
import type { Connection } from '../kit/badges.tsx'
import { comesAbout } from '../kit/comes-about.ts'
import { orFailure } from '../kit/poll.ts'
import type { Answer } from '../kit/poll.ts'
import { polled } from '../kit/polled.ts'
import { useNameOnConsoles } from '../kit/this-member.ts'
import { lookedFor } from '../kit/tools.ts'
import { devkitWork } from '../kit/work.ts'
import type { ConsoleDevkit, ConsoleDevkits, Power } from '../playstation/devkits.ts'

const { connection, power, sdk, target } = PS5Proxy

export const usePS5Tools = lookedFor(() => sdk.checkProspero())

const usePS5Work = devkitWork<
  'connecting' | 'disconnecting' | 'removing' | 'settingDefault' | 'turningOn' | 'discovering'
>()

/** In place of an address, for work with all of them. */
const NETWORK = ''

/** By address. A devkit has another version only after a restart, which the list shows. */
const knownVersions = new Map<string, { listed: string; sdkVersion: string }>()

/** The list doesn't tell the version, so each devkit is asked for it when its line has changed. */
async function completeDevice(device: PS5Device): Promise<PS5Device> {
  const listed = JSON.stringify(device)
  const known = knownVersions.get(device.hostName)
  if (known?.listed === listed) return { ...device, sdkVersion: known.sdkVersion }
  const answer = await target.info(device.hostName)
  const [info] = (answer && rightOrNull(answer)) ?? []
  if (!info?.sdkVersion) return { ...device, sdkVersion: null }
  const { sdkVersion } = info
  knownVersions.set(device.hostName, { listed, sdkVersion })
  return { ...device, sdkVersion }
}

async function listDevices(): Promise<Answer<PS5Device[]>> {
  const listed = orFailure(await target.list())
  if (isLeft(listed)) return listed
  const devices = await Promise.all(listed.right.map(completeDevice))
  return right(devices.toSorted((one, other) => compareAddresses(one.hostName, other.hostName)))
}

const usePS5DeviceList = polled({ everyMs: 6000, read: listDevices })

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

const findPower = ({ displayPowerState }: PS5Device): Power =>
  displayPowerState ? powers[displayPowerState] : 'unknown'

/** The tool's text for nobody. */
const NOBODY = "''"

export function usePS5Devkits() {
  const name = useNameOnConsoles()
  const { isDoing, run } = usePS5Work()
  const { data: devices, failure, refresh } = usePS5DeviceList(usePS5Tools().phase === 'ready' || null)

  const isHeldHere = (device: PS5Device) =>
    PS5DeviceHelper.isConnectedByUser({ device, usernameAndUserDomain: name })

  function findConnection(device: PS5Device): Connection {
    if (isDoing(device.hostName, 'connecting')) return 'connecting'
    if (isDoing(device.hostName, 'disconnecting')) return 'disconnecting'
    return isHeldHere(device) ? 'connected' : 'none'
  }
  function findHolder(device: PS5Device): string | null {
    const { currentOwner: owner = '' } = device
    return owner === '' || owner === NOBODY || isHeldHere(device) ? null : owner
  }
  const defaultAddress = devices?.find((device) => device.default)?.hostName
  const describe = (device: PS5Device): ConsoleDevkit => ({
    address: device.hostName,
    name: device.devkitName,
    sdkVersion: device.sdkVersion ?? null,
    isDefault: device.hostName === defaultAddress,
    power: isDoing(device.hostName, 'turningOn') ? 'coming on' : findPower(device),
    use: device.availability ? uses[device.availability] : 'unknown',
    connection: findConnection(device),
    holder: findHolder(device),
    isSettingDefault: isDoing(device.hostName, 'settingDefault'),
    isRemoving: isDoing(device.hostName, 'removing'),
  })
  /** How the list has a devkit now. Undefined for one that has gone from it, null while it cannot be read. */
  async function look(address: string): Promise<PS5Device | undefined | null> {
    const { data, failure: why } = await refresh()
    return why ? null : data?.find(({ hostName }) => hostName === address)
  }

  const devkits: ConsoleDevkits = {
    list: devices?.map(describe),
    failure,
    refresh,
    async add(addresses) {
      const added = orFailure(await target.add(addresses))
      await refresh()
      return added
    },
    connect: (address, byForce = false) =>
      run(address, byForce ? 'disconnecting' : 'connecting', async () => {
        await connection.connect({ hostName: address, force: byForce })
        const device = await look(address)
        return device ? isHeldHere(device) : null
      }),
    setDefault: (address) =>
      run(address, 'settingDefault', async () => {
        await target.setDefault(address)
        return (await look(address))?.default ?? null
      }),
    remove: (address) =>
      run(address, 'removing', async () => {
        await target.delete(address)
        const device = await look(address)
        return device === null ? null : device === undefined
      }),
    turnOn: (address) =>
      run(address, 'turningOn', async () => {
        await power.on({ target: address })
        return comesAbout(async () => {
          const device = await look(address)
          return !device || ['on', 'coming on'].includes(findPower(device))
        })
      }),
  }
  return {
    ...devkits,
    isDiscovering: isDoing(NETWORK, 'discovering'),
    /** Takes in every devkit that the tool finds in the network. False when that has failed. */
    async discover(): Promise<boolean> {
      const hasWorked = await run(NETWORK, 'discovering', async () => {
        const found = orFailure(await target.find())
        if (isLeft(found)) return false
        const added = found.right.length === 0 ? right(null) : orFailure(await target.add(found.right))
        await refresh()
        return !isLeft(added)
      })
      return hasWorked ?? true
    },
  }
}

export type PS5Devkits = ReturnType<typeof usePS5Devkits>
