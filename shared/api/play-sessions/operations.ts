import { operation, rest } from '../operation/operation.ts'
import { SessionCodec, SessionListResponseCodec, SessionPlatformCodec } from './records.ts'

const GAME = 'profiling/namespaces/{namespace}/games/{gameId}'
const SESSIONS = `${GAME}/versions/{gameVersionId}/sessions`

export interface SessionFilter {
  limit?: number
  offset?: number
  playtestId?: string
  buildId?: string
  userId?: string
  search?: string
  startTime?: string
  endTime?: string
}

export const fetchSessionList = operation(`GET ${SESSIONS}`, SessionListResponseCodec, {
  query: rest<SessionFilter>(),
})

export const fetchSession = operation(`GET ${SESSIONS}/{sessionId}`, SessionCodec)

export const fetchSessionPlatform = operation(`GET ${GAME}/sessions/filter`, SessionPlatformCodec, {
  query: rest<SessionFilter>(),
})

export const fetchPlaytestSessionList = operation(`GET ${GAME}/sessions`, SessionListResponseCodec, {
  query: rest<SessionFilter>(),
})
