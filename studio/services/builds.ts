/** Builds for the pages of versions, with their metadata, platforms and source branches. */
import { FlagHelper } from '../../shared/api/builds/flags.ts'
import { PostBuildMetadataParamsCodec, PostBuildParamsCodec } from '../../shared/api/builds/records.ts'
import { list, optional, record, text } from '../../shared/core/codec.ts'
import { contains, isInTime } from '../http/filters.ts'
import { bodyOf, errorCodes, existing, onlyFor, cutPage, refuse, defineService } from '../http/service.ts'
import type { Call } from '../http/service.ts'
import { makeBuild } from '../world/build.ts'
import { addMetadata, metadataOf } from '../world/metadata.ts'
import { removeBuildRow } from '../world/removal.ts'
import { contributors } from '../world/roles.ts'
import type { BuildRow } from '../world/rows.ts'
import type { World } from '../world/world.ts'
import { headBuildOf } from '../world/build-channels.ts'
import { buildStatusesOf } from './build-statuses.ts'
import { buildOf, buildsOfGame, deletable, gameOf, refuseHeads, versionOf } from './named-rows.ts'

const namespace = '/profiling/namespaces/{namespace}'
const game = `${namespace}/games/{gameId}`
const build = `${game}/versions/{versionId}/builds/{buildId}`

const ReleaseCodec = record({
  release_status: optional(text),
  is_stable: optional(text),
  build_status: optional(text),
  is_active: optional(text),
  release_notes: optional(text),
})

export const builds = defineService('builds', {
  [`GET ${namespace}/platforms`]: (call) => cutPage(call, call.world.platforms),
  [`GET ${namespace}/platforms/{platformId}`]: ({ world, path }) =>
    existing(
      world.platforms.find(({ id }) => String(id) === path.platformId),
      'platform',
    ),

  [`GET ${game}/builds`]: (call) => {
    const rows = buildsOfGame(call).filter(
      (row) => isInTime(row.created_at, call.query) && contains(row.build_name, call.query['buildName']),
    )
    return cutPage(call, newestFirst(rows))
  },
  [`GET ${game}/builds/{buildId}`]: buildOf,
  [`GET ${game}/builds/latest-stable`]: latestStable,
  [`GET ${game}/versions/{versionId}/builds`]: (call) => {
    const version = versionOf(call)
    return cutPage(call, newestFirst(call.world.builds.filter((row) => row.game_version_id === version.id)))
  },
  [`GET ${build}`]: buildOf,
  [`POST ${game}/versions/{versionId}/builds`]: onlyFor(contributors, createBuild),
  [`POST ${namespace}/games/sample`]: onlyFor(contributors, createSampleGame),
  [`PUT ${build}`]: onlyFor(contributors, changeRelease),
  [`DELETE ${build}`]: onlyFor(contributors, (call) => {
    const { id } = deletable(buildOf(call))
    refuseHeads(call.world, (other) => other.id === id)
    removeBuildRow(call.world, id)
  }),
  [`POST ${build}/flags/{flag}`]: onlyFor(contributors, (call) => {
    const flag = Number(call.path.flag)
    if (!Number.isInteger(flag)) refuse(400, errorCodes.validation, 'the flag is not a number')
    buildOf(call).flag |= flag
  }),
  [`PUT ${game}/builds/{buildId}/status`]: onlyFor(contributors, (call) => {
    const keys = bodyOf(call, list(text))
    const known = buildStatusesOf(call.world, call.path.gameId)
    buildOf(call).build_statuses = keys.map((key) =>
      existing(
        known.find(({ cli_option }) => cli_option === key),
        'build status',
      ),
    )
  }),

  [`POST ${build}/metadata`]: onlyFor(contributors, createMetadata),
  [`DELETE ${build}/metadata/{metadataId}`]: onlyFor(contributors, (call) => {
    const { id } = buildOf(call)
    const records = metadataOf(call.world)
    const at = records.findIndex((row) => row.id === call.path.metadataId && row.build_id === id)
    existing(records[at], 'metadata')
    records.splice(at, 1)
  }),

  [`GET ${game}/branches`]: (call) => cutPage(call, branchesOf(call.world, gameOf(call).id)),
})

const newestFirst = (rows: readonly BuildRow[]) =>
  rows.toSorted((a, b) => b.created_at.localeCompare(a.created_at))

/** Returns the head of one build channel, or the newest stable build for each platform. */
function latestStable(call: Call<'namespace' | 'gameId'>): BuildRow[] {
  const { streamId } = call.query
  if (streamId) {
    const head = headBuildOf(call.world, streamId)
    return head ? [head] : []
  }
  const stable = newestFirst(buildsOfGame(call)).filter((row) => row.is_stable === 'stable')
  return stable.filter((row, at) => stable.findIndex((other) => other.platform_id === row.platform_id) === at)
}

function createBuild(call: Call<'namespace' | 'gameId' | 'versionId'>) {
  const { world } = call
  const body = bodyOf(call, PostBuildParamsCodec)
  const version = versionOf(call)
  if (world.builds.some(({ id }) => id === body.build_id)) {
    return refuse(409, errorCodes.conflict, 'the build already exists')
  }
  const { platform_name: name = '', platform_architecture: architecture = '' } = body
  if (!world.platforms.some((platform) => platform.name === name && platform.architecture === architecture)) {
    return refuse(400, errorCodes.validation, `there is no platform ${name} ${architecture}`)
  }
  const { row } = makeBuild(world, gameOf(call), version, {
    platform: `${name}::${architecture}`,
    empty: true,
    row: { id: body.build_id, flag: FlagHelper.hasBuild, created_at: world.time(), updated_at: world.time() },
  })
  return { ...row, branch_id: null, engine_id: 1, pdb_age: 0, pdb_guid: '' }
}

/** Creates a small playable game, for studios that only want to try the hub. */
function createSampleGame({ world, path }: Call<'namespace'>) {
  const organization = world.organizations.find((other) => other.namespace === path.namespace)!
  const sample = world.game('Sample game', { organization })
  const version = sample.version('1.0')
  const isNew = !world.builds.some((row) => row.game_version_id === version.id)
  if (isNew) for (const platform of ['windows', 'linux', 'macos']) version.build({ platform, playable: true })
  return {
    id: sample.id,
    name: sample.row.name,
    description: sample.row.description,
    external_game_id: '',
    external_namespace: '',
    game_version_id: version.id,
    version_string: version.row.version_string,
  }
}

function changeRelease(call: Call<'namespace' | 'gameId' | 'versionId' | 'buildId'>): void {
  const { is_active: activity, ...changes } = bodyOf(call, ReleaseCodec)
  if (activity !== undefined && activity !== 'active' && activity !== 'inactive') {
    return refuse(400, errorCodes.validation, 'is_active must be "active" or "inactive"')
  }
  const row = buildOf(call)
  Object.assign(row, changes, {
    is_active: activity === undefined ? row.is_active : activity === 'active',
    updated_at: call.world.time(),
  })
}

function createMetadata(call: Call<'namespace' | 'gameId' | 'versionId' | 'buildId'>) {
  const { world, studio } = call
  const body = bodyOf(call, PostBuildMetadataParamsCodec)
  const row = buildOf(call)
  if (body.key === 'build-name') row.build_name = body.value ?? ''
  const path = body.filename ? `metadata/${row.id}/${body.filename}` : ''
  const metadata = addMetadata(world, { ...body, build_id: row.id, path })
  return { ...metadata, url: path && studio.storage.uploadAddress(path) }
}

/** Lists the branches from which the game's versions were built. */
export function branchesOf(world: World, gameId: string) {
  const versions = world.versions.filter((version) => version.game_id === gameId)
  return [...new Set(versions.map((version) => version.branch_name))].map((name, at) => ({
    id: at + 1,
    name,
    game_id: gameId,
    created_at: world.time(180),
    updated_at: world.time(30),
  }))
}
