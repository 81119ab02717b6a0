/** Feedback that players have sent from their sessions. */
import type { Feedback } from '../../shared/api/feedback/records.ts'
import { noTicket, openIssue } from './issue-state.ts'
import type { PlaySessionRow } from './play-sessions.ts'
import { perWorld } from './world.ts'
import type { World } from './world.ts'

/**
 * The files are redefined here so that each row holds the text itself.
 */
export interface FeedbackRow extends Omit<Feedback, 'files'> {
  user_id: string
  playtest_id?: string
  /** The attached text files. */
  files: { filepath: string; content_type: string; content: string }[]
}

/** Oldest first. */
export const feedbackOf = perWorld((): FeedbackRow[] => [])

/**
 * Takes the build, version, player and playtest from the session, so the feedback agrees with it.
 * `options` come last and can replace any of these.
 */
export function addFeedback(
  world: World,
  session: PlaySessionRow,
  { title, ...options }: { title: string } & Partial<FeedbackRow>,
): FeedbackRow {
  // A session whose build or version is not in the world still works: the fields derived from them
  // fall back to empty values or 0.
  const build = world.builds.find(({ id }) => id === session.build_id)
  const version = world.versions.find(({ id }) => id === session.game_version_id)
  // The ticket fields are spread into the row itself, whereas a crash keeps them under `ticket`.
  // `playtest_id` is left out entirely when the session has none.
  const feedback: FeedbackRow = {
    id: world.newId(`feedback ${title}`),
    title,
    description: '',
    type: 'bug',
    build_id: session.build_id,
    game_id: version?.game_id ?? '',
    game_version_id: session.game_version_id,
    game_version_name: version?.version_string ?? '',
    engine_id: 1,
    platform_id: build?.platform_id ?? 0,
    session_id: session.id,
    session_user_name: session.user_name,
    session_computer_name: session.computer_name,
    user_id: session.user_id,
    ...(session.playtest_id !== undefined && { playtest_id: session.playtest_id }),
    status: openIssue(),
    ...noTicket(),
    files: [],
    created_at: world.time(),
    updated_at: world.time(),
    ...options,
  }
  // Adding at the end keeps the list oldest first.
  feedbackOf(world).push(feedback)
  return feedback
}
