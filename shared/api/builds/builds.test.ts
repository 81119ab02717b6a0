/*
 * Checks the requests that the build operations send and, where a case says so, the reply and the
 * change left in `world`, then tests the build target, flag and record helpers directly. The setup
 * function makes one game, version, build and channel and returns cases keyed by operation name. A
 * case pairs the argument in `with` with the request expected in `asks`. The `after` hooks read
 * the same `row` and `world` that the setup made, so the starting values matter to expectations
 * further down.
 */
import { describe, expect, test } from 'vitest'

import { addBuildChannel } from '../../../studio/world/build-channels.ts'
import { addMetadata, metadataOf } from '../../../studio/world/metadata.ts'
import { checkOperations } from '../../../test/operation-cases.ts'
import { BuildTargetHelper } from './build-target.ts'
import { FlagHelper, isSmartBuild } from './flags.ts'
import * as operations from './operations.ts'
import { BuildCodec, BuildCompleteCodec, BuildWithFlagCodec } from './records.ts'

// The keys of the returned table are the export names of `operations.ts`, so renaming an operation
// means renaming its key. An operation with several paths or bodies has an array of cases.
checkOperations('builds', operations, ({ world }) => {
  const { namespace } = world
  const comet = world.game('Comet')
  const version = comet.version('1.0', { branch_name: 'release' })
  // `row` is the stored build that later `after` hooks inspect. It must start as "stable", because
  // one of them checks that a newer status leaves this value alone.
  const { id: buildId, row } = version.build({ row: { is_stable: 'stable' } })
  // Putting `row` into the channel is what makes the `latest-stable` case with `streamId` return a
  // build whose `stream_ids` holds this channel.
  const channel = addBuildChannel(world, comet.id, 'Nightly', row)
  // The paths are written out here rather than taken from the operations, so a mistake in a path
  // template shows up as a mismatch.
  const PROFILING = `/profiling/namespaces/${namespace}`
  const GAME = `${PROFILING}/games/${comet.id}`
  const BUILD = `${GAME}/versions/${version.id}/builds/${buildId}`
  const STATUSES = `${GAME}/build-statuses`
  const game = { namespace, gameId: comet.id }
  // Operations whose path names the version `versionId` cannot use this object, as it carries
  // `gameVersionId`. Their cases spread `game` and add both ids themselves.
  const build = { ...game, gameVersionId: version.id, buildId }
  // The caller picks the id: "new" goes out as `build_id` and comes back as `id`.
  const buildData = {
    build_id: 'new',
    game_version_id: version.id,
    platform_name: 'android',
    platform_architecture: 'x86',
  }
  const buildStatus = { name: 'Gold', cli_option: 'gold', colour: '#D4AF37' }
  const listed = { data: [{ id: buildId }], total_data: 1 }
  // The second release case spreads this and then sets `isActive` to true, which wins because it
  // comes later.
  const state = { ...build, isActive: false }
  // Properties are evaluated in order. The metadata deletion case relies on this: `addMetadata` in
  // its `with` runs before its `asks` reads the first metadata entry, so swapping the two would
  // read an entry that does not exist yet.
  return {
    fetchBuild: [
      {
        with: { ...game, gameVersionId: version.id, gameBuildId: buildId },
        asks: `GET ${BUILD}`,
        headers: 'token only',
        reply: { id: buildId },
      },
      {
        with: { ...game, gameVersionId: '', gameBuildId: buildId },
        asks: `GET ${GAME}/builds/${buildId}`,
        headers: 'token only',
        reply: { id: buildId },
      },
    ],
    fetchBuildById: {
      with: { ...game, buildId },
      asks: `GET ${GAME}/builds/${buildId}`,
      reply: { id: buildId },
    },
    fetchBuildList: {
      with: { ...game, gameVersionId: version.id, queryParams: { offset: 0, limit: 1000 } },
      asks: `GET ${GAME}/versions/${version.id}/builds?offset=0&limit=1000`,
      reply: listed,
    },
    fetchBuildListWithoutVersionId: {
      with: { ...game, queryParams: { limit: 5, offset: 0, startTime: '2020-01-01T00:00:00Z' } },
      asks: `GET ${GAME}/builds?limit=5&offset=0&startTime=2020-01-01T00%3A00%3A00Z`,
      reply: listed,
    },
    fetchLatestStableBuilds: [
      {
        with: game,
        asks: `GET ${GAME}/builds/latest-stable?`,
        headers: 'token only',
        reply: [{ id: buildId }],
      },
      {
        with: { ...game, streamId: channel.id },
        asks: `GET ${GAME}/builds/latest-stable?streamId=${channel.id}`,
        headers: 'token only',
        reply: [{ stream_ids: [channel.id] }],
      },
    ],
    createBuild: {
      with: { ...game, gameVersionId: version.id, buildData },
      asks: `POST ${GAME}/versions/${version.id}/builds`,
      body: buildData,
      ignoresCallerSignal: true,
      reply: { id: 'new' },
      // The new build is expected at the end of `world.builds`, behind the one from the setup.
      after: () => expect(world.builds.at(-1)).toMatchObject({ id: 'new', platform_architecture: 'x86' }),
    },
    createSampleBuild: {
      with: { namespace },
      asks: `POST ${PROFILING}/games/sample`,
      body: {},
      reply: { name: 'Sample game' },
    },
    createBuildMetadata: {
      with: { ...build, body: { build_id: buildId, key: 'build-name', value: 'Friday' } },
      asks: `POST ${BUILD}/metadata`,
      body: { build_id: buildId, key: 'build-name', value: 'Friday' },
      ignoresCallerSignal: true,
      reply: { value: 'Friday' },
      mayBeNull: ['build_id', 'game_version_id', 'key', 'deleted_at'],
      // Metadata with the key "build-name" renames the build itself, so the check looks at the row
      // and not only at the reply.
      after: () => expect(row.build_name).toBe('Friday'),
    },
    deleteBuildMetadataById: {
      with: { ...build, id: addMetadata(world, { build_id: buildId }).id },
      asks: `DELETE ${BUILD}/metadata/${metadataOf(world)[0]!.id}`,
      ignoresCallerSignal: true,
      after: () => expect(metadataOf(world)).toEqual([]),
    },
    updateBuildReleaseStatus: {
      with: { ...build, releaseStatus: 'stable' },
      asks: `PUT ${BUILD}`,
      body: { release_status: 'stable' },
      after: () => expect(row.release_status).toBe('stable'),
    },
    updateBuildLKGByBuildId: [
      {
        with: { ...state, isStable: 'unverified' },
        asks: `PUT ${BUILD}`,
        body: { build_status: 'unverified', is_active: 'inactive' },
        // "unverified" is not one of the old statuses, so the body has no `is_stable` and the row
        // keeps "stable", while "inactive" is stored as false.
        after: () => expect(row).toMatchObject({ is_stable: 'stable', is_active: false }),
      },
      {
        with: { ...state, isStable: 'notStable', isActive: true, releaseNotes: '' },
        asks: `PUT ${BUILD}`,
        body: { is_stable: 'notStable', build_status: 'notStable', is_active: 'active', release_notes: '' },
      },
    ],
    postAppendFlagBuild: {
      with: { ...game, versionId: version.id, buildId, flag: FlagHelper.hasSmartBuild },
      asks: `POST ${BUILD}/flags/1024`,
      // The setup gives the row no flag, so bit 1024 in the path is what turns it into a smart
      // build.
      after: () => expect(isSmartBuild(row)).toBe(true),
    },
    updateBuildStatusBuild: {
      with: { ...game, buildId, cliOptions: ['stable'] },
      asks: `PUT ${GAME}/builds/${buildId}/status`,
      body: ['stable'],
      // The request carries only the option "stable", yet the row ends up with the full status
      // object, whose display name is "Stable".
      after: () => expect(row.build_statuses).toMatchObject([{ name: 'Stable' }]),
    },
    deleteGameBuild: {
      with: { ...game, versionId: version.id, buildId },
      asks: `DELETE ${BUILD}`,
      // The list is empty afterwards because the setup created a single build.
      after: () => expect(world.builds).toEqual([]),
    },
    fetchPlatformList: {
      with: { namespace, offset: 19, limit: 1 },
      asks: `GET ${PROFILING}/platforms?offset=19&limit=1`,
      reply: { data: [{ name: 'ios', architecture: 'arm64' }] },
    },
    fetchPlatform: {
      with: { namespace, platformId: 1 },
      asks: `GET ${PROFILING}/platforms/1`,
      reply: { name: 'linux-server' },
    },
    fetchBuildStatusList: {
      with: game,
      asks: `GET ${STATUSES}?`,
      reply: { data: expect.arrayContaining([expect.objectContaining({ cli_option: 'tbd' })]) as [] },
    },
    createBuildStatus: {
      with: { ...game, buildStatus },
      asks: `POST ${STATUSES}`,
      body: buildStatus,
      reply: { ...buildStatus, is_default: false },
    },
    editBuildStatus: {
      with: { ...game, buildStatusId: 'x', buildStatus },
      asks: `PATCH ${STATUSES}/x`,
      body: buildStatus,
      scripted: {},
    },
    deleteBuildStatus: {
      with: { ...game, buildStatusId: 'x' },
      asks: `DELETE ${STATUSES}/x`,
      scripted: {},
    },
    importBuildStatus: {
      with: { ...game, body: { data: [buildStatus] } },
      asks: `POST ${STATUSES}/import`,
      body: { data: [buildStatus] },
      reply: { data: [buildStatus] },
    },
    fetchBranchList: {
      with: { ...game, offset: 0, limit: 20 },
      asks: `GET ${GAME}/branches?limit=20&offset=0`,
      headers: 'token only',
      reply: { data: [{ name: 'release' }] },
    },
  }
})

describe('build targets', () => {
  // 32 bits is "x32" on Linux servers but "x86" on Android, so "x86" is refused for Windows.
  // "arm64" is a real architecture, only not one listed for Windows.
  test.each([
    ['windows', 'arm64', null],
    ['windows', 'x86', null],
    ['linux-server', 'x32', 'linux-server::x32'],
    ['android', 'x86', 'android::x86'],
  ])('%s with architecture %s', (platform_name, platform_architecture, target) => {
    expect(BuildTargetHelper.fromBuild({ platform_name, platform_architecture })).toBe(target)
  })

  test('Xbox One and Xbox Series X both count as Xbox', () => {
    // Taking the functions out of the helper works because none of them uses `this`. Keep it so
    // when changing them.
    const { toPlatformArch, isXbox, isPS5 } = BuildTargetHelper
    expect(toPlatformArch('xsx::x64')).toEqual({ platform: 'xsx', arch: 'x64' })
    expect(isXbox(toPlatformArch('xsx::x64'))).toBe(true)
    expect(isPS5(toPlatformArch('ps4::x64'))).toBe(false)
  })
})

test('flags match only when all given bits are set', () => {
  // 1025 is 1024 + 1, so it contains bit 1024. The reverse fails: 1024 & 1025 gives 1024, which
  // lacks bit 1.
  expect(FlagHelper.checkFlagBitwise(1025, 1024)).toBe(true)
  expect(FlagHelper.checkFlagBitwise(1024, 1025)).toBe(false)
  expect(FlagHelper.getFilterFlag([1, 1024])).toBe(1025)
  // An empty list gives 0 because the reduction starts there.
  expect(FlagHelper.getFilterFlag([])).toBe(0)
  expect(isSmartBuild({})).toBe(false)
})

test('each kind of build record has its own optional fields', () => {
  // This has the required fields of `BuildCodec` and no `flag`. That passes there, where `flag` is
  // optional, and fails `BuildWithFlagCodec`, which demands it.
  const build = {
    id: 'b',
    build_name: '',
    game_version_id: 'v',
    platform_name: 'windows',
    platform_id: 7,
    platform_architecture: 'x64',
    is_stable: 'tbd',
    is_active: true,
    created_at: '',
  }
  // `stream_ids` is left out on purpose: the codec allows null for it but not absence, and the
  // last two checks show both sides.
  const complete = {
    ...build,
    engine_name: '',
    engine_version: '',
    exe_size: 0,
    updated_at: '',
    total_sessions: 0,
    pdb_size: 0,
    flag: 0,
    release_notes: '',
    release_status: '',
    is_default: false,
  }
  expect(BuildCodec.is(build)).toBe(true)
  expect(BuildWithFlagCodec.is(build)).toBe(false)
  expect(BuildCompleteCodec.is({ ...complete, stream_ids: null })).toBe(true)
  expect(BuildCompleteCodec.is(complete)).toBe(false)
})
