import { expect, test } from 'vitest'

import { addFeedback } from '../../../studio/world/feedback.ts'
import { addPlaySession } from '../../../studio/world/play-sessions.ts'
import { startStudio } from '../../../studio/studio.ts'
import { checkOperations } from '../../../test/operation-cases.ts'
import { isLeft } from '../../core/result.ts'
import { extractServiceErrorCode } from '../../request/backend-error.ts'
import * as operations from './operations.ts'
import { SCHEDULE_EXISTS } from './records.ts'

const newSchedule = {
  name: 'Every Friday',
  description: '',
  public: true,
  dtstart: 'DTSTART:20260306T150000Z',
  rrule: 'RRULE:FREQ=WEEKLY',
  build_snapshot_delta_seconds: 3600,
  playtest_duration_seconds: 7200,
}

checkOperations('channel-playtests', operations, ({ world }) => {
  const { namespace } = world
  const ada = world.members[0]!
  const comet = world.game('Comet')
  const build = comet.build()
  const nightly = comet.channel('Nightly')
  const track = nightly.track('Desktop', build)
  const upcoming = comet.playtest('Friday')
  const running = comet.playtest('Today', 'in_progress')
  const session = addPlaySession(world, build.row, ada, { playtest_id: running.id })
  addFeedback(world, session, { title: 'Stuck' })
  const crash = comet.crash('Access violation', { build, times: 1 })
  const GAME = `/channel/namespaces/${namespace}/games/${comet.id}`
  const game = { namespace, gameId: comet.id }
  const newPlaytest = {
    name: 'Monday',
    description: '',
    game_id: comet.id,
    public: true,
    playtest: { state: 'upcoming' },
  } as const
  const schedule = { ...newSchedule, channel_id: nightly.id }
  const scheduled = { ...schedule, id: 's', game_id: comet.id, created_by: ada.userId }
  return {
    createPlaytestChannel: {
      with: { ...game, channelId: nightly.id, bodyParams: newPlaytest },
      asks: `POST ${GAME}/channels/${nightly.id}/playtests`,
      body: newPlaytest,
      reply: { name: 'Monday', type: 'playtest' },
      mayBeNull: ['upcoming_time', 'start_time', 'end_time'],
      after: () =>
        expect(world.tracks.at(-1)).toMatchObject({ name: 'Desktop', builds: [{ build_id: build.id }] }),
    },
    startPlaytest: {
      with: { ...game, channelId: upcoming.id, bodyParams: { start_time: '2026-03-06T15:00:00Z' } },
      asks: `POST ${GAME}/channels/${upcoming.id}/playtests/start`,
      body: { start_time: '2026-03-06T15:00:00Z' },
      after: () => expect(upcoming.row.playtest?.state).toBe('in_progress'),
    },
    stopPlaytest: {
      with: { ...game, channelId: running.id, bodyParams: { end_time: '2026-03-06T17:00:00Z' } },
      asks: `POST ${GAME}/channels/${running.id}/playtests/stop`,
      body: { end_time: '2026-03-06T17:00:00Z' },
      after: () => expect(running.row.playtest?.state).toBe('completed'),
    },
    fetchChannelParticipantList: {
      with: { ...game, channelId: running.id, offset: 0, limit: 20 },
      asks: `GET ${GAME}/channels/${running.id}/participants?offset=0&limit=20`,
      reply: { data: [{ user_id: ada.userId, sessions: [session.id] }] },
    },
    createScheduledPlaytest: {
      with: { ...game, bodyParams: schedule },
      asks: `POST ${GAME}/playtest-schedules`,
      body: schedule,
      reply: { name: 'Every Friday', created_by: ada.userId },
      after: () => expect(world.channels.at(-1)).toMatchObject({ name: 'Every Friday', type: 'playtest' }),
    },
    fetchScheduledPlaytestDetail: {
      with: { ...game, scheduleId: 's' },
      asks: `GET ${GAME}/playtest-schedules/s`,
      scripted: scheduled,
    },
    deleteScheduledPlaytest: {
      with: { ...game, scheduleId: 's' },
      asks: `DELETE ${GAME}/playtest-schedules/s`,
      scripted: null,
    },
    fetchPlaytestReportByTrack: {
      with: { ...game, trackId: track.id },
      asks: `GET ${GAME}/playtest-reports/${track.id}`,
      reply: { crash_count: 1, feedback_count: 1, session_count: 1, top_issue_id: crash.issueId },
      mayBeNull: ['top_issue_id'],
    },
  }
})

test('a second schedule of the same name is refused, and a deleted schedule is gone', async () => {
  const studio = await startStudio()
  studio.world.member('Ada Brandt', 'admin')
  const comet = studio.world.game('Comet')
  const of = { apiParam: studio.apiParam(), namespace: studio.world.namespace, gameId: comet.id }
  const bodyParams = { ...newSchedule, channel_id: comet.channel('Nightly').id }
  const made = await operations.createScheduledPlaytest({ ...of, bodyParams })
  const again = await operations.createScheduledPlaytest({ ...of, bodyParams })
  expect(isLeft(again) && extractServiceErrorCode(again.left)).toBe(SCHEDULE_EXISTS)
  const one = { ...of, scheduleId: isLeft(made) ? '' : made.right.id }
  expect(await operations.fetchScheduledPlaytestDetail(one)).toEqual(made)
  await operations.deleteScheduledPlaytest(one)
  expect(await operations.fetchScheduledPlaytestDetail(one)).toMatchObject({
    left: { load: { data: { code: 404 } } },
  })
  await studio.stop()
})
