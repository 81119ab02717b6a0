/** How far the newest release of the hub is on its way onto this machine. The main process does the work. */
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
  /** This build does not update itself. */
  | 'unsupported'
  | 'unchecked'
  | 'checking'
  | 'upToDate'
  | 'available'
  | 'downloading'
  | 'downloaded'

export interface HubUpdate {
  phase: UpdatePhase
  /** The newer release, once one is found. */
  version: string | null
  /** Of the download, from 0 to 1; null while it is unknown. */
  fraction: number | null
  /** The last failure, until another attempt begins. */
  error: SelfUpdaterError | null
}

export interface UpdaterRecord {
  /** Null for a build that does not update itself, undefined until the main process has answered. */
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

/** A server that names no size may name one byte, and nothing transferred yet says nothing of the speed. */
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

/** Follows the main process, and forgets the last failure when asked to. */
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
      // A change that was announced meanwhile is newer than this answer.
      setRecord((current) => ({ ...current, updaterState: current.updaterState ?? answer }))
    selfUpdaterProxy.getSelfUpdaterState().then(begin, (thrown: unknown) => {
      reportTo('[selfUpdate] / follow')(thrown)
      // Members must get into the hub also when it cannot update itself.
      begin(null)
    })
    return () => stops.forEach((stop) => stop())
  }, [])

  const mode = LatestManifestAvailable.modeFromString(NIMBREL_SELF_UPDATE_MECHANISM)
  const [forgetError] = useState(() => () => setRecord((current) => ({ ...current, error: null })))
  return [describeUpdate(record, mode), forgetError]
}
