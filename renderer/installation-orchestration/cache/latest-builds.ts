/** Polls the head builds of tracks while a page shows them. */
import { focusManager, replaceEqualDeep } from '@tanstack/react-query'
import { useCallback, useEffect, useRef, useState } from 'react'

import type { BuildComplete } from '../../../shared/api/builds/records.ts'
import type { Track } from '../../../shared/api/tracks/records.ts'
import type { GameVersion } from '../../../shared/api/versions/records.ts'
import { sleep, systemClock } from '../../../shared/core/clock.ts'
import type { Clock } from '../../../shared/core/clock.ts'
import { isLeft, right } from '../../../shared/core/result.ts'
import { APIAsyncParam } from '../../../shared/request/api-param.ts'
import { everyPage } from '../../foundation/backend/backend.ts'
import type { OfGame } from '../../foundation/backend/backend.ts'
import { reportTo } from '../../foundation/logging/page-logger.ts'
import type { Reply } from '../../page-shell/data/calls/in-bulk.ts'
import {
  fetchTrackBuildByIdBulkWithRetry,
  fetchTrackByIdBulksWithRetry,
  fetchTrackListWithRetry,
} from '../../page-shell/data/calls/tracks.ts'
import { fetchGameVersionsBulkByIds } from '../../page-shell/data/calls/versions.ts'

export interface LatestBuilds {
  tracks: Track[]
  /** Only the heads of tracks that have one. */
  builds: BuildComplete[]
  /** The versions of these builds. */
  versions: GameVersion[]
}

/** Null if the backend could not be read. The caller then keeps the last result. */
async function readLatestBuilds(
  game: OfGame,
  listed: Reply<Track[]>,
  withBuilds: boolean,
): Promise<LatestBuilds | null> {
  if (isLeft(listed)) return null
  const tracks = listed.right
  if (!withBuilds) return { tracks, builds: [], versions: [] }
  const heads = await fetchTrackBuildByIdBulkWithRetry({ ...game, tracks })
  const builds = isLeft(heads) ? [] : heads.right
  if (builds.length === 0) return { tracks, builds, versions: [] }
  const gameVersionids = builds.map((build) => build.game_version_id)
  const versions = await fetchGameVersionsBulkByIds({ ...game, gameVersionids })
  return isLeft(versions) ? null : { tracks, builds, versions: versions.right }
}

interface FollowOptions extends OfGame {
  clock?: Clock
  /** The pause after each request, in milliseconds. */
  fetchInterval: number
  /** False to read only the tracks, which contain the ids of their heads. */
  withBuilds?: boolean
  listTracks(game: OfGame): Promise<Reply<Track[]>>
  publish(latest: LatestBuilds): void
  /** Called if the backend could not be read. The next try is after the usual pause. */
  onFailure?(): void
}

/** Resolves immediately while the window is visible. */
function untilSeen(signal: AbortSignal): Promise<void> {
  const { promise, resolve } = Promise.withResolvers<void>()
  const stop = focusManager.subscribe((isSeen) => isSeen && resolve())
  signal.addEventListener('abort', () => resolve(), { once: true })
  if (focusManager.isFocused() || signal.aborted) resolve()
  return promise.finally(stop)
}

/** Reads again after each pause, or at once after `forceUpdate`. Pauses while the window is hidden. */
export function followLatestBuilds({ clock = systemClock, ...options }: FollowOptions) {
  const { fetchInterval, withBuilds = true, listTracks, publish, onFailure, apiAsyncParam, ...game } = options
  const life = new AbortController()
  let hurry = new AbortController()
  const ofThisLife = { ...apiAsyncParam, getAbortControllerSignal: () => life.signal }
  const asked = { ...game, apiAsyncParam: APIAsyncParam.withAnswerLimit(ofThisLife) }

  const look = async () => readLatestBuilds(asked, await listTracks(asked), withBuilds)
  async function work(): Promise<void> {
    while (!life.signal.aborted) {
      // Created before reading: something may change during the request, and then we have to read again.
      hurry = new AbortController()
      const latest = await look().catch(
        (error: unknown) => (reportTo('[playtests] / latest-builds')(error), null),
      )
      if (life.signal.aborted) return
      if (latest) publish(latest)
      else onFailure?.()
      const signal = AbortSignal.any([life.signal, hurry.signal])
      await sleep(fetchInterval, clock, signal)
      await untilSeen(signal)
    }
  }
  void work()
  return { forceUpdate: () => hurry.abort(), stop: () => life.abort() }
}

interface Watched extends OfGame, Pick<FollowOptions, 'fetchInterval' | 'withBuilds'> {}

function useLatestBuilds(watched: Watched, list: TrackList) {
  const { apiAsyncParam, namespace, gameId, fetchInterval, withBuilds } = watched
  const [latestBuilds, setLatestBuilds] = useState<LatestBuilds | null>(null)
  const [hasFailed, setHasFailed] = useState(false)
  const [life, setLife] = useState(0)
  const worker = useRef<ReturnType<typeof followLatestBuilds> | null>(null)
  useEffect(() => {
    const started = followLatestBuilds({
      apiAsyncParam,
      namespace,
      gameId,
      fetchInterval,
      withBuilds,
      listTracks: list,
      publish(next) {
        setLatestBuilds((known) => replaceEqualDeep(known, next))
        setHasFailed(false)
      },
      onFailure: () => setHasFailed(true),
    })
    worker.current = started
    return () => {
      started.stop()
      setLatestBuilds(null)
    }
  }, [apiAsyncParam, namespace, gameId, fetchInterval, withBuilds, list, life])
  const forceUpdate = useCallback(() => worker.current?.forceUpdate(), [])
  const reset = useCallback(() => setLife((lives) => lives + 1), [])
  return { latestBuilds, hasFailed, forceUpdate, reset }
}

type TrackList = FollowOptions['listTracks']

const listNoTracks: TrackList = async () => right([])
const fetchAllTracks = everyPage(fetchTrackListWithRetry)

/** Null until the first request has ended. Without a channel there are no tracks. */
export function useLatestBuildByChannelIdWorker({ channelId, ...watched }: Watched & { channelId?: string }) {
  const list = useCallback(
    (game: OfGame) => (channelId ? fetchAllTracks({ ...game, channelId }) : listNoTracks(game)),
    [channelId],
  )
  return useLatestBuilds(watched, list)
}

/** The same for tracks from several channels of the game. */
export function useLatestBuildByTrackIdsForAutoUpdateWorker({
  trackIds,
  ...watched
}: Watched & { trackIds: readonly string[] }) {
  const key = trackIds.join(' ')
  const list = useCallback(
    (game: OfGame) => fetchTrackByIdBulksWithRetry({ ...game, trackIds: key ? key.split(' ') : [] }),
    [key],
  )
  return useLatestBuilds(watched, list)
}
