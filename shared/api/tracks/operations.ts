import { anything } from '../../core/codec.ts'
import type { Codec } from '../../core/codec.ts'
import type { APIParam } from '../../request/api-param.ts'
import type { Fetched } from '../../request/guards.ts'
import { fetchNextPage } from '../../request/pagination.ts'
import { bodyParams, describedBy, operation, rest } from '../operation/operation.ts'
import type { Operation, ListRange } from '../operation/operation.ts'
import {
  GetTrackBuildResponseCodec,
  GetTrackListResponseCodec,
  GetTrackResponseCodec,
  TrackBuildCodec,
  TrackCodec,
  TrackWithoutBuildCodec,
} from './records.ts'

const TRACKS = 'channel/namespaces/{namespace}/games/{gameId}/tracks'
const TRACK = `${TRACKS}/{trackId}`

/**
 * Adds `pathUrl`, a paging link of an earlier reply. With it, all other fields are ignored. An empty one fetches the
 * first page.
 */
const orNextPage = <Argument extends { apiParam: APIParam }, T>(firstPage: Operation<Argument, T>) =>
  describedBy(firstPage, (argument: Argument & { pathUrl?: string }): Promise<Fetched<T>> => {
    const { pathUrl, ...first } = argument
    const codec = firstPage.description.reply as Codec<T>
    return pathUrl
      ? fetchNextPage({ apiParam: argument.apiParam, path: pathUrl, codec })
      : firstPage(first as unknown as Argument)
  })

export const fetchTrackList = orNextPage(
  operation(`GET ${TRACKS}`, GetTrackListResponseCodec, {
    query: rest<ListRange & { channelId?: string }>(),
  }),
)

export const fetchTrackBuilds = orNextPage(
  operation(`GET ${TRACK}/builds`, GetTrackBuildResponseCodec, { query: rest<ListRange>() }),
)

/** Lists the builds that have been the track's head, newest first. */
export const fetchTrack = orNextPage(operation(`GET ${TRACK}/builds`, GetTrackResponseCodec))

export const fetchTrackById = operation(`GET ${TRACK}`, TrackCodec)

export interface NewTrack {
  name: string
  platform_id: number
  channel_id: string
}

export const createTrack = operation(`POST ${TRACKS}`, TrackWithoutBuildCodec, {
  body: (fields: NewTrack, { gameId }) => ({ ...fields, game_id: gameId }),
})

/** Makes the build the head of the track. */
export const addTrackBuild = operation(`POST ${TRACK}/builds`, TrackBuildCodec, {
  body: rest<{ build_id: string }>(),
})

export interface TrackChanges {
  name: string
  launch_argument?: string
  pre_script?: string
  post_script?: string
}

export const updateTrack = operation(`PUT ${TRACK}`, anything, {
  body: bodyParams<TrackChanges>,
})

export const deleteTrack = operation(`DELETE ${TRACK}`, anything)

/** Moves the track with its builds to another channel. */
export const moveToChannel = operation(`POST ${TRACK}/move`, anything, {
  body: bodyParams<{ from_channel: string; to_channel: string; track_id: string }>,
})
