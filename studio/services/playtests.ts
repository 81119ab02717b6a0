/** Playtests that have builds of their own and no channel. */
import type { Playtest } from '../../shared/api/playtests/records.ts'
import { PlaytestCreationPayloadCodec } from '../../shared/api/playtests/records.ts'
import { contains, sorted } from '../http/filters.ts'
import { reply } from '../http/reply.ts'
import { bodyOf, errorCodes, existing, onlyFor, cutPage, refuse, defineService } from '../http/service.ts'
import type { Call } from '../http/service.ts'
import { contributors } from '../world/roles.ts'
import { perWorld } from '../world/world.ts'
import { gameOf } from './named-rows.ts'

const ofGame = '/playtest/namespaces/{namespace}/games/{gameId}/playtests'
const one = `${ofGame}/{playtestId}`

/**
 * One list for the playtests of all games in a world, so readers have to narrow it by game.
 */
export const playtestsOf = perWorld((): Playtest[] => [])

export const playtests = defineService('playtests', {
  [`GET ${ofGame}`]: (call) => {
    const { build_id: buildId, name, started, sortBy } = call.query
    // The name and build conditions must both hold. Only the text 'true' filters by state: 'false'
    // lists running and stopped playtests alike, just as leaving the parameter out does.
    const rows = playtestsOfGame(call).filter(
      (row) =>
        contains(row.name, name) &&
        (!buildId || row.builds.some(({ id }) => id === buildId)) &&
        (started !== 'true' || row.started),
    )
    // Sorting has to come before cutting, or each page would only be sorted within itself.
    return cutPage(call, sorted(rows, sortBy))
  },
  [`POST ${ofGame}`]: onlyFor(contributors, (call) => {
    const { world } = call
    // The body is spread first so that the fields after it win, and a request cannot choose its
    // own id or state. An unknown game is refused while this object is built, before anything is
    // stored.
    const playtest: Playtest = {
      ...bodyOf(call, PlaytestCreationPayloadCodec),
      id: world.newId('playtest'),
      game_id: gameOf(call).id,
      started: false,
      created_at: world.time(),
      updated_at: world.time(),
      started_at: null,
      stopped_at: null,
      deleted_at: null,
    }
    playtestsOf(world).push(playtest)
    return playtest
  }),
  [`GET ${one}`]: playtestOf,
  [`PUT ${one}`]: onlyFor(contributors, (call) => {
    // Takes just these three fields, so the id, the game and the running state survive an update.
    const { name, builds, description } = bodyOf(call, PlaytestCreationPayloadCodec)
    Object.assign(playtestOf(call), { name, builds, description, updated_at: call.world.time() })
    return reply(200)
  }),
  [`DELETE ${one}`]: onlyFor(contributors, (call) => {
    const playtest = playtestOf(call)
    // playtestOf searches a filtered list, whose positions differ from the stored one. The index
    // therefore has to be looked up again in the full list, which holds the same object.
    playtestsOf(call.world).splice(playtestsOf(call.world).indexOf(playtest), 1)
  }),
  [`POST ${one}/start`]: onlyFor(contributors, (call) => {
    const playtest = playtestOf(call)
    if (playtest.started) refuse(409, errorCodes.conflict, 'the playtest has already started')
    // A stopped playtest can start again. Clearing stopped_at keeps the end of the last run from
    // appearing on the new one.
    Object.assign(playtest, { started: true, started_at: call.world.time(), stopped_at: null })
  }),
  [`POST ${one}/stop`]: onlyFor(contributors, (call) => {
    const playtest = playtestOf(call)
    if (!playtest.started) refuse(409, errorCodes.conflict, 'the playtest does not run')
    // started_at stays, so a stopped playtest still shows when its last run began.
    Object.assign(playtest, { started: false, stopped_at: call.world.time() })
  }),
})

/**
 * An unknown game is refused here, instead of giving an empty list.
 */
function playtestsOfGame(call: Call<'namespace' | 'gameId'>): Playtest[] {
  const { id } = gameOf(call)
  return playtestsOf(call.world).filter(({ game_id }) => game_id === id)
}

/**
 * Searches within the path's game only, so the id of another game's playtest is refused like an
 * unknown one.
 */
function playtestOf(call: Call<'namespace' | 'gameId' | 'playtestId'>): Playtest {
  return existing(
    playtestsOfGame(call).find(({ id }) => id === call.path.playtestId),
    'playtest',
  )
}
