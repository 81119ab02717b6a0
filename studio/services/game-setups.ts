/** The answers that members have given in the game set-up wizard, newest first. */
import { NewGameSetupCodec } from '../../shared/api/game-setups/records.ts'
import type { GameSetup, NewGameSetup } from '../../shared/api/game-setups/records.ts'
import { bodyOf, existing, onlyFor, cutPage, defineService } from '../http/service.ts'
import { perWorld } from '../world/world.ts'
import type { World } from '../world/world.ts'

/**
 * Stores and returns the answers of the set-up wizard for each namespace. New set-ups go to the
 * front of one list per world, and both the listing and the request for the latest rely on that
 * order.
 */
const setups = '/profiling/namespaces/{namespace}/game-setups'

export const gameSetupsOf = perWorld(() => [] as (GameSetup & { namespace: string })[])

/** The newest set-up counts for the whole studio. */
export function addGameSetup(
  world: World,
  answers: NewGameSetup,
  { namespace = world.namespace, userId = null }: { namespace?: string; userId?: string | null } = {},
): GameSetup {
  // The time is taken once, so created_at and updated_at are equal on a new set-up.
  const time = world.time()
  const setup = {
    ...answers,
    id: world.newId('game setup'),
    namespace,
    created_by: userId,
    created_at: time,
    updated_at: time,
    deleted_at: null,
  }
  // Adding at the end instead would make the latest request return the oldest set-up.
  gameSetupsOf(world).unshift(setup)
  return setup
}

export const gameSetups = defineService('game-setups', {
  [`GET ${setups}`]: (call) => {
    const { inProgress } = call.query
    // The flag is compared as text: "true" and "false" select rows, and another value such as "1"
    // matches none.
    const rows = gameSetupsOf(call.world).filter(
      ({ namespace, in_progress }) =>
        namespace === call.path.namespace && (inProgress === undefined || String(in_progress) === inProgress),
    )
    return cutPage(call, rows)
  },
  [`GET ${setups}/latest`]: ({ world, path }) =>
    existing(
      gameSetupsOf(world).find(({ namespace }) => namespace === path.namespace),
      'game setup',
    ),
  [`GET ${setups}/{setupId}`]: ({ world, path }) =>
    existing(
      gameSetupsOf(world).find(({ id, namespace }) => id === path.setupId && namespace === path.namespace),
      'game setup',
    ),
  [`POST ${setups}`]: onlyFor(['admin', 'developer'], (call) => {
    const { namespace } = call.path
    // Namespace and author come from the call, and they overwrite fields of the same name in the
    // answers.
    return addGameSetup(call.world, bodyOf(call, NewGameSetupCodec), {
      namespace,
      userId: call.member.userId,
    })
  }),
})
