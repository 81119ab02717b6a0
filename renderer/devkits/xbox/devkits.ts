/** The Xbox devkits that are registered on this machine, and the default devkit of each type. */
import { isLeft, left, right } from '../../../shared/core/result.ts'
import { DevkitAddressCodec } from '../../../shared/devkits/installer.ts'
import type { XboxDevice } from '../../../shared/devkits/xbox/records.ts'
import { reportTo } from '../../foundation/logging/page-logger.ts'
import { XboxProxy } from '../../foundation/proxies/proxies.ts'
import { orFailure } from '../kit/poll.ts'
import type { PollAnswer } from '../kit/poll.ts'
import { polled } from '../kit/polled.ts'
import { lookedFor } from '../kit/tools.ts'

const { gameDK, xbConnect, xboxManager } = XboxProxy

/** The same names as the platforms of their builds. */
export type XboxType = NonNullable<XboxDevice['consoleType']>

export interface XboxDevkit {
  address: string
  /** Empty if the devkit has no name. */
  name: string
  /** Null until the type is known. */
  type: XboxType | null
  isDefault: boolean
}

interface Registered {
  /** By address. */
  devices: Record<string, XboxDevice>
  /** The addresses of the default devkits. They may belong to a devkit of the other type. */
  defaults: Record<XboxType, string | null>
}

export const useXboxTools = lookedFor(async () =>
  (await gameDK.checkGameDK()) === null ? left(null) : right(null),
)

export async function readRegistered(): Promise<Registered> {
  const [devices, xboxOne, series] = await Promise.all([
    xboxManager.listDevices(),
    xboxManager.loadXboxOneDefault(),
    xboxManager.loadXSXDefault(),
  ])
  return { devices, defaults: { xboxonegdk: xboxOne?.address ?? null, xsx: series?.address ?? null } }
}

const useRegistered = polled({
  read: async () => right(await readRegistered()),
  follow(tell) {
    const { add, remove, update, setDefaultXboxOne, setDefaultXSX } = xboxManager
    const stops = [add, remove, update, setDefaultXboxOne, setDefaultXSX].map((listen) => listen(tell))
    return () => stops.forEach((stop) => stop())
  },
})

const register = (address: string, deviceName: string) =>
  xboxManager.addDevice({ address, deviceName, consoleType: null })

/**
 * Adds the devkit that the vendor's tools use by default. This happens only once for each change of that default, so
 * that the member can remove the devkit again.
 */
const useDefaultOfTools = polled({
  everyMs: 5000,
  async read(_: true, known: string | null | undefined): Promise<PollAnswer<string | null>> {
    // Read before the slow tool runs, since the member may remove the devkit in the meantime.
    const registered = await xboxManager.listDevices()
    const answer = orFailure(await xbConnect.getCurrentDefault())
    if (isLeft(answer)) return answer
    const address = answer.right
    const isNew = address !== null && address !== known && !registered[address]
    if (isNew && DevkitAddressCodec.is(address)) await register(address, '')
    return answer
  },
})

export const makeDefault = (address: string, type: XboxType) =>
  type === 'xsx'
    ? xboxManager.updateXSXDefaultDevice({ address })
    : xboxManager.updateXboxOneDefaultDevice({ address })

/** Resolves to false if the main process could not save the change. */
const isKept = (change: Promise<unknown>): Promise<boolean> =>
  change.then(
    () => true,
    (failure: unknown) => {
      reportTo('[devkits] / xbox')(failure)
      return false
    },
  )

async function rename(address: string, deviceName: string): Promise<void> {
  const device = (await xboxManager.listDevices())[address]
  if (device) await xboxManager.updateDevice({ address, data: { ...device, deviceName } })
}

export function useXboxDevkits() {
  const isReady = useXboxTools().phase === 'ready' || null
  const registered = useRegistered(isReady).data
  const ofTools = useDefaultOfTools(isReady)
  // The first devkit may be about to be added automatically.
  const isDecided = ofTools.data !== undefined || ofTools.failure !== undefined
  const describe = ({ address, deviceName, consoleType: type }: XboxDevice): XboxDevkit => ({
    address,
    name: deviceName ?? '',
    type,
    // A devkit counts as an Xbox One until its type is known.
    isDefault: registered?.defaults[type ?? 'xboxonegdk'] === address,
  })
  const list = registered && Object.values(registered.devices).map(describe)
  return {
    /** Undefined until the devkits are loaded. */
    list: list?.length === 0 && !isDecided ? undefined : list,
    /** These resolve to whether the change was saved. */
    add: (address: string, name: string) => isKept(register(address, name)),
    rename: (address: string, name: string) => isKept(rename(address, name)),
    remove: (address: string) => isKept(xboxManager.removeDeviceByAddress({ address })),
    setDefault: (address: string, type: XboxType) => isKept(makeDefault(address, type)),
  }
}

export type XboxDevkits = ReturnType<typeof useXboxDevkits>
