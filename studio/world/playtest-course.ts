/** The states of a playtest. One with a schedule changes its state automatically when the time has come. */
import type { ScheduledPlaytest } from '../../shared/api/channels/records.ts'
import { announcePlaytest } from './channel-news.ts'
import { addFeedback } from './feedback.ts'
import { addPlaySession, playSessionsOf } from './play-sessions.ts'
import type { ChannelRow, PlaytestRow } from './rows.ts'
import { perWorld } from './world.ts'
import type { World } from './world.ts'

/**
 * A playtest channel finds its entry here through `schedule_id`. Without an entry,
 * `movePlaytestsOn` leaves the playtest in its state.
 */
export const schedulesOf = perWorld((): ScheduledPlaytest[] => [])

/** Copies the source channel's tracks, with the builds that they have now. */
export function captureTracks(world: World, source: ChannelRow, playtest: ChannelRow): void {
  // These replace the times of the source track, since they are spread after it.
  const times = { created_at: world.time(), updated_at: world.time() }
  // The filter returns a new array, so the tracks pushed below do not lengthen this loop.
  for (const track of world.tracks.filter(({ channel_id }) => channel_id === source.id)) {
    const id = world.newId(`track ${playtest.name} ${track.name}`)
    // The entries are copied, so that they can name the new track while those of the source keep
    // their own `track_id`.
    const builds = track.builds.map((entry) => ({ ...entry, track_id: id }))
    world.tracks.push({ ...track, ...times, id, channel_id: playtest.id, builds })
  }
}

const said = [
  'The gulls are too loud',
  'I did not see that the ferry was leaving',
  'More of this, please',
  'The rope went through the pier',
  'I would pay for the lighthouse',
]

/** Each follower sends feedback, as if the game had asked for it at the end. */
function sendFeedback(world: World, channel: ChannelRow): void {
  // Followers who already have a session in this playtest are left out below, so they get no
  // second one here.
  const sessions = playSessionsOf(world).filter(({ playtest_id }) => playtest_id === channel.id)
  const played = new Set(sessions.map(({ user_id }) => user_id))
  // The build is the first entry of the channel's first track. Without a track or an entry it
  // stays undefined, and nobody sends feedback.
  const [head] = world.tracks.find(({ channel_id }) => channel_id === channel.id)?.builds ?? []
  const build = world.builds.find(({ id }) => id === head?.build_id)
  const followers = world.subscriptions.filter(({ channel_id }) => channel_id === channel.id)
  for (const [at, { user_id }] of followers.entries()) {
    const member = world.members.find(({ userId }) => userId === user_id)
    if (!build || !member || played.has(user_id)) continue
    const session = addPlaySession(world, build, member, {
      playtest_id: channel.id,
      session_started_at: channel.playtest?.start_time ?? world.time(),
    })
    // The position counts skipped followers too. The texts repeat after five: the sixth follower
    // has position 5, and 5 % 5 is 0, the first text.
    addFeedback(world, session, { title: said[at % said.length]! })
  }
}

/**
 * The channel must have a playtest. The changes are written first, so that the feedback and the
 * announcement work with a channel that is already in its new state.
 */
export function enterState(world: World, channel: ChannelRow, changes: Partial<PlaytestRow>): void {
  Object.assign(channel.playtest!, changes)
  if (changes.state === 'completed') sendFeedback(world, channel)
  announcePlaytest(world, channel)
}

/**
 * For each state, the field with the time at which it ends and the state that follows. The null of
 * `completed` ends the loop in `movePlaytestsOn`.
 */
const nextStates = {
  open: { at: 'upcoming_time', state: 'upcoming' },
  upcoming: { at: 'start_time', state: 'in_progress' },
  in_progress: { at: 'end_time', state: 'completed' },
  completed: null,
} as const

/** Brings all playtests up to date. Called before each read, and passes through every state since the last call. */
export function movePlaytestsOn(world: World): void {
  for (const channel of world.channels) {
    const schedule = schedulesOf(world).find(({ id }) => id === channel.schedule_id)
    // Each round reads the state that `enterState` has just written. If the upcoming and start
    // times have passed but the end time has not, an open playtest goes through `upcoming` to
    // `in_progress` and stops there.
    for (let next = schedule && nextOf(channel); next; next = nextOf(channel)) {
      const time = channel.playtest?.[next.at]
      // A missing time holds the playtest in its state. A time that is exactly now counts as
      // reached.
      if (!time || Date.parse(time) > world.clock.now()) break
      const source = world.channels.find(({ id }) => id === schedule?.channel_id)
      // The tracks are copied before the state changes, so they exist when the playtest is
      // announced. If the source channel is gone, the playtest moves on without them.
      if (next.state === 'upcoming' && source) captureTracks(world, source, channel)
      enterState(world, channel, { state: next.state })
    }
  }
}

const nextOf = ({ playtest }: ChannelRow) => playtest && nextStates[playtest.state]
