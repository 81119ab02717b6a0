/** The Switch devkits that are registered on this machine, and the actions on them. */
import { left, right } from '../../../shared/core/result.ts'
import type { Result } from '../../../shared/core/result.ts'
import type { NintendoSwitchDevkit } from '../../../shared/devkits/nintendo-switch/records.ts'
import { NintendoSwitchManagerProxy } from '../../foundation/proxies/proxies.ts'
import type { Connection } from '../kit/badges.tsx'
import { polled } from '../kit/polled.ts'
import { devkitWork } from '../kit/work.ts'

const { common } = NintendoSwitchManagerProxy

export interface SwitchDevkit {
  address: string
  name: string
  connection: Connection
  /** The tools use this devkit if none is named. */
  isDefault: boolean
  isSettingDefault: boolean
  isRemoving: boolean
}

/** Left holds the tool's output. Null if the same work was already running. */
type Told = Result<string, null> | null

const POLL_MS = 3000

const useSwitchList = polled({
  everyMs: POLL_MS,
  read: async () => right(await common.getListDevkitTarget()),
})

const useDefaultAddress = polled({
  everyMs: POLL_MS,
  read: async () => right((await common.getDefaultDevkit())?.ipAddress ?? null),
})

const askedForVersion = new Map<string, Promise<unknown>>()

/** For a devkit that is connected to this machine. */
export const useSwitchFirmware = polled({
  async read(address: string) {
    const told = common.getFirmwareVersion(address)
    askedForVersion.set(address, told)
    return right(await told)
  },
})

type Work = 'adding' | 'connecting' | 'disconnecting' | 'removing' | 'settingDefault' | 'discovering'

const useSwitchWork = devkitWork<Work>()

/** Takes the place of an address, for work on the whole network. */
const NETWORK = ''

/** Without `isPolled`, the devkits are listed only when the screen appears and after each action. */
export function useSwitchDevkits({ isPolled = true } = {}) {
  const { isDoing, addressesOf, run } = useSwitchWork()
  const { data: listed, failure, refresh } = useSwitchList(true, { once: true })
  const chosen = useDefaultAddress(true, { once: true })
  // Questions that have failed are repeated in any case.
  useSwitchList(isPolled || listed === undefined ? true : null)
  useDefaultAddress(chosen.data === undefined ? true : null)
  const isChosenKnown = chosen.data !== undefined || chosen.failure !== undefined

  function findConnection({ ipAddress, isConnected }: NintendoSwitchDevkit): Connection {
    if (isDoing(ipAddress, 'connecting')) return 'connecting'
    if (isDoing(ipAddress, 'disconnecting')) return 'disconnecting'
    return isConnected ? 'connected' : 'none'
  }
  const describe = (devkit: NintendoSwitchDevkit): SwitchDevkit => ({
    address: devkit.ipAddress,
    name: devkit.name,
    connection: findConnection(devkit),
    isDefault: devkit.ipAddress === chosen.data,
    isSettingDefault: isDoing(devkit.ipAddress, 'settingDefault'),
    isRemoving: isDoing(devkit.ipAddress, 'removing'),
  })
  const act = (kind: Work, address: string, ask: () => Promise<unknown>): Promise<Told> =>
    run(address, kind, async () => {
      const told = await ask().then(
        () => right(null),
        (thrown: unknown) => left(String(thrown)),
      )
      await Promise.all([refresh(), chosen.refresh()])
      return told
    })

  return {
    /** Undefined until the devkits are listed, and null without the SDK. */
    list: isChosenKnown ? listed && listed.map(describe) : undefined,
    /** Why the last listing has failed. */
    failure,
    refresh,
    isDiscovering: isDoing(NETWORK, 'discovering'),
    /** Registers every devkit that the tool finds in the network. */
    discover: () => act('discovering', NETWORK, () => common.discoverDevkitTarget()),
    adding: addressesOf('adding'),
    add: (address: string) => act('adding', address, () => common.registerDevkit(address)),
    connect: (ipAddress: string, isForce = false) =>
      act('connecting', ipAddress, () => common.connectDevkit({ ipAddress, isForce })),
    disconnect: (address: string) =>
      act('disconnecting', address, async () => {
        // The tool is still waiting for the devkit's firmware version.
        await askedForVersion.get(address)?.catch(() => {})
        await common.disconnectDevkit(address)
      }),
    remove: (address: string) => act('removing', address, () => common.removeDevkit(address)),
    setDefault: (address: string) => act('settingDefault', address, () => common.setDefaultDevkit(address)),
  }
}

export type SwitchDevkits = ReturnType<typeof useSwitchDevkits>

/** Returns the text of the lines that the tool has marked as errors. */
export function getNintendoSwitchErrorMessage(said: string): string {
  const errors = [...said.matchAll(/\[ERROR\]\s*(.*)/g)].map(([, text = '']) => text.trim())
  return errors.join(' ') || 'Unknown error occurred.'
}

/** Whether the devkit is connected to another member's machine. */
export const isTaken = (said: string): boolean => said.includes('TargetIsConnectedByOtherException')
