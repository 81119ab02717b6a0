/** The deploys of a track, one for each devkit. The main process keeps the list. */
import { right } from '../../../shared/core/result.ts'
import type { DeployStatus, PS5InstallerDevice } from '../../../shared/devkits/ps5/deploys.ts'
import { PS5Proxy } from '../../foundation/proxies/proxies.ts'
import { polled } from '../kit/polled.ts'

const { deploys } = PS5Proxy

const useAllDeploys = polled({
  read: async () => right((await deploys.ps5InstallerDeviceList()) ?? []),
  follow(tell) {
    const stops = [deploys.onAdd(tell), deploys.onUpdate(tell)]
    return () => stops.forEach((stop) => stop())
  },
})

/** Returns the track's deploys in the order in which they were sent. */
export function useTrackDeploys(trackId: string) {
  const { data = [], refresh } = useAllDeploys(true)
  const ofTrack = (list: readonly PS5InstallerDevice[]) =>
    list.filter(({ additionalData }) => additionalData.trackId === trackId)
  return {
    entries: ofTrack(data),
    /** Reads the list again. */
    read: async () => ofTrack((await refresh()).data ?? []),
    async forget(): Promise<void> {
      await deploys.ps5InstallerRemoveDevice(trackId)
      // The main process publishes no event for this.
      await refresh()
    },
  }
}

export const isWaiting = ({ deployStatus }: { deployStatus: DeployStatus | null }) =>
  deployStatus === 'enqueue'

export const isUnderWay = (entry: PS5InstallerDevice) =>
  isWaiting(entry) || entry.deployStatus === 'in_progress'

/** Returns the address of a devkit without a name. */
export const nameOfDevkit = ({ deviceName, hostName }: PS5InstallerDevice): string => deviceName || hostName

/** Returns the position of the current devkit, starting at 1. Skipped devkits count as well. */
export const findCurrentPosition = (entries: readonly PS5InstallerDevice[]): number =>
  Math.max(1, entries.filter((entry) => !isWaiting(entry)).length)

/** Returns the total progress of all deploys. `current` is the progress of the running one. Both go from 0 to 1. */
export const calculateTotalProgress = (position: number, total: number, current = 0): number =>
  total === 0 ? 0 : (position - 1 + current) / total
