/** Creates a game's versions with their builds, its channels with their tracks, and its crashes. */
import { makeBuild } from './build.ts'
import type { GameBuilder, VersionBuilder } from './builders.ts'
import { makeChannelBuilder, newChannel, newPlaytest } from './channel.ts'
import { newCrash } from './crash.ts'
import type { Game, Organization, Version } from './rows.ts'
import type { World } from './world.ts'

/**
 * Finds or creates the game, so calling it again with the same name continues the same game. The
 * default studio is the world's first, which `makeWorld` creates before it returns.
 */
export function makeGameBuilder(
  world: World,
  name: string,
  {
    organization = world.organizations[0]!,
    id,
    isDefault = false,
  }: { organization?: Organization; id?: string; isDefault?: boolean } = {},
): GameBuilder {
  // The same name in another studio is a different game. For a known game, `id` and `isDefault`
  // have no effect.
  const known = world.games.find((game) => game.name === name && game.organization_id === organization.id)
  const row = known ?? newGame(world, { name, organization, id, isDefault })
  if (!known) world.games.push(row)

  const builder: GameBuilder = {
    id: row.id,
    row,
    version: (versionName, options) => makeVersionBuilder(world, row, versionName, options),
    // Goes through `version`, which creates 1.0 on the first call and finds it on later ones, so
    // repeated builds share one version.
    build: (options) => builder.version('1.0').build(options),
    channel: (channelName, options) =>
      makeChannelBuilder(world, newChannel(world, row, channelName, options)),
    playtest(playtestName, state = 'upcoming', options = {}) {
      // The channel must come first, because the playtest takes over its id. The assignment below
      // replaces a `playtest` given in the options.
      const channel = builder.channel(playtestName, { type: 'playtest', ...options })
      channel.row.playtest = newPlaytest(world, channel.id, state)
      return channel
    },
    crash(message, options) {
      // `newCrash` only returns the record, so it has to be added to the world here.
      const crash = newCrash(world, row, message, options)
      world.crashes.push(crash)
      return crash
    },
  }
  return builder
}

/**
 * Only returns the row. An explicit `id` wins over the generated one.
 */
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

/**
 * The version is looked up by name within this game, so two games can both have a 1.0.
 */
function makeVersionBuilder(
  world: World,
  game: Game,
  name: string,
  options: Partial<Version> = {},
): VersionBuilder {
  // A known version is returned as it is, and `options` then change nothing. They count only on
  // the call that creates it.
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
