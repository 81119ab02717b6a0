/** The builders of one game: its versions with their builds, its channels with their tracks, its crashes. */
import type { Channel, Crash, Game, Organization, Playtest, Track, Version } from './rows.ts'
import { makeBuild } from './build.ts'
import type { ChannelBuilder, GameBuilder, TrackBuilder, VersionBuilder } from './builders.ts'
import { noTicket, openIssue } from './issue-state.ts'
import { platformOf } from './platforms.ts'
import type { World } from './world.ts'

export function makeGameBuilder(
  world: World,
  name: string,
  {
    organization = world.organizations[0]!,
    id,
    isDefault = false,
  }: { organization?: Organization; id?: string; isDefault?: boolean } = {},
): GameBuilder {
  const known = world.games.find((game) => game.name === name && game.organization_id === organization.id)
  const row = known ?? newGame(world, { name, organization, id, isDefault })
  if (!known) world.games.push(row)

  const builder: GameBuilder = {
    id: row.id,
    row,
    version: (versionName, options) => makeVersionBuilder(world, row, versionName, options),
    build: (options) => builder.version('1.0').build(options),
    channel: (channelName, options) =>
      makeChannelBuilder(world, newChannel(world, row, channelName, options)),
    playtest(playtestName, state = 'upcoming', options = {}) {
      const channel = builder.channel(playtestName, { type: 'playtest', ...options })
      channel.row.playtest = newPlaytest(world, channel.id, state)
      return channel
    },
    crash(message, { build, times = 1, ...options }) {
      const crash = { ...newCrash(world, row, { message, buildId: build.id, times }), ...options }
      world.crashes.push(crash)
      return crash
    },
  }
  return builder
}

function newGame(
  world: World,
  {
    name,
    organization,
    id,
    isDefault,
  }: { name: string; organization: Organization; id: string | undefined; isDefault: boolean },
): Game {
  return {
    id: id ?? world.newId(`game ${name}`),
    name,
    description: '',
    organization,
    organization_id: organization.id,
    external_game_id: '',
    game_setup_id: null,
    third_party_platform_name: '',
    third_party_project_id: '',
    third_party_project_name: '',
    third_party_resolved_status: null,
    third_party_active_status: null,
    is_default: isDefault,
    created_at: world.time(180),
    updated_at: world.time(30),
    deleted_at: null,
  }
}

function makeVersionBuilder(
  world: World,
  game: Game,
  name: string,
  options: Partial<Version> = {},
): VersionBuilder {
  const known = world.versions.find((row) => row.game_id === game.id && row.version_string === name)
  const row: Version = known ?? {
    id: world.newId(`version ${game.name} ${name}`),
    game_id: game.id,
    version_string: name,
    selected_profile_name: '',
    branch_name: 'main',
    is_default: false,
    created_at: world.time(20),
    updated_at: world.time(2),
    deleted_at: null,
    ...options,
  }
  if (!known) world.versions.push(row)
  return { id: row.id, row, build: (buildOptions) => makeBuild(world, game, row, buildOptions) }
}

function newChannel(world: World, game: Game, name: string, options: Partial<Channel> = {}): Channel {
  const channel: Channel = {
    id: world.newId(`channel ${game.name} ${name}`),
    name,
    description: '',
    type: 'distribution',
    game_id: game.id,
    created_by: world.members[0]?.userId ?? '',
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

/** Feedback, crashes and sessions are asked for by the playtest's id and by its channel's, which are the same. */
function newPlaytest(world: World, channelId: string, state: Playtest['state']): Playtest {
  const hasStarted = state === 'in_progress' || state === 'completed'
  return {
    id: channelId,
    state,
    upcoming_time: state === 'open' ? null : world.time(hasStarted ? 1 : -1),
    start_time: hasStarted ? world.time(1) : null,
    end_time: state === 'completed' ? world.time(0.5) : null,
  }
}

function makeChannelBuilder(world: World, channel: Channel): ChannelBuilder {
  const builder: ChannelBuilder = {
    id: channel.id,
    row: channel,
    track(name, ...builds) {
      const track = newTrack(world, channel, name, builds[0]?.row.platform_id ?? platformOf('windows').id)
      world.tracks.push(track)
      if (!channel.platforms.includes(track.platform_id)) channel.platforms.push(track.platform_id)
      const trackBuilder = makeTrackBuilder(world, track)
      for (const build of builds) trackBuilder.add(build)
      return trackBuilder
    },
    subscribe(...members) {
      for (const member of members) {
        world.subscriptions.push({ channel_id: channel.id, user_id: member.userId })
        channel.member_count++
      }
      return builder
    },
  }
  return builder
}

function newTrack(world: World, channel: Channel, name: string, platformId: number): Track {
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
    add(build) {
      track.builds.unshift({ build_id: build.id, track_id: track.id, time: world.time() })
      return builder
    },
  }
  return builder
}

function newCrash(
  world: World,
  game: Game,
  { message, buildId, times }: { message: string; buildId: string; times: number },
): Crash {
  return {
    issueId: world.newId(`crash ${game.name} ${message}`),
    gameId: game.id,
    buildId,
    message,
    type: 'Crash',
    callstack: [
      { function: 'Scene::Draw', location: 'Source/Render/Scene.cpp', line_number: 214 },
      { function: 'Game::Tick', location: 'Source/Core/Game.cpp', line_number: 88 },
      { function: 'main', location: 'Source/Core/Main.cpp', line_number: 12 },
    ].map((frame) => ({ ...frame, module: `${game.name}.exe`, is_ignored: false })),
    events: Array.from({ length: times }, (_, at) => {
      const member = world.members[at % Math.max(1, world.members.length)]
      return {
        id: world.newId('crash event'),
        userId: member?.userId ?? '',
        computerName: `WORKSTATION-${String(at + 1).padStart(2, '0')}`,
        time: world.time(at / 4),
        seen: false,
        comment: '',
      }
    }),
    status: openIssue(),
    ticket: noTicket(),
  }
}
