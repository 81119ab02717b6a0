/** The games of a studio, and the tracker projects that are linked to them. */
import { optional, record, text } from '../../shared/core/codec.ts'
import { contains, sorted } from '../http/filters.ts'
import { bodyOf, errorCodes, existing, onlyFor, cutPage, refuse, defineService } from '../http/service.ts'
import type { Call } from '../http/service.ts'
import { removeGame } from '../world/removal.ts'
import { perWorld } from '../world/world.ts'
import { deletable, gameOf } from './named-rows.ts'

/**
 * Lists, creates, changes and removes the games of a namespace, and keeps their links to tracker
 * projects. A project can be linked in two places that do not affect each other: on the game's own
 * row, and in a separate map for feedback. Requests for one game resolve it first, and those that
 * change something are limited to admins and developers.
 */
const gamesPath = '/profiling/namespaces/{namespace}/games'
const feedbackGame = '/feedback/namespaces/{namespace}/games/{gameId}'

/**
 * Shared by both kinds of link, so that they accept the same fields.
 */
const projectFields = {
  third_party_project_id: optional(text),
  third_party_project_name: optional(text),
  third_party_platform_name: optional(text),
}
const GameChangesCodec = record({ name: optional(text), description: optional(text), ...projectFields })

/** The feedback service has its own links, by game id. */
export const feedbackProjectsOf = perWorld(() => new Map<string, object>())

export const games = defineService('games', {
  [`GET ${gamesPath}`]: (call) => {
    const { query, world } = call
    const rows = world.games.filter(
      (game) => game.organization.namespace === call.path.namespace && contains(game.name, query['gameName']),
    )
    return cutPage(call, sorted(rows, query['sortBy']))
  },
  [`POST ${gamesPath}`]: onlyFor(['admin', 'developer'], createGame),
  [`GET ${gamesPath}/{gameId}`]: gameOf,
  [`PUT ${gamesPath}/{gameId}`]: onlyFor(['admin', 'developer'], (call) => {
    // Changes the stored row in place. The time comes last, so the request cannot set it.
    Object.assign(gameOf(call), bodyOf(call, GameChangesCodec), { updated_at: call.world.time() })
  }),
  [`DELETE ${gamesPath}/{gameId}`]: onlyFor(['admin', 'developer'], (call) =>
    removeGame(call.world, deletable(gameOf(call)).id),
  ),

  [`PATCH ${feedbackGame}`]: onlyFor(['admin', 'developer'], (call) => {
    // Replaces the whole link and merges nothing: a body with just a project name drops the
    // project id that was stored before.
    feedbackProjectsOf(call.world).set(gameOf(call).id, bodyOf(call, record(projectFields)))
  }),
  [`DELETE ${feedbackGame}`]: onlyFor(['admin', 'developer'], (call) => {
    // Deleting a link that does not exist changes nothing.
    feedbackProjectsOf(call.world).delete(gameOf(call).id)
  }),
})

function createGame(call: Call<'namespace'>) {
  const { world, path } = call
  const { name, game_setup_id: setupId } = bodyOf(call, record({ name: text, game_setup_id: optional(text) }))
  const organization = existing(
    world.organizations.find((other) => other.namespace === path.namespace),
    'namespace',
  )
  // A name of nothing but spaces is refused too. The trimmed text serves this check alone; the
  // name is stored as it was sent.
  if (name.trim() === '') refuse(400, errorCodes.validation, 'a game needs a name')
  // Names must be unique within an organization, by exact comparison. "Chess" and "chess" can
  // exist side by side, and another organization may have its own "Chess".
  if (world.games.some((game) => game.name === name && game.organization_id === organization.id)) {
    refuse(409, errorCodes.conflict, 'the game already exists')
  }
  const game = world.game(name, { organization })
  game.row.game_setup_id = setupId ?? null
  const { id, description, external_game_id } = game.row
  // Besides the game, the answer gives the id of its version 1.0, so the caller need not ask for
  // it separately.
  return { id, name, description, external_game_id, game_version_id: game.version('1.0').id }
}
