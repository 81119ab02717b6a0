/** Removes rows from the world, together with everything that belongs to them. */
import type { World } from './world.ts'

/**
 * Assigns new arrays instead of changing the old ones. The loops in `removeVersion` rely on this.
 */
export function removeBuildRow(world: World, buildId: string): void {
  world.builds = world.builds.filter(({ id }) => id !== buildId)
  world.contents.delete(buildId)
  for (const track of world.tracks) {
    track.builds = track.builds.filter((entry) => entry.build_id !== buildId)
  }
}

export function removeVersion(world: World, versionId: string): void {
  // The loop keeps running over the array it started with, while `removeBuildRow` replaces
  // `world.builds`. Removing in place would make it skip the build after each removed one.
  for (const build of world.builds) {
    if (build.game_version_id === versionId) removeBuildRow(world, build.id)
  }
  world.versions = world.versions.filter(({ id }) => id !== versionId)
}

export function removeChannel(world: World, channelId: string): void {
  world.channels = world.channels.filter(({ id }) => id !== channelId)
  world.tracks = world.tracks.filter(({ channel_id }) => channel_id !== channelId)
  world.subscriptions = world.subscriptions.filter(({ channel_id }) => channel_id !== channelId)
}

export function removeGame(world: World, gameId: string): void {
  // Versions and channels go through their own functions, so that builds, contents, tracks and
  // subscriptions disappear too. These loops also run over the old arrays.
  for (const version of world.versions) if (version.game_id === gameId) removeVersion(world, version.id)
  for (const channel of world.channels) if (channel.game_id === gameId) removeChannel(world, channel.id)
  world.crashes = world.crashes.filter((crash) => crash.gameId !== gameId)
  world.games = world.games.filter(({ id }) => id !== gameId)
}
