/** The play sessions of the last two weeks, with the players' machines and the drops of the frame rate. */
import { clip } from '../../content/clip.ts'
import type { Backend } from '../../http/backend.ts'
import type { Random } from '../../../test/random.ts'
import type { SampleBuild } from '../../world/builders.ts'
import { addHitch } from '../../world/hitches.ts'
import { addPlaySession } from '../../world/play-sessions.ts'
import type { PlaySessionRow } from '../../world/play-sessions.ts'
import type { Member } from '../../world/rows.ts'

/**
 * Creates play sessions with random machines and lengths, and adds hitches to some of them.
 * playOnce makes a single session and is also used for crashes and playtests, while fillSessions
 * makes the general ones and stores the video clip. addRandomHitches reads the start and length of
 * a session to place its hitches, so the length has to be set before. All choices come from the
 * generator that the caller passes in.
 */
const machines = [
  { gpu: 'Halden G40, 12 GB', gpu_driver: '560.94', cpu: '16-core desktop processor', memory: 65_536 },
  { gpu: 'Halden G20, 8 GB', gpu_driver: '560.81', cpu: '8-core desktop processor', memory: 32_768 },
  { gpu: 'Vertex RX 70, 16 GB', gpu_driver: '24.9.1', cpu: '12-core desktop processor', memory: 32_768 },
  { gpu: 'Integrated graphics', gpu_driver: '31.0.101', cpu: '6-core laptop processor', memory: 16_384 },
]

const levels = [
  'Harbor_Night',
  'Old_Town',
  'Lighthouse_Stairs',
  'Ferry_Deck',
  'Fish_Market',
  'Winter_Fair',
  '',
]

/** The thread times for each thread that can be the bottleneck. */
const bottlenecks = [
  { bottleneck: 'GameThread', game_thread_ms: 88.6, render_thread_ms: 21.3, gpu_ms: 17.8 },
  { bottleneck: 'RenderThread', game_thread_ms: 14.2, render_thread_ms: 63.9, gpu_ms: 22.1 },
  { bottleneck: 'GPU', game_thread_ms: 12.7, render_thread_ms: 18.4, gpu_ms: 71.5 },
  { bottleneck: undefined, game_thread_ms: 36.2, render_thread_ms: 35.1, gpu_ms: 34.8 },
] as const

/**
 * One stored file serves all hitches. Only fillSessions puts it into the storage.
 */
const CLIP = 'clips/harbor.webm'

export function playOnce(
  { world }: Backend,
  random: Random,
  {
    build,
    member,
    time,
    ...more
  }: { build: SampleBuild; member: Member; time: string; playtest_id?: string },
): PlaySessionRow {
  // The remaining fields can hold a playtest id. If the caller gives none, the key is absent.
  const session = addPlaySession(world, build.row, member, {
    ...random.pick(machines),
    ...more,
    session_started_at: time,
  })
  // Between 4 and 90 minutes. Callers may replace it, but have to do so before anything is derived
  // from the length.
  session.configurations!.total_seconds = random.between(240, 5400)
  return session
}

/** Most sessions are from today, so that the first page contains sessions both with and without problems. */
export function fillSessions(
  studio: Backend,
  random: Random,
  builds: SampleBuild[],
  members: Member[],
): void {
  studio.storage.put(CLIP, clip())
  for (let at = 0; at < 120; at++) {
    // The square packs sessions towards the present: the first starts 0.05 days ago, the one at
    // position 60 about 3.55 days ago, and the last about 13.8 days ago.
    const time = studio.world.time(0.05 + (at / 120) ** 2 * 14)
    const build = random.pick(builds)
    const session = playOnce(studio, random, { build, member: random.pick(members), time })
    if (random.chance(45)) addRandomHitches(studio, random, build, session)
  }
}

/** Adds a few drops of the frame rate to the session. */
export function addRandomHitches(
  studio: Backend,
  random: Random,
  build: SampleBuild,
  session: PlaySessionRow,
): void {
  // The number is drawn once, before the loop, and not again for each round.
  for (let times = random.between(1, 11); times > 0; times--) addRandomHitch(studio, random, build, session)
}

function addRandomHitch(
  { world }: Backend,
  random: Random,
  build: SampleBuild,
  session: PlaySessionRow,
): void {
  // The bottleneck is kept apart from the thread times, because one choice has none.
  const { bottleneck, ...threads } = random.pick(bottlenecks)
  // Counted from the start of the session and limited by its length, so the hitch falls inside it.
  // The session has to last at least 10 seconds.
  const seconds = random.between(10, session.configurations!.total_seconds)
  // Drawn first so that the average below can be put at least 2 frames above it.
  const minFps = random.between(4, 29)
  const at = new Date(Date.parse(session.session_started_at) + seconds * 1000).toISOString()
  const hitch = addHitch(world, build.content.gameId, build.row, {
    ...threads,
    session_id: session.id,
    level_name: random.pick(levels),
    duration_ms: random.between(120, 1300),
    min_fps: minFps,
    avg_fps: minFps + random.between(2, 14),
    player_x: random.between(-2000, 2000) / 2,
    player_y: random.between(-2000, 2000) / 2,
    player_z: random.between(0, 400) / 2,
    video_key: CLIP,
    occurred_at: at,
    created_at: at,
    updated_at: at,
  })
  // Deleting removes the key altogether, which differs from a key whose value is undefined.
  if (bottleneck) hitch.bottleneck = bottleneck
  else delete hitch.bottleneck
}
