import { replaceEqualDeep } from '@tanstack/react-query'
import { useState } from 'react'

import { fetchPlaytestReportByTrack } from '../../../shared/api/channel-playtests/operations.ts'
import type { ChannelDetail, PlaytestReport } from '../../../shared/api/channels/records.ts'
import type { Track } from '../../../shared/api/tracks/records.ts'
import { isLeft, right } from '../../../shared/core/result.ts'
import { ExtendedFetchErrorsHelper } from '../../../shared/request/failures.ts'
import { StatusCodes } from '../../../shared/request/status-codes.ts'
import { cachedQuery, repeating, retried } from '../../foundation/backend/backend.ts'
import type { OfGame } from '../../foundation/backend/backend.ts'
import { useMember } from '../../foundation/state/state.ts'

const { matchHTTPError } = ExtendedFetchErrorsHelper

interface Question extends OfGame {
  trackIds: readonly string[]
}

/** Returns the reports that could be read. A track that was never played may have none. */
async function fetchReports({ trackIds, ...game }: Question) {
  const replies = await Promise.all(
    trackIds.map((trackId) => retried(fetchPlaytestReportByTrack)({ ...game, trackId })),
  )
  const reports = replies.flatMap((reply) => (isLeft(reply) ? [] : reply.right))
  const failure = replies.filter(isLeft).find(({ left }) => !matchHTTPError(left, StatusCodes.NOT_FOUND))
  return failure && reports.length === 0 ? failure : right(reports)
}

const useReports = cachedQuery('playtestReports', repeating(fetchReports))

/** Reads the reports again and again, since games send some crashes only at their next start. */
const ASK_AGAIN_MS = 30_000

const none: readonly PlaytestReport[] = []

/** If a report cannot be read again, its last state is kept for as long as its track exists. */
function useKept(latest: readonly PlaytestReport[], trackIds: readonly string[]): readonly PlaytestReport[] {
  const [kept, setKept] = useState(latest)
  const others = kept.filter(
    ({ id, track_id }) => trackIds.includes(track_id) && latest.every((report) => report.id !== id),
  )
  const all = replaceEqualDeep(kept, [...others, ...latest])
  if (all !== kept) setKept(all)
  return all
}

/** Reads the reports of the playtest's tracks. Makes no request without tracks. */
export function usePlaytestReports({ game_id: gameId }: ChannelDetail, tracks: readonly Track[] | null) {
  const { namespace } = useMember()
  const enabled = Boolean(tracks?.length)
  const trackIds = tracks?.map(({ id }) => id) ?? []
  const question = { namespace, gameId, trackIds, enabled, everyMs: ASK_AGAIN_MS }
  const { data, error, isFetching, refetch } = useReports(question)
  const reports = useKept(data ?? none, trackIds)
  return {
    data: reports,
    isLoading: isFetching && !data,
    /** Null as soon as any report was read. */
    error: data ? null : error,
    readAgain: () => void refetch(),
  }
}
export type PlaytestReports = ReturnType<typeof usePlaytestReports>
