import { expect, test } from 'vitest'

import { gameConfigOf } from '../../../studio/services/config.ts'
import { startStudio } from '../../../studio/studio.ts'
import { addHitch } from '../../../studio/world/hitches.ts'
import { checkOperations } from '../../../test/operation-cases.ts'
import * as operations from './operations.ts'
import { HitchListItemCodec } from './records.ts'

const hitchPolicy = { enable_hitch_reporter: true, hitch_min_fps: 20, hitch_min_duration_ms: 100 }

checkOperations('hitches', operations, ({ world, requests }) => {
  const { namespace } = world
  const comet = world.game('Comet')
  const build = comet.build()
  const hitch = addHitch(world, comet.id, build.row, { level_name: 'Asteroid belt' })
  addHitch(world, comet.id, build.row, { bottleneck: 'GameThread', min_fps: 5 })
  Object.assign(gameConfigOf(world, comet.id), { namespace: 'a field of a newer backend' })
  const GAME = `/profiling/namespaces/${namespace}/games/${comet.id}`
  const game = { namespace, gameId: comet.id }
  const config = `/config/namespaces/${namespace}/games/${comet.id}/configs`
  return {
    fetchHitchList: {
      with: { ...game, bottleneck: 'GPU', sortBy: 'min_fps:asc', offset: 0, limit: 20 },
      asks: `GET ${GAME}/hitches?bottleneck=GPU&sortBy=min_fps%3Aasc&offset=0&limit=20`,
      reply: { data: [{ id: hitch.id }] },
      mayLack: ['bottleneck', 'fps_snapshot', 'video_download_url', 'video_upload_url', 'updated_at'],
      mayBeNull: ['build_id', 'deleted_at'],
    },
    fetchHitch: {
      with: { ...game, hitchId: hitch.id },
      asks: `GET ${GAME}/hitches/${hitch.id}`,
      reply: { player_x: 120 },
      mayLack: ['bottleneck', 'fps_snapshot', 'created_at', 'updated_at'],
      mayBeNull: ['build_id', 'deleted_at'],
    },
    fetchAggregatedHitches: [
      {
        with: { ...game, level: 'Asteroid belt' },
        asks: `GET ${GAME}/hitches-aggregate?level=Asteroid+belt`,
        reply: { data: [{ level_name: 'Asteroid belt', count: 1, avg_min_fps: 11 }] },
        mayLack: ['affected_user_count'],
      },
      { with: { ...game, level: 'x' }, asks: `GET ${GAME}/hitches-aggregate?level=x`, reply: { data: [] } },
    ],
    fetchHitchSessions: {
      with: { ...game, has_hitch: false, has_crash: false },
      asks: `GET ${GAME}/sessions/hitches?has_hitch=false&has_crash=false`,
      reply: { data: [] },
    },
    createHitchThirdPartyIssue: {
      with: {
        ...game,
        hitchId: hitch.id,
        platformId: 'atlassian',
        issueSummary: 'Slow asteroids',
        issueType: '10004',
        projectId: '10001',
        transitionId: '11',
        attachmentFilenames: [],
      },
      asks: `POST ${GAME}/hitches/${hitch.id}/thirdpartyplatforms/atlassian`,
      body: {
        issue_summary: 'Slow asteroids',
        issue_type: '10004',
        project_id: '10001',
        transition_id: '11',
        attachment_filenames: [],
      },
      reply: { key: 'GAME-1', summary: 'Slow asteroids' },
      mayLack: ['summary', 'url'],
    },
    updateHitchPolicy: {
      with: { ...game, hitchPolicy },
      asks: `GET ${config}`,
      reply: hitchPolicy,
      after: () =>
        expect(requests[1]).toMatchObject({
          method: 'POST',
          path: config,
          body: { ...hitchPolicy, game_id: comet.id, namespace: 'a field of a newer backend' },
        }),
    },
  }
})

test('the hitch policy is not saved when the current configuration can’t be fetched', async () => {
  const studio = await startStudio()
  const game = { namespace: studio.world.namespace, gameId: 'unknown' }
  const result = await operations.updateHitchPolicy({ apiParam: studio.apiParam(), ...game, hitchPolicy })
  await studio.stop()
  expect(result).toMatchObject({ left: { load: { data: { code: 404 } } } })
  expect(studio.requests.map(({ method }) => method)).toEqual(['GET'])
})

test.each([
  ['CPU', false],
  [undefined, true],
])('a hitch in a list with the bottleneck %s is valid: %s', (bottleneck, passes) => {
  const texts = ['id', 'session_id', 'game_id', 'version_id', 'level_name', 'video_key', 'occurred_at']
  const item = {
    ...Object.fromEntries(texts.map((name) => [name, ''])),
    duration_ms: 1,
    avg_fps: 1,
    min_fps: 1,
  }
  expect(HitchListItemCodec.is({ ...item, bottleneck })).toBe(passes)
})
