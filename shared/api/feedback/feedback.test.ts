import { expect, test } from 'vitest'

import { addFeedback } from '../../../studio/world/feedback.ts'
import { noTicket, openIssue } from '../../../studio/world/issue-state.ts'
import { addPlaySession } from '../../../studio/world/play-sessions.ts'
import { checkOperations } from '../../../test/operation-cases.ts'
import * as operations from './operations.ts'
import { FeedbackCodec, FeedbackListCodec } from './records.ts'

checkOperations('feedback', operations, ({ world }) => {
  const { namespace } = world
  const comet = world.game('Comet')
  const { row: build } = comet.build()
  const session = addPlaySession(world, build, world.members[0]!, { playtest_id: 'friday' })
  const files = [{ filepath: 'ship.png', content_type: 'image/png', content: 'picture' }]
  const feedback = addFeedback(world, session, { title: 'The ship is stuck', files })
  addFeedback(world, session, { title: 'More ships', type: 'suggestion' })
  const GAME = `/feedback/namespaces/${namespace}/games/${comet.id}`
  const game = { namespace, gameId: comet.id }
  const one = { ...game, feedbackId: feedback.id }
  const changes = [{ id: feedback.id, is_resolved: true }]
  return {
    fetchFeedbackList: {
      with: { ...game, limit: 20, offset: 0, type: 'bug', playtestId: 'friday' },
      asks: `GET ${GAME}/feedbacks?limit=20&offset=0&type=bug&playtestId=friday`,
      reply: { data: [{ id: feedback.id, iam_display_name: 'Ada Brandt', session_user_name: 'ada' }] },
    },
    fetchFeedback: {
      with: { ...one, gameVersionId: build.game_version_id, buildId: build.id, sessionId: session.id },
      asks: `GET ${GAME}/versions/${build.game_version_id}/builds/${build.id}/sessions/${session.id}/feedbacks/${feedback.id}`,
      reply: { title: 'The ship is stuck', files: [{ filepath: 'ship.png' }] },
    },
    updateTicketStatus: {
      with: { ...one, thirdPartyIssueId: '7', status: 'done' },
      asks: `PATCH ${GAME}/feedbacks/${feedback.id}`,
      body: { third_party_issue_id: '7', status: { resolution: 'done' } },
      after: () => expect(feedback.status.is_resolved).toBe(true),
    },
    updateBulkTicketStatus: {
      with: { ...game, feedbacks: changes },
      asks: `PATCH ${GAME}/feedbacks/status`,
      body: changes,
      after: () => expect(feedback.status.is_resolved).toBe(true),
    },
    linkTicketToFeedback: {
      with: {
        ...one,
        ticket: { id: '7', key: 'GAME-7', url: 'https://t.example/7' },
        platformId: 'jiraserver',
      },
      asks: `PATCH ${GAME}/feedbacks/${feedback.id}`,
      body: {
        third_party_issue_id: '7',
        third_party_issue_key: 'GAME-7',
        third_party_issue_url: 'https://t.example/7',
        third_party_platform_name: 'jiraserver',
      },
      after: () => expect(feedback.third_party_issue_key).toBe('GAME-7'),
    },
  }
})

test('a feedback record needs its files, and a list item needs its reporter', () => {
  const texts =
    'build_id created_at description game_id game_version_id id session_id title type updated_at ' +
    'third_party_issue_id third_party_issue_key third_party_issue_url third_party_platform_name'
  const feedback = {
    ...Object.fromEntries(texts.split(' ').map((name) => [name, ''])),
    engine_id: 1,
    platform_id: 1,
    third_party_issue_status: noTicket().third_party_issue_status,
    status: openIssue(),
  }
  const inFull = { ...feedback, third_party_project_name: '' }
  expect(FeedbackListCodec.is({ ...feedback, iam_display_name: '', iam_user_id: '' })).toBe(true)
  expect(FeedbackListCodec.is(feedback)).toBe(false)
  expect(FeedbackCodec.is({ ...inFull, files: [] })).toBe(true)
  expect(FeedbackCodec.is(inFull)).toBe(false)
})
