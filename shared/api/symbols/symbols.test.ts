/*
 * Checks both symbol lookups against one build of a game, then the exact spelling of a reply
 * field.
 */
import { expect, test } from 'vitest'

import { checkOperations } from '../../../test/operation-cases.ts'
import * as operations from './operations.ts'
import { SymbolDownloadUrlCodec } from './records.ts'

checkOperations('symbols', operations, ({ world, storage }) => {
  const { namespace } = world
  const comet = world.game('Comet')
  const { id: buildId, row } = comet.build()
  const of = { namespace, gameId: comet.id, gameVersionId: row.game_version_id, buildId }
  const BUILD = `/symbol/v2/namespaces/${namespace}/games/${comet.id}/versions/${row.game_version_id}/builds/${buildId}`
  // The first lookup finds this file by the build's id. Nothing is stored in the Breakpad format,
  // so the second one replies with an empty `URLs` list.
  storage.put(`symbols/${buildId}/symbols.zip`, 'symbols')
  return {
    fetchSymbolDownloadUrl: {
      with: of,
      asks: `GET ${BUILD}/downloadurl`,
      ignoresCallerSignal: true,
      reply: { URLs: [expect.stringContaining('symbols.zip') as string] },
    },
    fetchSymbolBreakpadDownloadUrl: {
      with: of,
      asks: `GET ${BUILD}/breakpad/download`,
      ignoresCallerSignal: true,
      reply: { URLs: [] },
    },
  }
})

test('the field is spelled `URLs`, not `urls`', () => {
  // An empty list is a valid value, so only the case of the key can fail here.
  expect(SymbolDownloadUrlCodec.is({ urls: [] })).toBe(false)
})
