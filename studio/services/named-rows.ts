/** Finds the rows that a request's path names. Replies with a 404 if they do not exist in the path's game. */
import { errorCodes, existing, refuse } from '../http/service.ts'
import type { OpenCall } from '../http/service.ts'
import type { BuildRow, ChannelRow, Game, Track, Version } from '../world/rows.ts'
import type { World } from '../world/world.ts'

type Naming<Name extends string> = Pick<OpenCall<'namespace' | 'gameId' | Name>, 'world' | 'path'>

export const gameOf = ({ world, path }: Naming<never>): Game =>
  existing(
    world.games.find(
      ({ id, organization }) => id === path.gameId && organization.namespace === path.namespace,
    ),
    'game',
  )

export function versionOf(call: Naming<'versionId'>): Version {
  const game = gameOf(call)
  const version = call.world.versions.find(
    ({ id, game_id }) => id === call.path.versionId && game_id === game.id,
  )
  return existing(version, 'game version')
}

export function buildsOfGame(call: Naming<never>): BuildRow[] {
  const game = gameOf(call)
  const versions = call.world.versions.filter(({ game_id }) => game_id === game.id).map(({ id }) => id)
  return call.world.builds.filter((build) => versions.includes(build.game_version_id))
}

/** The build must also belong to the version, if the path names one. */
export function buildOf(call: Naming<'buildId'> & { path: { versionId?: string } }): BuildRow {
  const { buildId, versionId } = call.path
  const build = buildsOfGame(call).find(
    ({ id, game_version_id }) => id === buildId && (versionId ?? game_version_id) === game_version_id,
  )
  return existing(build, 'build', errorCodes.buildNotFound)
}

export function channelOf(call: Naming<'channelId'>): ChannelRow {
  const game = gameOf(call)
  const channel = call.world.channels.find(
    ({ id, game_id }) => id === call.path.channelId && game_id === game.id,
  )
  return existing(channel, 'channel')
}

/**
 * Returns the row. Ends the call with an error if it belongs to the demo game or another default, which cannot be
 * deleted.
 */
export function deletable<T extends { is_default?: boolean | undefined }>(row: T): T {
  return row.is_default ? refuse(403, errorCodes.forbidden, 'defaults cannot be deleted') : row
}

/** Ends the call with an error if one of these builds is the head of a track. */
export function refuseHeads(world: World, isMeant: (build: BuildRow) => boolean): void {
  const heads = new Set(world.tracks.map(({ builds }) => builds[0]?.build_id))
  if (world.builds.some((build) => heads.has(build.id) && isMeant(build))) {
    refuse(409, errorCodes.headOfTrack, 'the build is the head of a track')
  }
}

export function trackOf(call: Naming<'trackId'>): Track {
  const game = gameOf(call)
  const track = call.world.tracks.find(({ id, game_id }) => id === call.path.trackId && game_id === game.id)
  return existing(track, 'track')
}
