/** Collects what a channel's page needs for its cards: the sorted tracks, with what is installed for them. */
import { useMemo } from 'react'

import type { Track } from '../../../shared/api/tracks/records.ts'
import { useCardAPISubscription } from '../installed/installed-hooks.ts'
import type { LatestBuilds } from './latest-builds.ts'
import { useBuildPersistedMapSubscription, useVersionPersistedMapSubscription } from './persisted-maps.ts'
import type { RecordStores } from './persisted-maps.ts'

/** Sorts by name and ignores case. */
export function sortTracks(tracks: readonly Track[]): Track[] {
  const name = (track: Track) => track.name.toUpperCase()
  return tracks.toSorted((a, b) => (name(a) < name(b) ? -1 : name(a) > name(b) ? 1 : 0))
}

interface Options {
  game: { id: string }
  latestBuilds: LatestBuilds | null
  stores: Pick<RecordStores, 'builds' | 'versions'> | null
}

/** Null until everything has loaded. */
export function useInstallationsWorker({ game, latestBuilds, stores }: Options) {
  const gameId = game.id
  const listTrack = useMemo(() => latestBuilds && sortTracks(latestBuilds.tracks), [latestBuilds])
  const trackCardTokens = useCardAPISubscription(
    listTrack && { query: 'byTrackIds', gameId, trackIds: listTrack.map(({ id }) => id) },
  )
  const installed = [...(trackCardTokens?.values() ?? [])].flatMap(({ control }) => control?.binding ?? [])
  const buildPersistedMap = useBuildPersistedMapSubscription(
    stores?.builds ?? null,
    installed.map(({ criteria }) => ({ gameId, buildId: criteria.buildId })),
  )
  const versionPersistedMap = useVersionPersistedMapSubscription(
    stores?.versions ?? null,
    installed.map(({ criteria }) => ({ gameId, gameVersionId: criteria.gameVersionId })),
  )
  return useMemo(
    () =>
      latestBuilds && listTrack && trackCardTokens && buildPersistedMap && versionPersistedMap
        ? {
            buildPersistedMap,
            versionPersistedMap,
            trackCardTokens,
            listTrack,
            listBuild: latestBuilds.builds,
            listVersion: latestBuilds.versions,
          }
        : null,
    [latestBuilds, listTrack, trackCardTokens, buildPersistedMap, versionPersistedMap],
  )
}
