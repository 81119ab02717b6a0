/** The play sessions of each game. */
import { contains, isInTime } from '../http/filters.ts'
import { existing, cutPage, defineService } from '../http/service.ts'
import type { Call } from '../http/service.ts'
import { playSessionsOf } from '../world/play-sessions.ts'
import type { PlaySessionRow } from '../world/play-sessions.ts'
import { gameOf, versionOf } from './named-rows.ts'

const ofGame = '/profiling/namespaces/{namespace}/games/{gameId}'
const ofVersion = `${ofGame}/versions/{versionId}/sessions`

export const playSessions = defineService('play-sessions', {
  [`GET ${ofGame}/sessions`]: (call) => cutPage(call, sessionsOfGame(call)),
  [`GET ${ofGame}/sessions/filter`]: (call) => {
    const sessions = sessionsOfGame(call)
    // Collects each name once, in the order of the sessions. With no sessions the result is null
    // and not an empty list. The request's own filters already apply, so the choices shrink with
    // them.
    const namesOf = (field: 'device_name' | 'operating_system') =>
      sessions.length > 0 ? [...new Set(sessions.map((session) => session[field]))] : null
    return { device_names: namesOf('device_name'), operating_systems: namesOf('operating_system') }
  },
  [`GET ${ofVersion}`]: (call) => cutPage(call, sessionsOfVersion(call)),
  [`GET ${ofVersion}/{sessionId}`]: findPlaySession,
})

/** Newest first. */
function sessionsOfGame(call: Call<'namespace' | 'gameId'>): PlaySessionRow[] {
  const { world, query } = call
  const game = gameOf(call)
  // Sessions are matched to a game through the ids of its versions, so a game without versions has
  // no sessions.
  const versions = world.versions.filter(({ game_id }) => game_id === game.id).map(({ id }) => id)
  // Filters combine, and an absent or empty id does not restrict. The search text is compared with
  // computer and user name joined by a space. Reversing gives the newest first only if the stored
  // rows run from old to new; toReversed works on a copy and leaves them alone.
  return playSessionsOf(world)
    .filter(
      (session) =>
        versions.includes(session.game_version_id) &&
        (!query['playtestId'] || session.playtest_id === query['playtestId']) &&
        (!query['buildId'] || session.build_id === query['buildId']) &&
        (!query['userId'] || session.user_id === query['userId']) &&
        contains(`${session.computer_name} ${session.user_name}`, query['search']) &&
        isInTime(session.session_started_at, query),
    )
    .toReversed()
}

function sessionsOfVersion(call: Call<'namespace' | 'gameId' | 'versionId'>): PlaySessionRow[] {
  // Refuses a version that is not in the path's game before the sessions are read.
  const { id } = versionOf(call)
  return sessionsOfGame(call).filter(({ game_version_id }) => game_version_id === id)
}

/**
 * Builds on the lists above, so a session must belong to the path's game and version. The query's
 * filters count here too: a userId of somebody else hides an existing session.
 */
export function findPlaySession(
  call: Call<'namespace' | 'gameId' | 'versionId' | 'sessionId'>,
): PlaySessionRow {
  return existing(
    sessionsOfVersion(call).find(({ id }) => id === call.path.sessionId),
    'session',
  )
}
