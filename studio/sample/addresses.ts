import { hitchesOf } from '../world/hitches.ts'
import { playSessionsOf } from '../world/play-sessions.ts'
import type { World } from '../world/world.ts'

/**
 * Replaces names in braces by ids, so that an address can be written by hand:
 *
 *   /games/{Harbor Lights}/channels/distribution/{Nightly}
 *
 * The first name is the game's, and the others belong to that game. For a crash, write the beginning of its message. For
 * a play session, write the player's name: it finds their session with the most drops of the frame rate.
 */
export function withIds(world: World, address: string): string {
  let gameId: string | undefined
  return address.replaceAll(/\{([^}]+)\}/g, (_, name: string) => {
    const id = gameId === undefined ? idOfGame(world, name) : idWithin(world, gameId, name)
    if (id === undefined) throw new Error(`Nothing in the studio is called ${name}`)
    gameId ??= id
    return id
  })
}

const idOfGame = (world: World, name: string) => world.games.find((game) => game.name === name)?.id

function idWithin(world: World, gameId: string, name: string): string | undefined {
  const versions = world.versions.filter(({ game_id }) => game_id === gameId)
  return (
    world.channels.find((channel) => channel.game_id === gameId && channel.name === name)?.id ??
    versions.find(({ version_string }) => version_string === name)?.id ??
    world.builds.find(
      ({ build_name, game_version_id }) =>
        build_name === name && versions.some(({ id }) => id === game_version_id),
    )?.id ??
    world.crashes.find((crash) => crash.gameId === gameId && crash.message.startsWith(name))?.issueId ??
    roughestSessionOf(world, gameId, name)
  )
}

function roughestSessionOf(world: World, gameId: string, player: string): string | undefined {
  const { userId } = world.members.find(({ displayName }) => displayName === player) ?? {}
  const played = new Set(
    playSessionsOf(world)
      .filter(({ user_id }) => user_id === userId)
      .map(({ id }) => id),
  )
  const drops = hitchesOf(world).filter(
    ({ game_id, session_id }) => game_id === gameId && played.has(session_id),
  )
  const bySession = Map.groupBy(drops, ({ session_id }) => session_id)
  return [...bySession].toSorted(([, a], [, b]) => b.length - a.length)[0]?.[0]
}
