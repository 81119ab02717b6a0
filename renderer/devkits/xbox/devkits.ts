/** The Xbox devkits that are registered on this machine, and which of them is the default one of its type. */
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

/** The names of their builds' platforms. */
export type XboxType = NonNullable<XboxDevice['consoleType']>

export interface XboxDevkit {
  address: string
  /** Empty for one that nobody has named. */
  name: string
  /** Null until it is known. */
  type: XboxType | null
  isDefault: boolean
}

interface Registered {
  /** By their addresses. */
  devices: Record<string, XboxDevice>
  /** Addresses. They may name a devkit of the other type. */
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
 * The devkit that the vendor's tools use when none is named joins the others by itself: once each time that they change
 * it, so that the member can remove it.
 */
const useDefaultOfTools = polled({
  everyMs: 5000,
  async read(_: true, known: string | null | undefined): Promise<PollAnswer<string | null>> {
    // The tool is slow, and the member may have removed the devkit meanwhile.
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

/** Returns false if the main process could not save the change. */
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
  // The first devkit may be about to join by itself.
  const isDecided = ofTools.data !== undefined || ofTools.failure !== undefined
  const describe = ({ address, deviceName, consoleType: type }: XboxDevice): XboxDevkit => ({
    address,
    name: deviceName ?? '',
    type,
    // Until its type is known, a devkit counts as an Xbox One.
    isDefault: registered?.defaults[type ?? 'xboxonegdk'] === address,
  })
  const list = registered && Object.values(registered.devices).map(describe)
  return {
    /** Undefined until they have been read. */
    list: list?.length === 0 && !isDecided ? undefined : list,
    /** These return whether the change was saved. */
    add: (address: string, name: string) => isKept(register(address, name)),
    rename: (address: string, name: string) => isKept(rename(address, name)),
    remove: (address: string) => isKept(xboxManager.removeDeviceByAddress({ address })),
    setDefault: (address: string, type: XboxType) => isKept(makeDefault(address, type)),
  }
}

export type XboxDevkits = ReturnType<typeof useXboxDevkits>
