/** The number of feedback entries, crashes and sessions of a playtest. */
import { isLeft, right } from '../../core/result.ts'
import { APIParamCall } from '../../request/api-param-call.ts'
import type { APIAsyncParam, APIParam } from '../../request/api-param.ts'
import type { Fetched } from '../../request/guards.ts'
import { fetchNamespaceEventList } from '../crash-events/operations.ts'
import { fetchFeedbackList } from '../feedback/operations.ts'
import { fetchPlaytestSessionList } from '../play-sessions/operations.ts'

interface PlaytestToCount {
  namespace: string
  gameId: string
  playtestId: string
  startTime?: string
  endTime?: string
}

type Argument = PlaytestToCount & { apiParam: APIParam }

/** Requests a page of one item, because only the total is needed. */
const countWith =
  (fetchList: (argument: Argument & { limit: number; offset: number }) => Promise<Fetched<Counted>>) =>
  async (argument: Argument): Promise<Fetched<number>> => {
    const reply = await fetchList({ ...argument, limit: 1, offset: 0 })
    return isLeft(reply) ? reply : right(reply.right.total_data ?? 0)
  }

interface Counted {
  total_data?: number
}

export const fetchPlaytestTotalIssues = countWith(fetchFeedbackList)
export const fetchPlaytestTotalCrashes = countWith(fetchNamespaceEventList)
export const fetchPlaytestTotalSessions = countWith(fetchPlaytestSessionList)

/** Each total is its own `Result`, so one failure doesn't hide the other totals. */
export async function fetchPlaytestTotalFields({
  apiAsyncParam,
  ...playtest
}: PlaytestToCount & { apiAsyncParam: APIAsyncParam }) {
  const [totalIssues, totalCrashes, totalSessions] = await Promise.all([
    APIParamCall.callWithRetry(apiAsyncParam, fetchPlaytestTotalIssues, playtest),
    APIParamCall.callWithRetry(apiAsyncParam, fetchPlaytestTotalCrashes, playtest),
    APIParamCall.callWithRetry(apiAsyncParam, fetchPlaytestTotalSessions, playtest),
  ])
  return [playtest.playtestId, { totalIssues, totalCrashes, totalSessions }] as const
}
