import { expect, test } from 'vitest'

import { addFeedback } from '../../../studio/world/feedback.ts'
import { addPlaySession } from '../../../studio/world/play-sessions.ts'
import { playtestsOf } from '../../../studio/services/playtests.ts'
import { startStudio } from '../../../studio/studio.ts'
import { checkOperations } from '../../../test/operation-cases.ts'
import { APIAsyncParam } from '../../request/api-param.ts'
import * as operations from './operations.ts'
import { fetchPlaytestTotalFields } from './totals.ts'

checkOperations('playtests', operations, ({ world }) => {
  const { namespace } = world
  const comet = world.game('Comet')
  const playtestPayload = {
    name: 'Friday',
    description: '',
    builds: [{ id: comet.build().id, pre_script: '', post_script: '' }],
  }
  const playtest = {
    ...playtestPayload,
    id: 'friday',
    game_id: comet.id,
    started: false,
    created_at: world.time(),
    updated_at: world.time(),
    started_at: null,
    stopped_at: null,
    deleted_at: null,
  }
  const running = { ...playtest, id: 'running', started: true }
  playtestsOf(world).push(playtest, running)
  const PLAYTESTS = `/playtest/namespaces/${namespace}/games/${comet.id}/playtests`
  const game = { namespace, gameId: comet.id }
  const one = { ...game, playtestId: 'friday' }
  return {
    fetchPlaytestList: [
      {
        with: { ...game, started: false },
        asks: `GET ${PLAYTESTS}?`,
        headers: 'token only',
        reply: { total_data: 2 },
      },
      {
        with: {
          ...game,
          offset: 0,
          limit: 20,
          sortBy: 'name:asc',
          started: true,
          name: 'fri',
          buildId: 'other',
        },
        asks: `GET ${PLAYTESTS}?build_id=other&name=fri&started=true&sortBy=name%3Aasc&limit=20&offset=0`,
        headers: 'token only',
        reply: { data: [] },
      },
    ],
    fetchPlaytestDetail: {
      with: one,
      asks: `GET ${PLAYTESTS}/friday`,
      reply: { name: 'Friday', started_at: null },
    },
    createPlaytest: {
      with: { ...game, playtestPayload },
      asks: `POST ${PLAYTESTS}`,
      body: playtestPayload,
      reply: { name: 'Friday', started: false },
    },
    updatePlaytest: {
      with: { ...one, playtestPayload: { ...playtestPayload, name: 'Monday' } },
      asks: `PUT ${PLAYTESTS}/friday`,
      body: { ...playtestPayload, name: 'Monday' },
      reply: { status: 200 },
      after: () => expect(playtest.name).toBe('Monday'),
    },
    startPlaytest: {
      with: one,
      asks: `POST ${PLAYTESTS}/friday/start`,
      after: () => expect(playtest.started).toBe(true),
    },
    stopPlaytest: {
      with: { ...one, playtestId: 'running' },
      asks: `POST ${PLAYTESTS}/running/stop`,
      after: () => expect(running.started).toBe(false),
    },
    deletePlaytest: {
      with: one,
      asks: `DELETE ${PLAYTESTS}/friday`,
      after: () => expect(playtestsOf(world)).toEqual([running]),
    },
  }
})

test('when one total of a playtest fails, the others are still returned', async () => {
  const studio = await startStudio()
  const { world } = studio
  const ada = world.member('Ada Brandt', 'admin')
  const comet = world.game('Comet')
  const { row: build } = comet.build()
  const session = addPlaySession(world, build, ada, { playtest_id: 'friday' })
  addPlaySession(world, build, ada)
  addFeedback(world, session, { title: 'Stuck' })
  addFeedback(world, session, { title: 'Stuck again' })
  studio.faults.every('GET /crashreporter/*', { status: 400 })

  const { urls } = studio.apiParam()
  const [playtestId, totals] = await fetchPlaytestTotalFields({
    apiAsyncParam: APIAsyncParam.provideBaseUrlAndSession({ urls, session: studio.signIn(ada) }),
    namespace: world.namespace,
    gameId: comet.id,
    playtestId: 'friday',
  })
  await studio.stop()
  expect(playtestId).toBe('friday')
  expect(totals).toMatchObject({
    totalIssues: { right: 2 },
    totalCrashes: { left: { load: { data: { code: 400 } } } },
    totalSessions: { right: 1 },
  })
})
