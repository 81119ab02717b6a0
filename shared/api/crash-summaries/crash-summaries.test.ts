import { expect, test } from 'vitest'

import { checkOperations } from '../../../test/operation-cases.ts'
import { QueryResultCodec } from '../query-results/records.ts'
import * as operations from './operations.ts'
import { GameCrashSummaryCodec, NamespaceCrashSummaryCodec } from './records.ts'

checkOperations('crash-summaries', operations, ({ world }) => {
  const { namespace } = world
  const { userId } = world.members[0]!
  const comet = world.game('Comet')
  const build = comet.build()
  const event = { id: 'e', userId, buildId: build.id, computerName: 'PC', seen: false, comment: '' }
  const times = ['2026-03-04T10:20:30.000Z', '2026-03-04T10:02:00.000Z', '2026-03-03T09:00:00.000Z']
  comet.crash('Access violation', { build, events: times.map((time) => ({ ...event, time })) })
  const GAME = `/crashreporter/namespaces/${namespace}/games/${comet.id}`
  const GRAPH = `/graph/namespaces/${namespace}/games/${comet.id}/events/graph`
  const game = { namespace, gameId: comet.id }
  return {
    fetchGameCrashGraph: [
      {
        with: { ...game, from: '2026-03-04T00:00:00.000Z', interval: 'hour' },
        asks: `GET ${GRAPH}?from=2026-03-04T00%3A00%3A00.000Z&interval=hour`,
        reply: { result: { values: [['2026-03-04T10:00:00Z', 2]] } },
      },
      {
        with: { ...game, playtestId: 'x' },
        asks: `GET ${GRAPH}?playtestId=x`,
        reply: { result: { values: null } },
      },
      {
        with: { ...game, interval: 'quarter' },
        asks: `GET ${GRAPH}?interval=quarter`,
        reply: { result: { values: [['2026-01-01T00:00:00.000Z', 3]] } },
      },
    ],
    fetchNamespaceSummary: {
      with: { namespace },
      asks: `GET /crashreporter/namespaces/${namespace}/summary`,
      reply: { total_issue: 1, total_crash: 3, game_summary: [{ game_name: 'Comet' }] },
    },
    fetchGameSummary: {
      with: game,
      asks: `GET ${GAME}/summary`,
      reply: { crash: 3, users: 1, platform_summary: [{ platform_name: 'windows', issues: 1 }] },
    },
    fetchUserCrashSummary: {
      with: { ...game, userId },
      asks: `GET ${GAME}/users/${userId}/summary`,
      reply: { total_crash: 3, last_occurrence: times[0] },
    },
  }
})

test('`platform_summary` may be null for a game but not for a namespace', () => {
  const game = { game_id: '', game_name: '', crash: 0, issues: 0, users: 0, platform_summary: null }
  expect(GameCrashSummaryCodec.is(game)).toBe(true)
  const all = { total_issue: 0, total_crash: 0, game_summary: [game], platform_summary: null }
  expect(NamespaceCrashSummaryCodec.is(all)).toBe(false)
})

test.each([
  [null, true],
  [[['2026-01-01', 3, null, true]], true],
  [[[{ count: 3 }]], false],
])('a query result with the rows %j is valid: %s', (values, passes) => {
  const meta = { rowsCount: 0, sql: '', execution_time: '' }
  expect(QueryResultCodec.is({ meta, result: { columns: [], values } })).toBe(passes)
})
