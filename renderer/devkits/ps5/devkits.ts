/** The PS5 devkits that the target manager on this machine knows, and what a member does with them. */
import { isLeft, right, rightOrNull } from '../../../shared/core/result.ts'
import { PS5DeviceHelper } from '../../../shared/devkits/ps5/records.ts'
import type { PS5Device } from '../../../shared/devkits/ps5/records.ts'
import { PS5Proxy } from '../../foundation/proxies/proxies.ts'
import { compareAddresses } from '../kit/addresses.ts'
import { orFailure } from '../kit/poll.ts'
import type { Answer, PollState } from '../kit/poll.ts'
import { polled } from '../kit/polled.ts'
import { useNameOnConsoles } from '../kit/this-member.ts'
import { lookedFor } from '../kit/tools.ts'
import { devkitWork } from '../kit/work.ts'

const { connection, power, sdk, target } = PS5Proxy

export const usePS5Tools = lookedFor(() => sdk.checkProspero())

const usePS5Work = devkitWork<
  'connecting' | 'disconnecting' | 'removing' | 'settingDefault' | 'discovering'
>()

/** In place of an address, for work with all of them. */
const NETWORK = ''

/** The list doesn't tell the version, so each devkit is asked for it. */
async function completeDevice(device: PS5Device): Promise<PS5Device> {
  const answer = await target.info(device.hostName)
  const [info] = (answer && rightOrNull(answer)) ?? []
  return { ...device, sdkVersion: info?.sdkVersion || null }
}

async function listDevices(): Promise<Answer<PS5Device[]>> {
  const listed = orFailure(await target.list())
  if (isLeft(listed)) return listed
  const devices = await Promise.all(listed.right.map(completeDevice))
  return right(devices.toSorted((one, other) => compareAddresses(one.hostName, other.hostName)))
}

const usePS5DeviceList = polled({ everyMs: 6000, read: listDevices })

/** The tool's text for nobody. */
const NOBODY = "''"

export function usePS5Devkits() {
  const name = useNameOnConsoles()
  const { isDoing, run } = usePS5Work()
  const { data: list, failure, refresh } = usePS5DeviceList(usePS5Tools().phase === 'ready' || null)

  const isConnected = (device: PS5Device) =>
    PS5DeviceHelper.isConnectedByUser({ device, usernameAndUserDomain: name })

  return {
    /** Undefined until the tool has listed them once. */
    list,
    failure,
    refresh,
    defaultDevice: list?.find((device) => device.default) ?? null,
    isConnected,
    isConnecting: ({ hostName }: PS5Device) => isDoing(hostName, 'connecting'),
    isDisconnecting: ({ hostName }: PS5Device) => isDoing(hostName, 'disconnecting'),
    isRemoving: ({ hostName }: PS5Device) => isDoing(hostName, 'removing'),
    isSettingDefault: ({ hostName }: PS5Device) => isDoing(hostName, 'settingDefault'),
    /** Who works with a devkit, unless it is the member at this machine. */
    findOtherOwner(device: PS5Device): string | null {
      const { currentOwner: owner = '' } = device
      return owner === '' || owner === NOBODY || isConnected(device) ? null : owner
    },

    /** Each gives what the list says afterwards, for the tool's exit code says little. */
    connect: (host: string) =>
      run(host, 'connecting', async () => {
        await connection.connect({ hostName: host, force: false })
        return refresh()
      }),
    forceReconnect: (host: string) =>
      run(host, 'disconnecting', async () => {
        await connection.connect({ hostName: host, force: true })
        return refresh()
      }),
    setDefaultDevice: (host: string) =>
      run(host, 'settingDefault', async () => {
        await target.setDefault(host)
        return refresh()
      }),
    deleteDevice: (host: string) =>
      run(host, 'removing', async () => {
        await target.delete(host)
        return refresh()
      }),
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
    async addDevice(hosts: string[]) {
      const added = orFailure(await target.add(hosts))
      await refresh()
      return added
    },
    setPowerOn: (host: string) => power.on({ target: host }),
  }
}

export type PS5Devkits = ReturnType<typeof usePS5Devkits>

export const findDevice = ({ data }: PollState<PS5Device[]>, host: string): PS5Device | undefined =>
  data?.find(({ hostName }) => hostName === host)
