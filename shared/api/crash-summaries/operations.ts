import { operation, rest } from '../operation/operation.ts'
import { QueryResultCodec } from '../query-results/records.ts'
import { GameCrashSummaryCodec, NamespaceCrashSummaryCodec, UserCrashSummaryCodec } from './records.ts'
import type { CrashCountInterval } from './records.ts'

const NAMESPACE = 'crashreporter/namespaces/{namespace}'
const GAME = `${NAMESPACE}/games/{gameId}`

export interface GraphFilter {
  playtestId?: string
  /** ISO 8601 in UTC. */
  from?: string
  to?: string
  interval?: CrashCountInterval
}

/** Each row of the result is a time and the number of crashes. */
export const fetchGameCrashGraph = operation(
  'GET graph/namespaces/{namespace}/games/{gameId}/events/graph',
  QueryResultCodec,
  { query: rest<GraphFilter>() },
)

export const fetchNamespaceSummary = operation(`GET ${NAMESPACE}/summary`, NamespaceCrashSummaryCodec)
export const fetchGameSummary = operation(`GET ${GAME}/summary`, GameCrashSummaryCodec)
export const fetchUserCrashSummary = operation(`GET ${GAME}/users/{userId}/summary`, UserCrashSummaryCodec)
