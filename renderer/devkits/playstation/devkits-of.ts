import type { Connection } from '../kit/badges.tsx'
import { waitUntil } from '../kit/wait-until.ts'
import { orFailure } from '../kit/poll.ts'
import type { PollAnswer } from '../kit/poll.ts'
import type { Polled } from '../kit/polled.ts'
import { useNameOnConsoles } from './this-member.ts'
import { devkitWork } from '../kit/work.ts'
import type { ConsoleDevkit, ConsoleDevkits } from './devkits.ts'

type ListedDevkit = Omit<ConsoleDevkit, 'connection' | 'isSettingDefault' | 'isRemoving'>

interface ConsoleTools<Device> {
  useList(): Polled<Device[]>
  /** `holder` may also be the member at this machine. */
  describe(device: Device): ListedDevkit
  /** `name` is the name that the tools use for the member at this machine. */
  isHeldBy(device: Device, name: string): boolean
  add(addresses: string[]): Promise<PollAnswer<unknown> | null>
  // The results of these calls say little, so the list is read afterwards.
  connect(address: string, byForce: boolean): Promise<unknown>
  setDefault(address: string): Promise<unknown>
  remove(address: string): Promise<unknown>
  turnOn(address: string): Promise<unknown>
}

/** Returns a hook for the devkits that a console's target manager on this machine knows, with the actions on them. */
export function devkitsOf<Device>(tools: ConsoleTools<Device>): () => ConsoleDevkits {
  const useWork = devkitWork<
    'adding' | 'connecting' | 'disconnecting' | 'removing' | 'settingDefault' | 'turningOn'
  >()

  return function useConsoleDevkits() {
    const memberName = useNameOnConsoles()
    const { isDoing, addressesOf, run } = useWork()
    const { data: devices, failure, refresh } = tools.useList()

    const isHeldHere = (device: Device) => tools.isHeldBy(device, memberName)
    const findAddress = (device: Device) => tools.describe(device).address

    function findConnection(address: string, device: Device): Connection {
      if (isDoing(address, 'connecting')) return 'connecting'
      if (isDoing(address, 'disconnecting')) return 'disconnecting'
      return isHeldHere(device) ? 'connected' : 'none'
    }
    function describe(device: Device): ConsoleDevkit {
      const listed = tools.describe(device)
      const { address, holder } = listed
      const isTurningOn = isDoing(address, 'turningOn')
      return {
        ...listed,
        ...(isTurningOn && { power: 'coming on', isAwake: false }),
        connection: findConnection(address, device),
        holder: isHeldHere(device) ? null : holder,
        isSettingDefault: isDoing(address, 'settingDefault'),
        isRemoving: isDoing(address, 'removing'),
      }
    }
    /** Reads a devkit again. Undefined if it is not in the list, and null if the list cannot be read. */
    async function look(address: string): Promise<Device | undefined | null> {
      const { data, failure: why } = await refresh()
      return why ? null : data?.find((device) => findAddress(device) === address)
    }
    async function add(addresses: string[]): Promise<PollAnswer<unknown>> {
      const added = orFailure(await tools.add(addresses))
      await refresh()
      return added
    }

    return {
      list: devices?.map(describe),
      failure,
      refresh,
      async look(address) {
        const device = await look(address)
        return device && describe(device)
      },
      add,
      addByMember: (address) => run(address, 'adding', () => add([address])),
      adding: addressesOf('adding'),
      connect: (address, byForce = false) =>
        run(address, byForce ? 'disconnecting' : 'connecting', async () => {
          await tools.connect(address, byForce)
          const device = await look(address)
          return device ? isHeldHere(device) : null
        }),
      setDefault: (address) =>
        run(address, 'settingDefault', async () => {
          await tools.setDefault(address)
          const device = await look(address)
          return device ? tools.describe(device).isDefault : null
        }),
      remove: (address) =>
        run(address, 'removing', async () => {
          await tools.remove(address)
          const device = await look(address)
          return device === null ? null : device === undefined
        }),
      turnOn: (address) =>
        run(address, 'turningOn', async () => {
          await tools.turnOn(address)
          return waitUntil(async () => {
            const device = await look(address)
            if (!device) return true
            const { isAwake, power } = tools.describe(device)
            return isAwake || power === 'coming on'
          })
        }),
    }
  }
}
