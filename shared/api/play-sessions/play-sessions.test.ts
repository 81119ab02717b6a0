import { expect, test } from 'vitest'

import { addPlaySession } from '../../../studio/world/play-sessions.ts'
import { makeWorld } from '../../../studio/world/make-world.ts'
import { checkOperations } from '../../../test/operation-cases.ts'
import * as operations from './operations.ts'
import { isSessionProfilerExist, SessionCodec } from './records.ts'

checkOperations('play-sessions', operations, ({ world }) => {
  const { namespace } = world
  const comet = world.game('Comet')
  const { row: build } = comet.build()
  const session = addPlaySession(world, build, world.members[0]!)
  addPlaySession(world, build, world.members[0]!, { playtest_id: 'friday' })
  const GAME = `/profiling/namespaces/${namespace}/games/${comet.id}`
  const SESSIONS = `${GAME}/versions/${build.game_version_id}/sessions`
  const game = { namespace, gameId: comet.id }
  return {
    fetchSessionList: {
      with: { ...game, gameVersionId: build.game_version_id, limit: 1, offset: 1 },
      asks: `GET ${SESSIONS}?limit=1&offset=1`,
      reply: { data: [{ id: session.id }], total_data: 2 },
    },
    fetchSession: {
      with: { ...game, gameVersionId: build.game_version_id, sessionId: session.id },
      asks: `GET ${SESSIONS}/${session.id}`,
      reply: { user_name: 'ada', configurations: { fps: 60 } },
      mayLack: ['last_profiler_time', 'external_user_id'],
      mayBeNull: ['configurations'],
    },
    fetchSessionPlatform: {
      with: game,
      asks: `GET ${GAME}/sessions/filter?`,
      reply: { device_names: ['Desktop'], operating_systems: ['Windows'] },
      mayBeNull: ['device_names', 'operating_systems'],
    },
    fetchPlaytestSessionList: {
      with: { ...game, playtestId: 'friday', offset: 0, limit: 1 },
      asks: `GET ${GAME}/sessions?playtestId=friday&offset=0&limit=1`,
      reply: { total_data: 1 },
    },
  }
})

test('a session may lack its configuration, but an incomplete configuration is rejected', () => {
  const world = makeWorld()
  const { configurations, ...session } = addPlaySession(
    world,
    world.game('Comet').build().row,
    world.member('Ada Brandt'),
  )
  expect(SessionCodec.is(session)).toBe(true)
  expect(SessionCodec.is({ ...session, configurations: null })).toBe(true)
  const half = { ...configurations, total_seconds: undefined }
  expect(SessionCodec.is({ ...session, configurations: half })).toBe(false)
})

test('only the exact zero time means that there is no profiler data', () => {
  expect(isSessionProfilerExist('0001-01-01T00:00:00Z')).toBe(false)
  expect(isSessionProfilerExist('0001-01-01T00:00:00.000Z')).toBe(true)
})
