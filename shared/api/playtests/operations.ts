import { operation, unread } from '../operation/operation.ts'
import { GetPlaytestListResponseCodec, PlaytestCodec } from './records.ts'
import type { PlaytestCreationPayload } from './records.ts'

const PLAYTESTS = 'playtest/namespaces/{namespace}/games/{gameId}/playtests'
const PLAYTEST = `${PLAYTESTS}/{playtestId}`

export interface PlaytestFilter {
  buildId?: string
  name?: string
  /** False does not filter: it lists all playtests, like a missing value. */
  started?: boolean
  sortBy?: string
  limit?: number
  offset?: number
}

export const fetchPlaytestList = operation(`GET ${PLAYTESTS}`, GetPlaytestListResponseCodec, {
  query: ({ buildId, name, started, sortBy, limit, offset }: PlaytestFilter) => ({
    build_id: buildId,
    name,
    started: started ? true : undefined,
    sortBy,
    limit,
    offset,
  }),
  headers: 'token only',
})

export const fetchPlaytestDetail = operation(`GET ${PLAYTEST}`, PlaytestCodec)

export interface PlaytestToSave {
  playtestPayload: PlaytestCreationPayload
}

export const createPlaytest = operation(`POST ${PLAYTESTS}`, PlaytestCodec, {
  body: ({ playtestPayload }: PlaytestToSave) => playtestPayload,
})
export const updatePlaytest = operation(`PUT ${PLAYTEST}`, unread, {
  body: ({ playtestPayload }: PlaytestToSave) => playtestPayload,
})

export const startPlaytest = operation(`POST ${PLAYTEST}/start`, unread)
export const stopPlaytest = operation(`POST ${PLAYTEST}/stop`, unread)
export const deletePlaytest = operation(`DELETE ${PLAYTEST}`, unread)
