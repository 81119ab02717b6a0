/** The state of the automatic updates, for the cards. */
import { atom, useAtom } from 'jotai'
import { atomWithReset } from 'jotai/utils'

import type { CheckAvailableDiskSpace } from '../../../shared/installers/disk-check.ts'
import { useAtomLocalStorage } from '../../foundation/hooks/hooks.ts'

interface TrackAutoUpdate {
  isPreparingUpdate: boolean
  trackId: string
  /** The build to which the track is updated. Undefined when an older install is resumed. */
  buildId?: string
}

const trackAutoUpdateAtom = atom<Readonly<Record<string, TrackAutoUpdate>> | null>(null)

/** By track id. */
export const useTrackAutoUpdateState = () => useAtom(trackAutoUpdateAtom)

interface InsufficientStorage {
  availableDiskSpace: CheckAvailableDiskSpace[]
  /** True if a download has failed, and not an update. */
  isDownload?: boolean
}

const insufficientStorageAtom = atomWithReset<Readonly<Record<string, InsufficientStorage>> | null>(null)

/** The tracks whose update has failed for lack of space, by id. They are not updated again until the member acts. */
export function useInsufficientStorageTrack() {
  const [state, setState, reset] = useAtomLocalStorage({
    key: 'insufficient-storage-track',
    baseAtom: insufficientStorageAtom,
  })
  const clearByTrackId = (trackId: string) =>
    setState((current) => {
      const { [trackId]: _cleared, ...others } = current ?? {}
      return others
    })
  const checkIsLocked = (trackId: string): boolean => state?.[trackId] !== undefined
  return { state, setState, checkIsLocked, clearByTrackId, clearAllUpdateError: reset }
}
