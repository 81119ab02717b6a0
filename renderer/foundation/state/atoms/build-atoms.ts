/** What screens far apart know of builds on this machine and its devkits. */
import { atom, useAtom } from 'jotai'
import type { PrimitiveAtom } from 'jotai'
import { atomWithReset } from 'jotai/utils'
import { useCallback } from 'react'

import type { CheckAvailableDiskSpace } from '../../../../shared/installers/disk-check.ts'
import { useAtomLocalStorage } from '../../hooks/hooks.ts'

/** Which devkits are polled: a screen sets its platform's flag while it is shown. */
interface DevkitInterval {
  enablePS4?: boolean
  enablePS5?: boolean
  enableXBOX?: boolean
}

const devkitIntervalAtom = atom<DevkitInterval | null>(null)

export function useDevkitInterval() {
  const [state, setState] = useAtom(devkitIntervalAtom)
  const updateState = useCallback(
    (change: DevkitInterval) => setState((current) => ({ ...current, ...change })),
    [setState],
  )
  return { state, setState, updateState }
}

/** Entries of a map that is null until the first is written. Every change makes a new map. */
function useMapAtom<Value>(mapAtom: PrimitiveAtom<ReadonlyMap<string, Value> | null>) {
  const [map, setMap] = useAtom(mapAtom)
  const setEntry = useCallback(
    (id: string, value: Value) => setMap((current) => new Map(current).set(id, value)),
    [setMap],
  )
  const removeEntry = useCallback(
    (id: string) => setMap((current) => new Map([...(current ?? [])].filter(([key]) => key !== id))),
    [setMap],
  )
  return { map, setEntry, removeEntry }
}

/** Whether a build runs on a devkit. */
interface ConsoleState {
  buildId: string
  isRunning: boolean
}

const consoleAtom = atom<ReadonlyMap<string, ConsoleState> | null>(null)

export function useConsoleState() {
  const { map: consoleState, setEntry } = useMapAtom(consoleAtom)
  const updateConsoleState = useCallback((state: ConsoleState) => setEntry(state.buildId, state), [setEntry])
  return { consoleState, updateConsoleState }
}

/** What a card showed last of a smart build's download and staging, by control id. */
export interface SmartBuildSavedState {
  /** In bytes. */
  downloadSize: number
  /** In bytes per second. */
  downloadSpeeds: number[]
  buildSize: number
  /** In milliseconds since 1970. */
  stagingStartTime: number
  stagingEndTime: number
}

const smartBuildAtom = atom<ReadonlyMap<string, SmartBuildSavedState> | null>(null)

export function useSmartBuildSavedState() {
  const { map: state, setEntry, removeEntry: removeState } = useMapAtom(smartBuildAtom)
  const updateState = useCallback(
    (entry: { id: string; state: SmartBuildSavedState }) => setEntry(entry.id, entry.state),
    [setEntry],
  )
  return { state, updateState, removeState }
}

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
