/*
 * Defines the two lookups of download addresses for one build's symbols; both share the path
 * prefix and the reply codec, and neither follows the caller's signal.
 */
import { operation } from '../operation/operation.ts'
import { SymbolDownloadUrlCodec } from './records.ts'

const BUILD = 'symbol/v2/namespaces/{namespace}/games/{gameId}/versions/{gameVersionId}/builds/{buildId}'

export const fetchSymbolDownloadUrl = operation(`GET ${BUILD}/downloadurl`, SymbolDownloadUrlCodec, {
  signal: 'none',
})

/** Like `fetchSymbolDownloadUrl`, but for symbols in the Breakpad format. */
export const fetchSymbolBreakpadDownloadUrl = operation(
  `GET ${BUILD}/breakpad/download`,
  SymbolDownloadUrlCodec,
  { signal: 'none' },
)
