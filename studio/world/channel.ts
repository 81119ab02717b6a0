/** Creates a game's channels and their tracks. */
import type { ChannelBuilder, TrackBuilder } from './builders.ts'
import { inviteToChannel, tellToUninstall } from './channel-news.ts'
import { platformOf } from './platforms.ts'
import type { ChannelRow, Game, Group, PlaytestRow, Track } from './rows.ts'
import type { World } from './world.ts'

/** The creator is the first member of the game's studio. */
function makerOf(world: World, { organization_id }: Game): string {
  // Goes from the game to its studio by id, then to the first member in `world.members` with the
  // studio's namespace. A studio without members gives an empty creator instead of an error.
  const studio = world.organizations.find(({ id }) => id === organization_id)
  const maker = world.members.find(({ namespace }) => namespace === studio?.namespace)
  return maker?.userId ?? ''
}

/**
 * Adds the channel to the world at once. `options` are spread last, so they replace any default,
 * even the id.
 */
export function newChannel(
  world: World,
  game: Game,
  name: string,
  options: Partial<ChannelRow> = {},
): ChannelRow {
  const channel: ChannelRow = {
    id: world.newId(`channel ${game.name} ${name}`),
    name,
    description: '',
    type: 'distribution',
    game_id: game.id,
    created_by: makerOf(world, game),
    member_count: 0,
    platforms: [],
    public: true,
    archived: false,
    playtest: null,
    viewers: [],
    groups: [],
    disable_auto_deletion: false,
    schedule_id: null,
    external_share: false,
    is_default: false,
    created_at: world.time(15),
    updated_at: world.time(1),
    deleted_at: null,
    ...options,
  }
  world.channels.push(channel)
  return channel
}

/** Feedback, crashes and sessions refer to a playtest by its own id or by that of its channel. So both are equal. */
export function newPlaytest(world: World, channelId: string, state: PlaytestRow['state']): PlaytestRow {
  // A completed playtest has also started. It was announced and started one day ago and ended
  // twelve hours ago. An upcoming one gets -1 days ago, which is tomorrow, and an open one has no
  // times at all.
  const hasStarted = state === 'in_progress' || state === 'completed'
  return {
    id: channelId,
    state,
    upcoming_time: state === 'open' ? null : world.time(hasStarted ? 1 : -1),
    start_time: hasStarted ? world.time(1) : null,
    end_time: state === 'completed' ? world.time(0.5) : null,
  }
}

/**
 * The methods change the given row and the world's lists directly, so `row` shows each change at
 * once. All but `track` return this same builder for chaining. `track` ends the chain with the
 * builder of the new track.
 */
export function makeChannelBuilder(world: World, channel: ChannelRow): ChannelBuilder {
  const builder: ChannelBuilder = {
    id: channel.id,
    row: channel,
    track(name, ...builds) {
      // The first build decides the platform of the whole track, and a track without builds is for
      // Windows.
      const track = newTrack(world, channel, name, builds[0]?.row.platform_id ?? platformOf('windows').id)
      world.tracks.push(track)
      // Several tracks may share a platform, but the channel lists it once.
      if (!channel.platforms.includes(track.platform_id)) channel.platforms.push(track.platform_id)
      const trackBuilder = makeTrackBuilder(world, track)
      // `add` puts each build in front, so adding A, B, C in turn stores C, B, A with C as the
      // head. Passing the creation time keeps `add` from using the current time.
      for (const build of builds) trackBuilder.add(build, build.row.created_at)
      return trackBuilder
    },
    subscribe(...members) {
      for (const member of members) {
        // The count grows with each added row, without a check for duplicates, so pass a member
        // only once.
        world.subscriptions.push({ channel_id: channel.id, user_id: member.userId })
        channel.member_count++
      }
      return builder
    },
    admit(...viewers) {
      for (const viewer of viewers) {
        // A member is recognised by its `userId`.
        if ('userId' in viewer) channel.viewers.push({ channel_id: channel.id, user_id: viewer.userId })
        else channel.groups.push({ ...viewerGroup(viewer), channel_id: channel.id })
      }
      return builder
    },
    invite(...members) {
      for (const { userId } of members) inviteToChannel(world, channel, userId)
      return builder
    },
    revoke(...members) {
      const userIds = members.map(({ userId }) => userId)
      // Viewers and subscriptions both carry `user_id`, so one test serves both lists.
      const stays = ({ user_id }: { user_id: string }) => !userIds.includes(user_id)
      channel.viewers = channel.viewers.filter(stays)
      // This list covers all channels, so rows of other channels must be kept even for the same
      // members. The filter makes a new array, so read `world.subscriptions` afresh afterwards.
      world.subscriptions = world.subscriptions.filter((row) => row.channel_id !== channel.id || stays(row))
      tellToUninstall(world, channel, userIds)
      return builder
    },
  }
  return builder
}

const viewerGroup = ({ id, member_count }: Group) => ({ group_id: id, member_count })

function newTrack(world: World, channel: ChannelRow, name: string, platformId: number): Track {
  return {
    id: world.newId(`track ${channel.name} ${name}`),
    name,
    game_id: channel.game_id,
    channel_id: channel.id,
    platform_id: platformId,
    launch_argument: '',
    pre_script: '',
    post_script: '',
    builds: [],
    is_default: false,
    created_at: world.time(15),
    updated_at: world.time(1),
    deleted_at: null,
  }
}

function makeTrackBuilder(world: World, track: Track): TrackBuilder {
  const builder: TrackBuilder = {
    id: track.id,
    row: track,
    add(build, time = world.time()) {
      // The head is at index 0, so new builds go to the front.
      track.builds.unshift({ build_id: build.id, track_id: track.id, time })
      return builder
    },
  }
  return builder
}
