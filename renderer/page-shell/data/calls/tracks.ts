import { fetchChannelById } from '../../../../shared/api/channels/operations.ts'
import type { ChannelDetail } from '../../../../shared/api/channels/records.ts'
import {
  addTrackBuild,
  createTrack,
  deleteTrack,
  fetchTrackBuilds,
  fetchTrackById,
  fetchTrackList,
  moveToChannel,
  updateTrack,
} from '../../../../shared/api/tracks/operations.ts'
import type { NewTrack } from '../../../../shared/api/tracks/operations.ts'
import type { Track } from '../../../../shared/api/tracks/records.ts'
import { isLeft, isRight, mapRight, right } from '../../../../shared/core/result.ts'
import {
  actIfStill,
  deleteIfStill,
  editNow,
  everyPage,
  makeOnce,
  once,
  retried,
} from '../../../foundation/backend/backend.ts'
import type { Begun, Caller, OfGame, OfNamespace, Repairable } from '../../../foundation/backend/backend.ts'
import { fetchBuildWithRetry } from './builds.ts'
import { askEach, findRecords, inBulk, nullAt } from './in-bulk.ts'
import type { Reply } from './in-bulk.ts'

export const fetchTrackListWithRetry = retried(fetchTrackList)
export const fetchTrackByIdWithRetry = retried(fetchTrackById)

export interface OfTrack extends OfGame {
  trackId: string
  offset?: number
  limit?: number
}
interface TrackOfGame {
  gameId: string
  trackId: string
}

export const fetchAllTracks = everyPage(fetchTrackListWithRetry)

export interface TrackToCreate extends Caller, NewTrack, Begun {
  namespace: string
  gameId: string
}

/**
 * Creates a track, but not a second time when the first reply was lost. The name doesn't identify it, because a
 * channel may have several tracks with the same name.
 */
export function createTrackOnce({
  before,
  onBegin,
  ...track
}: TrackToCreate): Promise<Reply<{ id: string }>> {
  const { apiAsyncParam, namespace, gameId, name, platform_id, channel_id: channelId } = track
  const question = { apiAsyncParam, namespace, gameId, channelId }
  return makeOnce({
    apiAsyncParam,
    before,
    onBegin,
    findAlike: async () =>
      mapRight(await everyPage(once(fetchTrackList))(question), (rows) =>
        rows.filter((row) => row.name === name && row.platform_id === platform_id),
      ),
    make: () => once(createTrack)(track),
  })
}

export const fetchTrackByIdAndGameIdBulksWithRetry = ({
  data,
  ...namespace
}: OfNamespace & { data: readonly TrackOfGame[] }) =>
  inBulk(data, async ({ gameId, trackId }) =>
    nullAt(await fetchTrackByIdWithRetry({ ...namespace, gameId, trackId }), 404, 409),
  )

export const fetchTrackByIdBulksWithRetry = ({
  gameId,
  trackIds,
  ...namespace
}: OfGame & { trackIds: readonly string[] }) =>
  fetchTrackByIdAndGameIdBulksWithRetry({
    ...namespace,
    data: trackIds.map((trackId) => ({ gameId, trackId })),
  })

/** Returns the head builds of the tracks. It only fails if none of them can be loaded. */
export async function fetchTrackBuildByIdBulkWithRetry({
  tracks,
  ...game
}: OfGame & { tracks: readonly Pick<Track, 'builds'>[] }) {
  const heads = tracks.flatMap(({ builds }) => builds?.[0]?.build_id ?? [])
  const replies = await askEach(heads, (gameBuildId) => fetchBuildWithRetry({ ...game, gameBuildId }))
  const builds = findRecords(replies)
  return builds.length === 0 ? (replies.find(isLeft) ?? right(builds)) : right(builds)
}

/** Returns the builds that the track has had, the current one first. Deleted builds are left out. */
export async function fetchTrackHistory({ trackId, offset, limit, ...game }: OfTrack) {
  const page = await retried(fetchTrackBuilds)({ ...game, trackId, offset, limit })
  if (isLeft(page)) return page
  const heads = page.right.data
  const builds = await askEach(heads, ({ build_id }) =>
    fetchBuildWithRetry({ ...game, gameBuildId: build_id }),
  )
  const data = heads.flatMap((head, at) => {
    const build = builds[at]
    return build && isRight(build) ? [{ ...build.right, ...head }] : []
  })
  return (data.length === 0 && builds.find(isLeft)) || right({ ...page.right, data })
}

type TrackFields = Partial<Pick<Track, 'name' | 'launch_argument' | 'pre_script' | 'post_script'>>

export interface TrackEdit extends OfTrack, Repairable {
  /** The values when the form was opened. */
  begun: TrackFields
  wanted: TrackFields
}

export const editTrack = ({ begun, wanted, onRepaired, ...track }: TrackEdit) =>
  editNow<Track, TrackFields, unknown>({
    read: () => once(fetchTrackById)(track),
    begun,
    wanted,
    kept: { ...track, record: `track ${track.trackId}`, onRepaired },
    write({ name, pre_script, post_script }, changes) {
      // The backend requires the name with every change, and either both scripts or neither.
      const scripts = ('pre_script' in changes || 'post_script' in changes) && { pre_script, post_script }
      return once(updateTrack)({ ...track, bodyParams: { name, ...changes, ...scripts } })
    },
  })

/** Deletes the track only if it is still in the same channel and has the same name as the member has seen. */
export const deleteSeenTrack = ({ track, ...game }: OfGame & { track: Track }) =>
  deleteIfStill({
    read: () => once(fetchTrackById)({ ...game, trackId: track.id }),
    isStill: ({ channel_id, name }) => channel_id === track.channel_id && name === track.name,
    act: () => once(deleteTrack)({ ...game, trackId: track.id }),
  })

/**
 * Succeeds without a request if the track is already in the target channel, because a reply was lost or a colleague
 * has moved it.
 */
export const moveSeenTrack = ({ track, to, ...game }: OfGame & { track: Track; to: string }) =>
  actIfStill({
    read: () => once(fetchTrackById)({ ...game, trackId: track.id }),
    isStill: ({ channel_id }) => channel_id === track.channel_id || channel_id === to,
    async act({ id, channel_id }) {
      if (channel_id === to) return right(null)
      const bodyParams = { from_channel: channel_id, to_channel: to, track_id: id }
      // Don't move it into a channel that has been archived in the meantime, where members wouldn't find it.
      return actIfStill<Pick<ChannelDetail, 'archived'>, unknown>({
        read: () => once(fetchChannelById)({ ...game, channelId: to }),
        isStill: ({ archived }) => !archived,
        act: () => once(moveToChannel)({ ...game, trackId: id, bodyParams }),
      })
    },
  })

/** Makes the head build of one track the head of another, if both heads are still those that the member has seen. */
export const copySeenHead = ({ track, target, ...game }: OfGame & { track: Track; target: Track }) =>
  actIfStill({
    read: () => once(fetchTrackById)({ ...game, trackId: track.id }),
    isStill: ({ builds: [head] }) => head !== undefined && head.build_id === track.builds[0]?.build_id,
    act: ({ builds: [head] }) =>
      changeSeenHead({
        ...game,
        trackId: target.id,
        before: target.builds[0]?.build_id,
        build_id: head!.build_id,
      }),
  })

export interface NewHead extends OfTrack {
  /** The head build that the member has seen, if there was one. */
  before: string | undefined
  build_id: string
}

/** Changes the head only if a colleague hasn't set another one in the meantime, such as a fixed build. */
export const changeSeenHead = ({ before, build_id, ...track }: NewHead) =>
  actIfStill({
    read: () => once(fetchTrackById)(track),
    isStill: ({ builds: [head] }) => head?.build_id === before || head?.build_id === build_id,
    act: async ({ builds: [head] }) =>
      head?.build_id === build_id ? right(null) : once(addTrackBuild)({ ...track, build_id }),
  })
