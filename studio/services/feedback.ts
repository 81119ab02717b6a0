/** Feedback from players about the game, and from members to the maker about the hub. */
import { anyRecord, isRecord, list, record, text } from '../../shared/core/codec.ts'
import { isInTime, sorted } from '../http/filters.ts'
import { reply } from '../http/reply.ts'
import { bodyOf, existing, onlyFor, cutPage, defineService } from '../http/service.ts'
import type { Call } from '../http/service.ts'
import { feedbackOf } from '../world/feedback.ts'
import type { FeedbackRow } from '../world/feedback.ts'
import { contributors } from '../world/roles.ts'
import { perWorld } from '../world/world.ts'
import { gameOf } from './named-rows.ts'
import { linkTicket } from './tickets.ts'

/**
 * Serves the feedback that players gave about a game and collects what members write about the
 * hub. Requests about players' feedback first resolve the game and then look only among its rows,
 * so an id from another game is not found. Lists leave out the files; the request for a single
 * feedback puts them into storage and returns addresses for them. Changes of status are made
 * directly on the stored rows.
 */
const ofGame = '/feedback/namespaces/{namespace}/games/{gameId}'
const one = `${ofGame}/feedbacks/{feedbackId}`
const inFull = `${ofGame}/versions/{versionId}/builds/{buildId}/sessions/{sessionId}/feedbacks/{feedbackId}`

type GameCall = Call<'namespace' | 'gameId'>

/** The feedback that members have sent about the hub. */
export const hubFeedbackOf = perWorld((): { display_name: string; email: string; message: string }[] => [])

export const feedback = defineService('feedback', {
  [`GET ${ofGame}/feedbacks`]: (call) => {
    // Filtering comes before sorting and paging, so pages are cut from the matching rows alone.
    const rows = feedbackOfGame(call).filter((row) => isAskedFor(row, call.query))
    // toReversed makes a copy, so the stored order stays as it is. The member's name is then
    // looked up just for the rows of the page.
    const { data, ...rest } = cutPage(call, sorted(rows.toReversed(), call.query['sortBy']))
    return { data: data.map((row) => listed(call, row)), ...rest }
  },
  [`GET ${inFull}`]: (call) => {
    const { files, ...row } = rowOf(call, call.path.feedbackId)
    return { ...row, files: files.map((file) => sentFile(call, row.id, file)) }
  },
  [`PATCH ${ofGame}/feedbacks/status`]: onlyFor(contributors, (call) => {
    const changes = bodyOf(call, list(anyRecord))
    // Every row is looked up before the first change, so an unknown id cannot leave the request
    // half done. Either key may carry the id; if both are sent, id wins. The rows keep the order
    // of the changes, which the loop below relies on.
    const rows = changes.map(({ feedback_id, id = feedback_id }) => rowOf(call, String(id)))
    for (const [at, { is_resolved, is_snoozed }] of changes.entries()) {
      const { status } = rows[at]!
      // A flag that is missing or not a boolean leaves the stored value alone. Sending just
      // is_snoozed does not touch is_resolved.
      if (typeof is_resolved === 'boolean') status.is_resolved = is_resolved
      if (typeof is_snoozed === 'boolean') status.is_snoozed = is_snoozed
    }
  }),
  [`PATCH ${one}`]: onlyFor(contributors, (call) => {
    const row = rowOf(call, call.path.feedbackId)
    const { body } = call
    // This address serves two purposes: a body without a status is a request to link a ticket.
    if (!isRecord(body) || !('status' in body)) return linkTicket(call, row)
    const { status } = bodyOf(call, record({ status: record({ resolution: text }) }))
    // Snoozing is independent of this and keeps its value.
    row.status.is_resolved = status.resolution !== ''
  }),

  'POST /notification/namespaces/{namespace}/feedback': (call) => {
    hubFeedbackOf(call.world).push(bodyOf(call, record({ display_name: text, email: text, message: text })))
    return reply(200)
  },
})

function feedbackOfGame(call: GameCall): FeedbackRow[] {
  const { id } = gameOf(call)
  return feedbackOf(call.world).filter(({ game_id }) => game_id === id)
}

const rowOf = (call: GameCall, feedbackId: string): FeedbackRow =>
  existing(
    feedbackOfGame(call).find(({ id }) => id === feedbackId),
    'feedback',
  )

function isAskedFor({ status, ...row }: FeedbackRow, query: Call['query']): boolean {
  // A parameter that is missing or empty does not filter.
  const is = (value: string | undefined, wanted: string | undefined) => !wanted || value === wanted
  // Resolved takes precedence: a row that is both resolved and snoozed counts as resolved, and
  // asking for snoozed rows does not return it.
  const state = status.is_resolved ? 'resolved' : status.is_snoozed ? 'snoozed' : 'active'
  return (
    is(row.type, query['type']) &&
    is(row.playtest_id, query['playtestId']) &&
    is(String(row.platform_id), query['platformId']) &&
    is(row.user_id, query['userId']) &&
    (query['status'] === 'all' || is(state, query['status'])) &&
    isInTime(row.created_at, query)
  )
}

function listed({ world }: GameCall, feedback: FeedbackRow) {
  // Takes out the files and sends user_id under the name iam_user_id instead.
  const { files: _, user_id, ...row } = feedback
  const member = world.members.find(({ userId }) => userId === user_id)
  return { ...row, iam_user_id: user_id, iam_display_name: member?.displayName ?? '' }
}

function sentFile(
  { studio: { storage } }: GameCall,
  feedbackId: string,
  { content, ...file }: FeedbackRow['files'][number],
) {
  // The name depends on the feedback and the file path, so asking again uses the same storage
  // name. The content goes to storage and is left out of the answer.
  const name = `feedback/${feedbackId}/${file.filepath}`
  storage.put(name, content)
  return { ...file, download_url: storage.readAddress(name) }
}
