import { bodyParams, operation, rest } from '../operation/operation.ts'
import { GameSetupCodec, GameSetupsResponseCodec } from './records.ts'
import type { NewGameSetup } from './records.ts'

const SETUPS = 'profiling/namespaces/{namespace}/game-setups'

export interface SetupFilter {
  inProgress?: boolean | null
  limit?: number | null
  offset?: number | null
}

export const fetchGameSetups = operation(`GET ${SETUPS}`, GameSetupsResponseCodec, {
  query: ({ queryParams = {} }: { queryParams?: SetupFilter }) => queryParams,
  nullsInQuery: 'dropped',
})

export const fetchGameSetupById = operation(`GET ${SETUPS}/{gameSetupId}`, GameSetupCodec)

export const fetchGameSetupLatest = operation(`GET ${SETUPS}/latest`, GameSetupCodec, {
  query: rest<object>(),
  nullsInQuery: 'dropped',
})

export const createGameSetup = operation(`POST ${SETUPS}`, GameSetupCodec, {
  body: bodyParams<NewGameSetup>,
})
