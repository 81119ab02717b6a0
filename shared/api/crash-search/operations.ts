import { operation, rest } from '../operation/operation.ts'
import { SearchResultListResponseCodec } from './records.ts'

const NAMESPACE = 'crashreporter/namespaces/{namespace}'

export type GlobalSearch = Record<string, string | number | boolean | string[] | undefined>

export const searchGlobally = operation(`GET ${NAMESPACE}/search`, SearchResultListResponseCodec, {
  query: rest<GlobalSearch>(),
})

export const searchByGameId = operation(
  `GET ${NAMESPACE}/games/{gameId}/search`,
  SearchResultListResponseCodec,
  { query: rest<GlobalSearch>() },
)
