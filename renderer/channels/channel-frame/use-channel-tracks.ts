import { focusManager, useQueryClient } from '@tanstack/react-query'
import { useCallback, useEffect, useMemo } from 'react'

import type { Track } from '../../../shared/api/tracks/records.ts'
import { repeat, systemClock } from '../../../shared/core/clock.ts'
import { useAPIAsyncParamContext } from '../../foundation/bridge/api-async-param.tsx'
import { useInstallationPersist, useMember } from '../../foundation/state/state.ts'
import {
  useCardAPISubscription,
  useIdenticalBuildLayer,
} from '../../installation-orchestration/installation-orchestration.ts'
import type { CardToken } from '../../installation-orchestration/installation-orchestration.ts'
import { useBuildRecord } from '../../installation/installation.ts'
import { sortTracks, useLatestBuildByChannelIdWorker } from '../../installation-orchestration/cache/cache.ts'

export const LATEST_STABLE_BUILDS_FETCH_INTERVAL = 30_000

/** For this many channels the tracks are remembered, so that their cards show at once on the next visit. */
const MOST_REMEMBERED = 10

type TracksByChannel = ReadonlyMap<string, readonly Track[]>

function remember(known: TracksByChannel, channelId: string, tracks: readonly Track[]): TracksByChannel {
  if (tracks.length > 0 && known.size > MOST_REMEMBERED) return new Map()
  const next = new Map(known).set(channelId, tracks)
  if (tracks.length === 0) next.delete(channelId)
  return next
}

function useRemembered(channelId: string, latest: readonly Track[] | undefined) {
  const [known, setKnown] = useInstallationPersist<TracksByChannel>()
  useEffect(() => {
    if (latest) setKnown((all) => remember(all ?? new Map(), channelId, latest))
  }, [latest, channelId, setKnown])
  return latest ?? known?.get(channelId)
}

/** Polls the builds of all open cards: colleagues may rename them, change their status or upload their files. */
function useBuildPolling(): void {
  const client = useQueryClient()
  useEffect(
    () =>
      // One timer for all cards, so that their requests can be sent as one.
      repeat(systemClock, LATEST_STABLE_BUILDS_FETCH_INTERVAL, () => {
        if (!focusManager.isFocused()) return
        void client.invalidateQueries({ queryKey: useBuildRecord.key }, { cancelRefetch: false })
      }),
    [client],
  )
}

export interface ChannelTracks {
  /** Sorted by name. Null until they have loaded. */
  list: readonly Track[] | null
  /** By track id. Contains only the cards that can be shown. */
  tokens: ReadonlyMap<string, CardToken> | null
  /** False while `list` still comes from the last visit. */
  isFresh: boolean
  hasFailed: boolean
  readAgain(): void
  /** Reloads the tracks as if the page had just opened. */
  reset(): void
  /** Keeps the builds that are already installed. */
  cancelDownloads(): void
}

/**
 * The tracks of a channel with the ids of their current builds, polled while the page is open. They are remembered for
 * the next visit.
 */
export function useChannelTracks(gameId: string, channelId: string): ChannelTracks {
  const { namespace } = useMember()
  useBuildPolling()
  const { latestBuilds, hasFailed, forceUpdate, reset } = useLatestBuildByChannelIdWorker({
    apiAsyncParam: useAPIAsyncParamContext(),
    namespace,
    gameId,
    channelId,
    fetchInterval: LATEST_STABLE_BUILDS_FETCH_INTERVAL,
    // Each card reads its own build.
    withBuilds: false,
  })
  const tracks = useRemembered(channelId, latestBuilds?.tracks)
  const list = useMemo(() => (tracks ? sortTracks(tracks) : null), [tracks])
  const trackIds = list?.map(({ id }) => id)
  const tokens = useCardAPISubscription(trackIds ? { query: 'byTrackIds', gameId, trackIds } : null)
  const actionApis = useIdenticalBuildLayer()?.actionApis

  const cancelDownloads = useCallback(() => {
    for (const { control } of tokens?.values() ?? [])
      if (control) void actionApis?.addCancelJob({ controlReference: control.reference })
  }, [tokens, actionApis])
  const hasAllTokens = tokens !== null && (list ?? []).every(({ id }) => tokens.has(id))
  return {
    list,
    tokens,
    isFresh: latestBuilds !== null && hasAllTokens,
    hasFailed,
    readAgain: forceUpdate,
    reset,
    cancelDownloads,
  }
}
