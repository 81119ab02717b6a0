import { fetchFeedback, fetchFeedbackList } from '../../../shared/api/feedback/operations.ts'
import type { Feedback, FeedbackListItem } from '../../../shared/api/feedback/records.ts'
import { gatherPages, noMorePages } from './gather.ts'
import { gameProperty, hubTool, textProperty, timeWindow } from './tool.ts'
import type { ToolCall } from './tool.ts'

/** The hub has no page for feedback yet, so the link opens the studio's web console. */
const urlOf = ({ hub }: Pick<ToolCall, 'hub'>, gameId: string, feedback: Feedback | FeedbackListItem) =>
  [
    `${hub.appVars.vars.NIMBREL_BASE_URL}/admin/games/${gameId}`,
    `version/${feedback.game_version_id}`,
    `builds/${feedback.build_id}`,
    `sessions/${feedback.session_id}`,
    `issues/${feedback.id}`,
  ].join('/')

const describeFeedback = (
  call: Pick<ToolCall, 'hub'>,
  gameId: string,
  feedback: Feedback | FeedbackListItem,
) => ({
  build_id: feedback.build_id,
  created_at: feedback.created_at,
  description: feedback.description,
  engine_id: feedback.engine_id,
  id: feedback.id,
  platform_id: feedback.platform_id,
  session_id: feedback.session_id,
  game_version_id: feedback.game_version_id,
  game_version_name: feedback.game_version_name,
  status: feedback.status,
  title: feedback.title,
  updated_at: feedback.updated_at,
  session_user_name: feedback.session_user_name,
  session_computer_name: feedback.session_computer_name,
  feedback_url: urlOf(call, gameId, feedback),
})

export const GetAllFeedbackListToolDescription = hubTool({
  name: 'get_all_feedback_list',
  description:
    'Get aggregated user-submitted feedback issues: titles, descriptions, status, affected users, platform info. This is for manually submitted feedback, NOT crash reports. Max 3-month timespan; use multiple calls for longer periods. Always inform user of time range.',
  properties: {
    ...gameProperty,
    platform_id: textProperty('Platform filter'),
    ...timeWindow,
    status: textProperty("Status filter: 'all', 'active', 'resolved', 'snoozed'"),
    user_id: textProperty('Filter feedback by specific user ID'),
  },
  required: ['game_id', 'start_time', 'end_time'],
  async run({ input, ...call }) {
    const { ask, namespace } = call
    const gameId = input.game_id
    const filter = {
      platformId: input.platform_id,
      status: input.status || 'all',
      sortBy: 'crashes:desc',
      startTime: input.start_time,
      endTime: input.end_time,
      userId: input.user_id,
    }
    const feedback = await gatherPages((page) =>
      ask(fetchFeedbackList, { namespace, gameId, ...page, ...filter }).catch(noMorePages),
    )
    return feedback.map((row) => describeFeedback(call, gameId, row))
  },
})

export const GetFeedbackDetailToolDescription = hubTool({
  name: 'get_feedback_detail',
  description:
    'Get specific user-submitted feedback issue details: title, description, status, user information, session data, build info. This is for manually submitted feedback, NOT crash reports.',
  properties: {
    ...gameProperty,
    feedback_id: textProperty('Feedback ID'),
    session_id: textProperty('Session ID'),
    build_id: textProperty('Build ID'),
    version_id: textProperty('Version ID'),
  },
  required: ['game_id', 'build_id', 'version_id', 'feedback_id', 'session_id'],
  async run({ input, ...call }) {
    const { ask, namespace } = call
    const gameId = input.game_id
    const feedback = await ask(fetchFeedback, {
      namespace,
      gameId,
      gameVersionId: input.version_id,
      buildId: input.build_id,
      sessionId: input.session_id,
      feedbackId: input.feedback_id,
    })
    return describeFeedback(call, gameId, feedback)
  },
})
