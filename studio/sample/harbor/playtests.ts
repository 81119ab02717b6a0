/** Playtests in every state: planned, running, repeated every week, completed, and archived. */
import type { Random } from '../../../test/random.ts'
import type { Backend } from '../../http/backend.ts'
import type { ChannelBuilder, GameBuilder, SampleBuild } from '../../world/builders.ts'
import { announcePlaytest } from '../../world/channel-news.ts'
import { addFeedback } from '../../world/feedback.ts'
import type { PlaySessionRow } from '../../world/play-sessions.ts'
import { schedulesOf } from '../../world/playtest-course.ts'
import type { Member, PlaytestRow } from '../../world/rows.ts'
import { findNextTime } from '../../world/schedule-times.ts'
import type { World } from '../../world/world.ts'
import { crashEvent } from './crashes.ts'
import { playOnce } from './sessions.ts'

/**
 * Creates the playtests of the harbor game from plans that give their start in days from now.
 * makePlaytest turns a plan into a channel with times, a schedule unless it is quick, and tracks
 * unless it is still open. fillPlaytests runs it for the table, then fillReport adds one completed
 * evening with sessions, crashes and feedback, and repeatEveryFriday adds a weekly one. The
 * schedules live in a list of the world, and the weekly playtest changes the entry that was pushed
 * last.
 */
interface Plan {
  name: string
  description: string
  state: PlaytestRow['state']
  /** Days until the start. Negative if it has started. */
  inDays: number
  hours: number
  isPrivate?: boolean
  /** The playtest is started and stopped by hand. */
  isQuick?: boolean
  isArchived?: boolean
}

/**
 * The position of a plan also decides which players are invited and how many, so reordering the
 * table changes the audiences.
 */
const plans: Plan[] = [
  {
    name: 'Sofa co-op 5',
    description: 'Follows two weeks after the fourth evening, with whatever we have learned until then.',
    state: 'open',
    inDays: 14,
    hours: 3.5,
  },
  {
    name: 'Boat handling, round 3',
    description:
      'Is the new rudder too heavy? Sail the ferry from the pier to the lighthouse with a pad, then with the keyboard.',
    state: 'upcoming',
    inDays: 1.2,
    hours: 2,
  },
  {
    name: 'Night ferry, first hour',
    description: 'Can somebody who has never played find the last stop?',
    state: 'in_progress',
    inDays: -0.05,
    hours: 3,
    isPrivate: true,
  },
  {
    name: 'Storm warning',
    description: 'Only for those who get seasick.',
    state: 'upcoming',
    inDays: 5,
    hours: 2,
    isPrivate: true,
    isQuick: true,
  },
  {
    name: 'Dock builders, first impressions',
    description: 'Build a dock, break a dock, name a dock.',
    state: 'completed',
    inDays: -24,
    hours: 2,
    isQuick: true,
  },
  {
    name: 'Lighthouse keeper',
    description: 'One evening at the top of the stairs. Finished; kept for reference.',
    state: 'completed',
    inDays: -90,
    hours: 1.5,
    isArchived: true,
  },
]

interface Scene {
  /** The builds that are played: one for two players, one with low settings. */
  builds: SampleBuild[]
  players: Member[]
  ada: Member
}

export function fillPlaytests(studio: Backend, random: Random, harbor: GameBuilder, scene: Scene): void {
  const { world } = studio
  const { builds, players, ada } = scene
  for (const [at, plan] of plans.entries()) {
    const playtest = makePlaytest(world, harbor, plan, builds.slice(0, 2))
    // Each plan starts one player later and invites four more: the first takes 12 players from
    // position 0, the sixth 32 from position 5. The slice is shorter if there are not enough
    // players.
    const invited = players.slice(at, at + 12 + at * 4)
    playtest.subscribe(...invited)
    // Only a private playtest needs its people admitted in addition to subscribed.
    if (plan.isPrivate) playtest.admit(ada, ...invited)
    playtest.subscribe(ada)
    // A playtest that has begun is announced at its start, and one that lies ahead about 14
    // minutes ago, so no announcement is in the future.
    announcePlaytest(world, playtest.row, { time: world.time(Math.max(0.01, -plan.inDays)) })
  }
  fillReport(studio, random, harbor, scene)
  repeatEveryFriday(world, harbor, ada, builds[0]!)
}

/** The backend copies the builds to the playtest this many days before it starts. */
const SNAPSHOT_DAYS = 2

/**
 * Expects the game's Nightly channel to exist unless the plan is quick. The caller still has to
 * subscribe the players.
 */
function makePlaytest(world: World, harbor: GameBuilder, plan: Plan, builds: SampleBuild[]): ChannelBuilder {
  const { name, description, state, inDays, hours, isPrivate = false, isQuick = false } = plan
  // Created a week before the start, but at least two days ago. A start in 14 days gives 2 days
  // ago, and a start 24 days ago gives 31.
  const playtest = harbor.playtest(name, state, {
    description,
    public: !isPrivate,
    archived: plan.isArchived ?? false,
    created_at: world.time(Math.max(2, 7 - inDays)),
  })
  const isPast = state === 'completed'
  // World time counts backwards, hence the reversed signs. A start 0.05 days ago with 3 hours of
  // play ends at 0.05 - 0.125 = -0.075, which is 1.8 hours from now. A quick playtest has no
  // planned times, and gets a start and an end only once it is completed.
  Object.assign(playtest.row.playtest!, {
    upcoming_time: isQuick ? null : world.time(SNAPSHOT_DAYS - inDays),
    start_time: isQuick && !isPast ? null : world.time(-inDays),
    end_time: isQuick && !isPast ? null : world.time(-inDays - hours / 24),
  })
  if (!isQuick) addSchedule(world, playtest, plan)
  // An open playtest has no copies of the builds yet, so it gets no tracks.
  if (state === 'open') return playtest
  for (const build of builds) {
    // Compares the object itself with the first build, so the rest of the list is labelled as low
    // settings.
    const { row } = playtest.track(build === builds[0] ? 'Two players' : 'Low settings', build)
    row.pre_script = 'echo "Fetching the newest saves"'
    row.post_script = 'echo "Thank you for playing"'
  }
  return playtest
}

function addSchedule(
  world: World,
  { row }: ChannelBuilder,
  { name, description, inDays, hours }: Plan,
): void {
  // The schedule takes its builds from this channel. Without it, reading the id below throws.
  const source = world.channels.find((other) => other.game_id === row.game_id && other.name === 'Nightly')!
  // The start loses its dashes, colons and fraction, as the calendar format wants:
  // 2026-09-04T17:00:00.000Z becomes 20260904T170000Z. COUNT=1 makes it happen once. Lengths are
  // in seconds, so 3.5 hours become 12,600.
  const schedule = {
    dtstart: `DTSTART:${world.time(-inDays).replaceAll(/[-:]|\.\d+/g, '')}`,
    rrule: 'RRULE:FREQ=DAILY;COUNT=1;INTERVAL=1',
    name,
    description,
    id: world.newId('playtest schedule'),
    game_id: row.game_id,
    channel_id: source.id,
    created_by: row.created_by,
    public: row.public,
    build_snapshot_delta_seconds: SNAPSHOT_DAYS * 86_400,
    playtest_duration_seconds: hours * 3600,
    playtest_id: row.id,
  }
  // Appended at the end, where repeatEveryFriday expects to find it. The id on the row links the
  // playtest back to its schedule.
  schedulesOf(world).push(schedule)
  row.schedule_id = schedule.id
}

/** A completed playtest with sessions, crashes and feedback for its report. */
function fillReport(
  studio: Backend,
  random: Random,
  harbor: GameBuilder,
  { builds, players, ada }: Scene,
): void {
  const { world } = studio
  const evening = makePlaytest(
    world,
    harbor,
    {
      name: 'Sofa co-op 4',
      description:
        'Two players, one sofa, the whole harbour. Bring a second pad and somebody who has never played.',
      state: 'completed',
      inDays: -1,
      hours: 3.5,
    },
    builds,
  )
  evening.subscribe(ada, ...players)
  // The evening began a day ago and lasted 3.5 hours, so this is about 6 minutes after its end.
  announcePlaytest(world, evening.row, { time: world.time(0.85) })
  // Sessions start up to 170 minutes into the evening, which has 210.
  const sessions = Array.from({ length: 160 }, () =>
    playOnce(studio, random, {
      build: builds[random.chance(70) ? 0 : 1]!,
      member: random.pick(players),
      time: world.time(1 - random.between(0, 170) / 1440),
      playtest_id: evening.id,
    }),
  )
  // Replaces the lengths from playOnce, which can reach 90 minutes. With at most 35 minutes, a
  // session that starts at minute 170 ends by minute 205, within the evening. This has to precede
  // the crashes, whose times depend on the length.
  for (const session of sessions) session.configurations!.total_seconds = random.between(60, 2100)
  fillEveningCrashes(world, harbor, builds[0]!, sessions)
  fillFeedback(world, sessions)
}

function fillEveningCrashes(
  world: World,
  harbor: GameBuilder,
  build: SampleBuild,
  sessions: PlaySessionRow[],
): void {
  // The numbers say how many sessions end with each crash, 21 in all.
  const causes = {
    'The second player left the ferry while it was docking': 11,
    'Split screen without a second pad': 7,
    'Goat on the rudder': 3,
  }
  let from = 0
  for (const [message, times] of Object.entries(causes)) {
    // The first argument is read before the second one moves the position on, so the slices are 0
    // to 11, 11 to 18 and 18 to 21, and no session crashes twice.
    const events = sessions.slice(from, (from += times)).map((session) => crashEvent(world, session))
    events.sort((a, b) => Date.parse(b.time) - Date.parse(a.time))
    harbor.crash(message, { build, events, type: 'Assert', hasVideo: true })
  }
}

const said = [
  'The second player cannot leave the boat while the first one steers, and neither of us knew why',
  'More storms please',
  'The split line hides the compass on the left half',
  'Docks snap to the wrong side when both players build at the same pier',
  'Lanterns are too dark on the low settings',
  'The pad fell asleep and the game did not pause',
  'We laughed about the goat for ten minutes',
  'Subtitles of player two cover those of player one',
  'The horn is louder than everything else',
  'My passengers got off in the water',
  'Is there a way to throw the rope back?',
  'I did not find the last stop',
]

/** Each text occurs two or three times. */
function fillFeedback(world: World, sessions: PlaySessionRow[]): void {
  // Uses every fourth session. The last one is at position 132, so at least 133 sessions are
  // needed.
  for (let at = 0; at < 34; at++) {
    const session = sessions[at * 4]!
    const title = said[at % said.length]!
    // The different divisors mix the cases: the first feedback is a bug with a description and a
    // file, the second a suggestion with neither.
    const feedback = addFeedback(world, session, {
      title,
      description: at % 3 === 0 ? `${title}. It happened more than once.` : '',
      type: at % 4 === 1 ? 'suggestion' : 'bug',
      created_at: session.session_started_at,
      files:
        at % 5 === 0 ? [{ filepath: 'notes.txt', content_type: 'text/plain', content: `${title}.\n` }] : [],
    })
    // Resolves the feedback at positions 3, 10, 17, 24 and 31.
    feedback.status.is_resolved = at % 7 === 3
  }
}

/** A weekly schedule, with the next playtest that the backend would have created from it. */
function repeatEveryFriday(world: World, harbor: GameBuilder, ada: Member, build: SampleBuild): void {
  // The time zone of the machine that runs the studio, so that five o'clock is meant in local
  // time.
  const zone = Intl.DateTimeFormat().resolvedOptions().timeZone
  const lines = { dtstart: `DTSTART;TZID=${zone}:20260904T170000`, rrule: 'RRULE:FREQ=WEEKLY;BYDAY=FR' }
  // Converts the distance to the next Friday into days, the unit of a plan.
  const inDays = (findNextTime(lines, world.clock.now())!.getTime() - world.clock.now()) / 86_400_000
  // More than two days ahead, the builds have not been copied yet and the playtest is open without
  // tracks. From then on it is upcoming and has its build.
  const plan: Plan = {
    name: 'Friday on the ferry',
    description: 'The newest build, every week at five.',
    state: inDays > SNAPSHOT_DAYS ? 'open' : 'upcoming',
    inDays,
    hours: 2,
  }
  const next = makePlaytest(world, harbor, plan, [build])
  // makePlaytest has just pushed a schedule that happens once; this turns it into the weekly one.
  // Nothing may add another schedule in between.
  Object.assign(schedulesOf(world).at(-1)!, lines)
  next.subscribe(ada)
}
