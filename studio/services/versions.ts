/** The versions of a game with their builds, and the automatic deletion of old versions. */
import { FlagHelper, PlatformFlag } from '../../shared/api/builds/flags.ts'
import {
  CreateChangeListParamsCodec,
  GameVersionDeletionConfigCodec,
  PostGameVersionParamsDataCodec,
} from '../../shared/api/versions/records.ts'
import type { GameVersionDeletionConfig } from '../../shared/api/versions/records.ts'
import { list, record, text } from '../../shared/core/codec.ts'
import { contains, isInTime, listed, sorted } from '../http/filters.ts'
import { bodyOf, errorCodes, onlyFor, cutPage, refuse, defineService } from '../http/service.ts'
import type { Call } from '../http/service.ts'
import { setChangelist } from '../world/changelists.ts'
import { metadataOf } from '../world/metadata.ts'
import { playSessionsOf } from '../world/play-sessions.ts'
import { removeVersion } from '../world/removal.ts'
import { contributors } from '../world/roles.ts'
import type { Changelist, Version } from '../world/rows.ts'
import { perWorld } from '../world/world.ts'
import type { World } from '../world/world.ts'
import { branchesOf } from './builds.ts'
import { deletable, gameOf, refuseHeads, versionOf } from './named-rows.ts'

const game = '/profiling/namespaces/{namespace}/games/{gameId}'
const version = `${game}/versions/{versionId}`

/**
 * Metadata of these types marks a version as tested for the "test" filter in listVersions.
 */
const testTypes = ['performanceTest', 'sniffTest']

/**
 * By game id. A game without an entry gets the default that the GET route makes up, and reading it
 * stores nothing.
 */
const deletionConfigsOf = perWorld(() => new Map<string, GameVersionDeletionConfig>())

export const versions = defineService('versions', {
  [`GET ${game}/versions`]: listVersions,
  [`POST ${game}/versions`]: onlyFor(contributors, createVersion),
  // Goes through the same conversion as the list, so a single version has the same totals as its
  // row there.
  [`GET ${version}`]: (call) => toSent(call.world, versionOf(call)),
  [`PUT ${version}`]: onlyFor(contributors, changeNames),
  [`PATCH ${version}`]: onlyFor(contributors, changeNames),
  [`DELETE ${version}`]: onlyFor(contributors, (call) => {
    const { id } = deletable(versionOf(call))
    // Both checks come before the removal. This one looks at the builds of this version, and a
    // refusal leaves the version and its builds in place.
    refuseHeads(call.world, (build) => build.game_version_id === id)
    removeVersion(call.world, id)
  }),

  [`POST ${game}/versiondeletions`]: onlyFor(contributors, (call) => {
    const ids = bodyOf(call, record({ game_version_ids: list(text) })).game_version_ids
    // All ids are resolved and checked before the first removal. If the third of five is unknown,
    // the request ends here and none of the five is gone.
    const versionsToDelete = ids.map((versionId) =>
      deletable(versionOf({ ...call, path: { ...call.path, versionId } })),
    )
    for (const { id } of versionsToDelete) removeVersion(call.world, id)
  }),
  [`GET ${game}/versiondeletions/config`]: (call) => {
    const { id } = gameOf(call)
    // Automatic deletion is off until someone turns it on. The 30 days are only the value shown
    // before a choice is made.
    const unset = { auto_delete_enabled: false, game_id: id, retention_period_days: 30 }
    return deletionConfigsOf(call.world).get(id) ?? unset
  },
  [`POST ${game}/versiondeletions/config`]: onlyFor(['admin', 'developer'], (call) => {
    const config = bodyOf(call, GameVersionDeletionConfigCodec)
    // The id from the path replaces any game id in the body, so the entry and its key agree.
    deletionConfigsOf(call.world).set(gameOf(call).id, { ...config, game_id: gameOf(call).id })
  }),

  // A version holds at most one changelist, but the answer is a list: one entry or none.
  [`GET ${version}/changelists`]: (call) => {
    const { changelist } = versionOf(call)
    return changelist ? [changelist] : []
  },
  [`POST ${version}/changelists`]: onlyFor(contributors, (call) => [createChangelist(call)]),
})

/**
 * Adds the builds and totals to a copy of the row. They are counted anew on each call, so they
 * follow every change of builds, sessions and crashes and must not be written back to the version.
 */
function toSent(world: World, row: Version) {
  const builds = world.builds.filter((build) => build.game_version_id === row.id)
  // Crash events name a build and not a version, so the ids of the version's builds are the way
  // from one to the other.
  const buildIds = new Set(builds.map(({ id }) => id))
  // The count is of events and not of crashes. A crash with three events, two of them from builds
  // of this version, adds 2 to the total.
  const crashTimes = world.crashes.flatMap(({ events }) =>
    events.filter(({ buildId }) => buildIds.has(buildId)).map(({ time }) => time),
  )
  // The last crash date is the end of the sorted times. The sort compares them as text, so it
  // finds the latest only while the format sorts in order of time. Without crashes the date is an
  // empty text.
  return {
    ...row,
    builds,
    total_builds: builds.length,
    total_sessions: playSessionsOf(world).filter((session) => session.game_version_id === row.id).length,
    total_crashes: crashTimes.length,
    last_crash_date: crashTimes.toSorted().at(-1) ?? '',
  }
}

/**
 * Collects what the filters need first, then converts, filters, sorts and cuts the rows in that
 * order. A filter that is missing from the query lets every row through.
 */
function listVersions(call: Call<'namespace' | 'gameId'>) {
  const { world, query } = call
  const { id: gameId } = gameOf(call)
  const branchIds = listed(query['branchId'])
  const platformIds = listed(query['platformId'])
  // Versions store the name of their branch, but the query gives ids, so the ids are turned into
  // branches of this game first. Ids that fit no branch leave this list empty, and then no version
  // passes.
  const branches = branchesOf(world, gameId).filter(({ id }) => branchIds?.includes(String(id)))
  // The flag is a number whose bits are separate wishes, and only the bit for builds is read. A
  // missing flag counts as 0 and asks for nothing.
  const asksForBuilds = FlagHelper.checkFlagBitwise(Number(query['platformFlag'] ?? 0), PlatformFlag.hasBuild)
  const tested = metadataOf(world).filter(({ type }) => testTypes.includes(type))
  // Rows of other games drop out before toSent runs, since it goes through all builds, crashes and
  // sessions for each version. For the "test" filter, "true" keeps versions with a test and any
  // other given value keeps those without.
  const rows = world.versions
    .filter((row) => row.game_id === gameId)
    .map((row) => toSent(world, row))
    .filter(
      ({ id, version_string, branch_name, created_at, builds }) =>
        contains(version_string, query['search']) &&
        isInTime(created_at, query) &&
        (!branchIds || branches.some(({ name }) => name === branch_name)) &&
        (!platformIds || builds.some((build) => platformIds.includes(String(build.platform_id)))) &&
        (!asksForBuilds || builds.length > 0) &&
        (query['test'] === undefined ||
          (query['test'] === 'true') === tested.some((test) => test.game_version_id === id)),
    )
  // An empty sort order counts as missing, and both give the newest first. Sorting must come
  // before the page is cut, or each page would be sorted only within itself.
  return cutPage(call, sorted(rows, query['sortBy'] || 'created_at:desc'))
}

/**
 * Names are unique within a game, and two games can both have "1.0". The exception is the version
 * being changed, so that it can be saved again under its present name.
 */
function refuseKnownName({ world }: Call, gameId: string, name: string, except?: Version): void {
  const isKnown = world.versions.some(
    (row) => row !== except && row.game_id === gameId && row.version_string === name,
  )
  if (isKnown) refuse(409, errorCodes.conflict, `version ${name} already exists`)
}

function createVersion(call: Call<'namespace' | 'gameId'>) {
  const { world } = call
  const body = bodyOf(call, PostGameVersionParamsDataCodec)
  const { id: gameId, name } = gameOf(call)
  // Trimming serves only this test. A name of three spaces is refused, but " 1.0" is stored with
  // its space.
  if (body.version_string.trim() === '') refuse(400, errorCodes.validation, 'a version needs a name')
  refuseKnownName(call, gameId, body.version_string)
  const row: Version = {
    id: world.newId(`version ${name} ${body.version_string}`),
    game_id: gameId,
    version_string: body.version_string,
    selected_profile_name: '',
    branch_name: body.branch_name ?? '',
    is_default: false,
    created_at: world.time(),
    updated_at: world.time(),
    deleted_at: null,
  }
  world.versions.push(row)
  // The two linked fields are only part of the answer. The stored row does not have them, so later
  // requests do not show the linked version.
  return { ...row, linked_game_version_id: null, linked_version_string: body.linked_version_string ?? '' }
}

/**
 * Serves both PUT and PATCH, so PATCH needs both names as well. The check for a known name comes
 * before the first change.
 */
function changeNames(call: Call<'namespace' | 'gameId' | 'versionId'>): void {
  const { version_string, selected_profile_name } = bodyOf(
    call,
    record({ version_string: text, selected_profile_name: text }),
  )
  const row = versionOf(call)
  refuseKnownName(call, row.game_id, version_string, row)
  Object.assign(row, { version_string, selected_profile_name, updated_at: call.world.time() })
  // Each build keeps a copy of its version's name. Without this loop the builds would go on
  // showing the old name.
  for (const build of call.world.builds) {
    if (build.game_version_id === row.id) build.game_version_name = version_string
  }
}

/**
 * The body is read before the version is looked up, and both must succeed before the changelist is
 * set. The route wraps the result in a list to give it the same form as the GET route.
 */
function createChangelist(call: Call<'namespace' | 'gameId' | 'versionId'>): Changelist {
  const { author, description } = bodyOf(call, CreateChangeListParamsCodec)
  return setChangelist(call.world, versionOf(call), author, description)
}
