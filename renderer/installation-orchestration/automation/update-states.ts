/** What the automatic updates do at the moment, for the cards that show it. */
import { atom, useAtom } from 'jotai'
import { atomWithReset } from 'jotai/utils'

import type { CheckAvailableDiskSpace } from '../../../shared/installers/disk-check.ts'
import { useAtomLocalStorage } from '../../foundation/hooks/hooks.ts'

interface TrackAutoUpdate {
  isPreparingUpdate: boolean
  trackId: string
  /** The build that the track moves to; absent while an older install goes on. */
  buildId?: string
}

const trackAutoUpdateAtom = atom<Readonly<Record<string, TrackAutoUpdate>> | null>(null)

/** By track id. */
export const useTrackAutoUpdateState = () => useAtom(trackAutoUpdateAtom)

interface InsufficientStorage {
  availableDiskSpace: CheckAvailableDiskSpace[]
  /** A download was stopped, not an update. */
  isDownload?: boolean
}

const insufficientStorageAtom = atomWithReset<Readonly<Record<string, InsufficientStorage>> | null>(null)

/** The tracks, by id, whose update failed for lack of space. They are not updated again until the member acts. */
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
