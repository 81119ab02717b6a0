import { anything } from '../../core/codec.ts'
import { operation } from '../operation/operation.ts'
import { GameCodec, GetGameListResponseCodec, NewGameCodec } from './records.ts'
import type { GameSortBy } from './records.ts'

const GAMES = 'profiling/namespaces/{namespace}/games'
const FEEDBACK_GAME = 'feedback/namespaces/{namespace}/games/{gameId}'

export const createGame = operation(`POST ${GAMES}`, NewGameCodec, {
  body: ({ name, gameSetupId }: { name: string; gameSetupId?: string }) => ({
    name,
    game_setup_id: gameSetupId,
  }),
})

export interface GameFilter {
  offset: number
  limit: number
  sortBy?: GameSortBy | ''
  gameName?: string
}

export const fetchGamesList = operation(`GET ${GAMES}`, GetGameListResponseCodec, {
  query: ({ offset, limit, sortBy, gameName }: GameFilter) => ({
    offset,
    limit,
    sortBy: sortBy || undefined,
    gameName: gameName || undefined,
  }),
  headers: 'token only',
})

export const fetchGameById = operation(`GET ${GAMES}/{gameId}`, GameCodec)

export interface TrackerProject {
  projectId?: string
  platformName?: string
}

export const updateGame = operation(`PUT ${GAMES}/{gameId}`, anything, {
  body: ({
    description,
    name,
    projectId,
    platformName,
  }: TrackerProject & { description?: string; name?: string }) => ({
    description,
    name,
    third_party_project_id: projectId,
    third_party_platform_name: platformName,
  }),
})

export const deleteGame = operation(`DELETE ${GAMES}/{gameId}`, anything)

/** The feedback service stores its own link from the game to the tracker project. `updateGame` doesn't change it. */
export const updateThirdPartyGameConfig = operation(`PATCH ${FEEDBACK_GAME}`, anything, {
  body: ({ projectId, platformName, projectName }: TrackerProject & { projectName?: string }) => ({
    third_party_project_id: projectId,
    third_party_platform_name: platformName,
    third_party_project_name: projectName,
  }),
})

export const deleteThirdPartyGameConfig = operation(`DELETE ${FEEDBACK_GAME}`, anything)
