/** The crashes of the last month. Each belongs to a play session. */
import type { Random } from '../../../test/random.ts'
import type { Backend } from '../../http/backend.ts'
import { setTicket } from '../../services/tickets.ts'
import type { GameBuilder, SampleBuild } from '../../world/builders.ts'
import type { PlaySessionRow } from '../../world/play-sessions.ts'
import type { Crash, CrashEventRow, Member } from '../../world/rows.ts'
import { addIssue } from '../../world/tracker.ts'
import type { World } from '../../world/world.ts'
import { causes, stackOf, unityStacks } from './crash-causes.ts'
import type { Cause } from './crash-causes.ts'
import { addRandomHitches, playOnce } from './sessions.ts'

/**
 * Turns the list of causes into crashes of the harbor game, with one play session behind each
 * event. A cause without an origin counts as a crash of the studio's own builds. Sessions come
 * from playOnce, crashEvent derives the event from its session, and decide then changes the
 * status, ticket or comment of a few finished crashes. Since decide picks crashes by position, it
 * depends on the order of the causes.
 */
type Origin = NonNullable<Cause['from']> | 'studio'

export function fillCrashes(
  studio: Backend,
  random: Random,
  harbor: GameBuilder,
  { builds, members }: { builds: Record<Origin, SampleBuild[]>; members: Member[] },
): void {
  const crashes = causes.map((cause) => {
    const from = cause.from ?? 'studio'
    const events = Array.from({ length: cause.times }, () => {
      // World time counts days back from now, so sessions start between 0.1 and about 28 days ago.
      const time = studio.world.time(0.1 + random.next() * 28)
      const build = random.pick(builds[from])
      const session = playOnce(studio, random, { build, member: random.pick(members), time })
      if (random.chance(15)) addRandomHitches(studio, random, build, session)
      return crashEvent(studio.world, session)
    })
    // Newest first. Code that takes the first event as the latest one, such as
    // nameAnOutsidePlayer, relies on this order.
    events.sort((a, b) => Date.parse(b.time) - Date.parse(a.time))
    return harbor.crash(cause.message, { ...detailsOf(cause), build: builds[from][0]!, events })
  })
  decide(studio.world, crashes, builds.studio.at(-1)!)
}

/** The session ends with the crash. */
export function crashEvent(world: World, session: PlaySessionRow): CrashEventRow {
  // The event falls at the session's start plus its length, but not later than now. A session that
  // began 10 minutes ago and lasts 900 seconds would otherwise crash 5 minutes in the future.
  const lastedMs = session.configurations!.total_seconds * 1000
  return {
    id: world.newId('crash event'),
    userId: session.user_id,
    computerName: session.computer_name,
    time: new Date(
      Math.min(world.clock.now(), Date.parse(session.session_started_at) + lastedMs),
    ).toISOString(),
    seen: false,
    comment: '',
    buildId: session.build_id,
    sessionId: session.id,
    ...(session.playtest_id !== undefined && { playtestId: session.playtest_id }),
  }
}

const detailsOf = (cause: Cause): Partial<Crash> => ({
  type: cause.type,
  callstack: stackOf(cause),
  isLive: cause.from === 'live',
  isEditor: cause.from === 'editor',
  hasVideo: cause.from === undefined || cause.from === 'ps5',
  facts: { level: 'Harbor_Night', weather: 'fog', 'frame time': '16 ms', players: '2' },
  ...(cause.from === 'unity' && { unity: unityStacks }),
})

/** Some crashes already have a ticket or another decision by the team. */
function decide(world: World, crashes: Crash[], newest: SampleBuild): void {
  // The names follow the order of the causes: positions 0, 1, 4, 5 and 6. Moving a cause gives its
  // ticket or status to another crash.
  const [hulls, lanterns, , , memory, quests, sofa] = crashes
  setTicket(hulls!.ticket, addIssue(world, 'Hulls are released too early'), 'atlassian', 'Game bugs')
  setTicket(lanterns!.ticket, addIssue(world, 'Lanterns outlive their lights'), 'atlassian', 'Game bugs')
  lanterns!.events[0]!.comment = 'Happens when one walks away from the pier while the ferry docks.'
  const resolved = { is_resolved: true, resolved_on_game_version_id: newest.row.game_version_id }
  // Positions 30 to 33 are resolved too. Object.assign copies the fields, so the crashes do not
  // share one status object.
  for (const crash of [quests, sofa, ...crashes.slice(30, 34)]) Object.assign(crash!.status, resolved)
  // A negative time lies ahead, so the snooze ends in a week.
  Object.assign(memory!.status, { is_snoozed: true, snoozed_until_time: world.time(-7) })
}
