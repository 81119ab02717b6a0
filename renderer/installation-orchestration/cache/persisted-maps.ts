/** The caches for builds, games, tracks and versions, and their hooks. */
import { useEffect, useMemo, useRef, useState } from 'react'

import type { OfNamespace } from '../../foundation/backend/backend.ts'
import { CacheEmpty, provided, useTransformableCache } from '../../foundation/hooks/hooks.ts'
import { useAPIAsyncParamContextNonAborting } from '../../foundation/bridge/api-async-param.tsx'
import { useMember } from '../../foundation/state/state.ts'
import { fetchBuildWithRetry } from '../../page-shell/data/calls/builds.ts'
import { fetchGameByIdWithRetry } from '../../page-shell/data/calls/games.ts'
import { fetchTrackByIdWithRetry } from '../../page-shell/data/calls/tracks.ts'
import { fetchVersionByGameVersionId } from '../../page-shell/data/calls/versions.ts'
import { makeRecordCache } from './record-cache.ts'
import type { RecordCache, RecordFollower, RecordKind } from './record-cache.ts'

export const isStringSetEqual = (a: ReadonlySet<string>, b: ReadonlySet<string>): boolean =>
  a.size === b.size && [...a].every((text) => b.has(text))

function persistedMap<Query, T>(kind: RecordKind<Query, T>) {
  const make = (caller: OfNamespace) => makeRecordCache(kind, caller)

  /** Creates a new cache for each namespace. */
  function useRoot({ apiAsyncParam, namespace }: OfNamespace): RecordCache<Query, T> {
    return useMemo(() => make({ apiAsyncParam, namespace }), [apiAsyncParam, namespace])
  }

  /** Returns a new object when one of these records has changed. `queries` may be a new array on every render. */
  function useSubscription(
    map: RecordCache<Query, T> | null,
    queries: readonly Query[],
  ): RecordCache<Query, T> | null {
    const kept = useTransformableCache(queries, (before: readonly Query[] | typeof CacheEmpty, next) => {
      const isSame =
        before !== CacheEmpty &&
        isStringSetEqual(new Set(before.map(kind.keyOf)), new Set(next.map(kind.keyOf)))
      return isSame ? before : next
    })
    const [shown, setShown] = useState(map)
    const follower = useRef<RecordFollower<Query> | null>(null)
    useEffect(() => {
      if (!map) return
      follower.current = map.follow(() => setShown({ ...map }))
      return follower.current.stop
    }, [map])
    useEffect(() => follower.current?.show(kept), [map, kept])
    return shown?.id === map?.id ? shown : map
  }
  return { make, useRoot, useSubscription }
}

export interface BuildQuery {
  gameId: string
  buildId: string
}
export interface TrackQuery {
  gameId: string
  trackId: string
}
export interface VersionQuery {
  gameId: string
  gameVersionId: string
}

export const BuildPersistedMapHelper = persistedMap({
  keyOf: ({ gameId, buildId }: BuildQuery) => `g:${gameId}:::b:${buildId}`,
  fetch: ({ gameId, buildId }, caller) => fetchBuildWithRetry({ ...caller, gameId, gameBuildId: buildId }),
})
export const GamePersistedMapHelper = persistedMap({
  keyOf: (gameId: string) => gameId,
  fetch: (gameId, caller) => fetchGameByIdWithRetry({ ...caller, gameId }),
})
export const TrackPersistedMapHelper = persistedMap({
  keyOf: ({ gameId, trackId }: TrackQuery) => `g:${gameId}:::v:${trackId}`,
  fetch: (track, caller) => fetchTrackByIdWithRetry({ ...caller, ...track }),
})
export const VersionPersistedMapHelper = persistedMap({
  keyOf: ({ gameId, gameVersionId }: VersionQuery) => `g:${gameId}:::v:${gameVersionId}`,
  fetch: (version, caller) => fetchVersionByGameVersionId({ ...caller, ...version }),
})

export const useBuildPersistedMapSubscription = BuildPersistedMapHelper.useSubscription
export const useGamePersistedMapSubscription = GamePersistedMapHelper.useSubscription
export const useTrackPersistedMapSubscription = TrackPersistedMapHelper.useSubscription
export const useVersionPersistedMapSubscription = VersionPersistedMapHelper.useSubscription

function useRecordStoresRoot() {
  const { namespace } = useMember()
  const caller = { apiAsyncParam: useAPIAsyncParamContextNonAborting(), namespace }
  const builds = BuildPersistedMapHelper.useRoot(caller)
  const games = GamePersistedMapHelper.useRoot(caller)
  const tracks = TrackPersistedMapHelper.useRoot(caller)
  const versions = VersionPersistedMapHelper.useRoot(caller)
  return useMemo(() => ({ builds, games, tracks, versions }), [builds, games, tracks, versions])
}

export type RecordStores = ReturnType<typeof useRecordStoresRoot>

/** One cache of each kind for the whole page, so that no record is requested twice. */
export const [RecordStoresProvider, useRecordStores] = provided<RecordStores | null>(
  useRecordStoresRoot,
  null,
)
