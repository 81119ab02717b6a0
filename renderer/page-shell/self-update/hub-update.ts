/** The state of the hub's own update. The main process does the work. */
import { useEffect, useState } from 'react'

import type { SelfUpdateDownloadProgress, UpdateState } from '../../../shared/frame/updater/channels.ts'
import type { SelfUpdaterError } from '../../../shared/frame/updater/errors.ts'
import { LatestManifestAvailable } from '../../../shared/frame/updater/manifest.ts'
import type { AvailableManifest, DetectionMode } from '../../../shared/frame/updater/manifest.ts'
import { useAppVars } from '../../foundation/bridge/app-vars.ts'
import { reportTo } from '../../foundation/logging/page-logger.ts'
import { selfUpdaterProxy } from '../../foundation/proxies/proxies.ts'

export type UpdatePhase =
  | 'unknown'
  /** This build can't update itself. */
  | 'unsupported'
  | 'unchecked'
  | 'checking'
  | 'upToDate'
  | 'available'
  | 'downloading'
  | 'downloaded'

export interface HubUpdate {
  phase: UpdatePhase
  /** The version of the newer release, once one is found. */
  version: string | null
  /** The downloaded part, from 0 to 1. Null while it is unknown. */
  fraction: number | null
  /** The last error, until the next attempt begins. */
  error: SelfUpdaterError | null
}

export interface UpdaterRecord {
  /** Null for a build that can't update itself, undefined until the main process has replied. */
  updaterState?: UpdateState | null
  downloadProgress: SelfUpdateDownloadProgress | null
  error: SelfUpdaterError | null
}

function findOffer(state: UpdateState, mode: DetectionMode): AvailableManifest | null {
  const result = 'manifestResult' in state ? state.manifestResult : null
  if (!result || result[0] === null) return null
  return LatestManifestAvailable.updateIsAvailable(mode, result[1]) ? result : null
}

function choosePhase(state: UpdateState, isOffered: boolean): UpdatePhase {
  switch (state.kind) {
    case 'IDLE':
      if (isOffered) return 'available'
      return state.manifestResult ? 'upToDate' : 'unchecked'
    case 'UPDATE_NOT_AVAILABLE':
      return 'upToDate'
    case 'CHECKING_FOR_UPDATE':
      return 'checking'
    case 'DOWNLOADING_UPDATE':
      return 'downloading'
    case 'UPDATE_DOWNLOADED':
      return 'downloaded'
  }
}

/** Returns null while the progress can't be shown. A total of 1 byte means that the server hasn't sent the size. */
function measure(progress: SelfUpdateDownloadProgress | null): number | null {
  if (!progress?.total || progress.total === 1) return null
  return progress.transferred / progress.total || null
}

export function describeUpdate(
  { updaterState, downloadProgress, error }: UpdaterRecord,
  mode: DetectionMode,
): HubUpdate {
  if (!updaterState) {
    const phase = updaterState === null ? 'unsupported' : 'unknown'
    return { phase, version: null, fraction: null, error }
  }
  const offer = findOffer(updaterState, mode)
  return {
    phase: choosePhase(updaterState, offer !== null),
    version: offer?.[0].version ?? null,
    fraction: measure(downloadProgress),
    error,
  }
}

/** Returns the current state, and a function that clears the last error. */
export function useHubUpdate(): [update: HubUpdate, forgetError: () => void] {
  const { NIMBREL_SELF_UPDATE_MECHANISM } = useAppVars().vars
  const [record, setRecord] = useState<UpdaterRecord>({ downloadProgress: null, error: null })

  useEffect(() => {
    const stops = [
      selfUpdaterProxy.onStateChange((updaterState) =>
        setRecord(({ downloadProgress, error }) => ({
          updaterState,
          downloadProgress: updaterState.kind === 'DOWNLOADING_UPDATE' ? downloadProgress : null,
          error,
        })),
      ),
      selfUpdaterProxy.onDownloadProgress((downloadProgress) =>
        setRecord((current) => ({ ...current, downloadProgress })),
      ),
      selfUpdaterProxy.onError((error) => setRecord((current) => ({ ...current, error }))),
    ]
    const begin = (answer: UpdateState | null) =>
      // A change that came during the request is newer than its reply.
      setRecord((current) => ({ ...current, updaterState: current.updaterState ?? answer }))
    selfUpdaterProxy.getSelfUpdaterState().then(begin, (thrown: unknown) => {
      reportTo('[selfUpdate] / follow')(thrown)
      // Even if the hub can't update itself, members must be able to use it.
      begin(null)
    })
    return () => stops.forEach((stop) => stop())
  }, [])

  const mode = LatestManifestAvailable.modeFromString(NIMBREL_SELF_UPDATE_MECHANISM)
  const [forgetError] = useState(() => () => setRecord((current) => ({ ...current, error: null })))
  return [describeUpdate(record, mode), forgetError]
}
