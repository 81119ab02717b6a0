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

/** A channel may have several tracks of one name. */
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

/** The head builds of the tracks. Some of them are better than none, so only a complete failure is one. */
export async function fetchTrackBuildByIdBulkWithRetry({
  tracks,
  ...game
}: OfGame & { tracks: readonly Pick<Track, 'builds'>[] }) {
  const heads = tracks.flatMap(({ builds }) => builds?.[0]?.build_id ?? [])
  const replies = await askEach(heads, (gameBuildId) => fetchBuildWithRetry({ ...game, gameBuildId }))
  const builds = findRecords(replies)
  return builds.length === 0 ? (replies.find(isLeft) ?? right(builds)) : right(builds)
}

/** The builds that the track has delivered, the current one first. Those that are gone for good are left out. */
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
  /** The fields as the form opened with them. */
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
      // The backend wants the name with every change, and both scripts or none.
      const scripts = ('pre_script' in changes || 'post_script' in changes) && { pre_script, post_script }
      return once(updateTrack)({ ...track, bodyParams: { name, ...changes, ...scripts } })
    },
  })

/** Only where the member has seen it, and under the name that they have read. */
export const deleteSeenTrack = ({ track, ...game }: OfGame & { track: Track }) =>
  deleteIfStill({
    read: () => once(fetchTrackById)({ ...game, trackId: track.id }),
    isStill: ({ channel_id, name }) => channel_id === track.channel_id && name === track.name,
    act: () => once(deleteTrack)({ ...game, trackId: track.id }),
  })

/** It may be there already: an answer got lost, or a colleague has wanted the same. So with a head. */
export const moveSeenTrack = ({ track, to, ...game }: OfGame & { track: Track; to: string }) =>
  actIfStill({
    read: () => once(fetchTrackById)({ ...game, trackId: track.id }),
    isStill: ({ channel_id }) => channel_id === track.channel_id || channel_id === to,
    async act({ id, channel_id }) {
      if (channel_id === to) return right(null)
      const bodyParams = { from_channel: channel_id, to_channel: to, track_id: id }
      // Nobody would find it in a channel that a colleague has archived.
      return actIfStill<Pick<ChannelDetail, 'archived'>, unknown>({
        read: () => once(fetchChannelById)({ ...game, channelId: to }),
        isStill: ({ archived }) => !archived,
        act: () => once(moveToChannel)({ ...game, trackId: id, bodyParams }),
      })
    },
  })

/** Makes the track's head the head of another one, both as the member has seen them. */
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
  /** The head as the member has seen it, if there was one. */
  before: string | undefined
  build_id: string
}

/** Not in place of what a colleague has made the head meanwhile, such as the mended build. */
export const changeSeenHead = ({ before, build_id, ...track }: NewHead) =>
  actIfStill({
    read: () => once(fetchTrackById)(track),
    isStill: ({ builds: [head] }) => head?.build_id === before || head?.build_id === build_id,
    act: async ({ builds: [head] }) =>
      head?.build_id === build_id ? right(null) : once(addTrackBuild)({ ...track, build_id }),
  })
