/*
 * Runs the metadata operations against a test world with one build and three added entries: one on
 * the build, one on its version and one on a play session. The table checks the request that each
 * operation makes and what comes back or changes in the world. A separate test checks that the
 * codecs for the two lists exclude each other's items.
 */
import { expect, test } from 'vitest'

import { addMetadata } from '../../../studio/world/metadata.ts'
import { addPlaySession } from '../../../studio/world/play-sessions.ts'
import { checkOperations } from '../../../test/operation-cases.ts'
import * as operations from './operations.ts'
import { BuildMetadataCodec, VersionMetadataCodec } from './records.ts'

checkOperations('metadata', operations, ({ world }) => {
  const { namespace } = world
  const comet = world.game('Comet')
  const { id: buildId, row: build } = comet.build({ name: 'Friday' })
  // Taken from the build's own row, so that the version and the build in the paths belong
  // together.
  const { game_version_id: versionId } = build
  const session = addPlaySession(world, build, world.members[0]!)
  const attachment = { type: 'buildAttachment', filename: 'notes.txt', path: 'metadata/notes.txt' }
  // Has a file name but no `key`, so the request by id is expected to return a null key. The
  // request filtered by "buildAttachment" must find it, and the one for the file name "a b" must
  // not.
  const { id: metadataId } = addMetadata(world, { ...attachment, build_id: buildId })
  // Belongs to the version alone, hence the null `build_id` expected in the version's list.
  addMetadata(world, { game_version_id: versionId, type: 'sniffTest' })
  // Read back in two ways: from the session's list and by its key "lighting".
  addMetadata(world, { session_id: session.id, key: 'lighting', value: 'passed' })
  const GAME = `namespaces/${namespace}/games/${comet.id}`
  const VERSION = `/profiling/${GAME}/versions/${versionId}`
  const METADATA = `${VERSION}/builds/${buildId}/metadata`
  // Passed without a filter to the version's list, where both query values are undefined and the
  // expected address ends in a bare "?".
  const version = { namespace, gameId: comet.id, versionId }
  const one = { ...version, buildId }
  // The session requests call the version `gameVersionId`, not `versionId`, so they need their own
  // set of arguments.
  const ofSession = { namespace, gameId: comet.id, gameVersionId: versionId, sessionId: session.id }
  return {
    deleteGameBuild: {
      with: one,
      asks: `DELETE ${VERSION}/builds/${buildId}`,
      // The world had only this build, so the list must now be empty.
      after: () => expect(world.builds).toEqual([]),
    },
    fetchGameVersionMetadataList: {
      with: version,
      asks: `GET ${VERSION}/metadata?`,
      reply: [{ type: 'sniffTest', build_id: null }],
    },
    fetchGameBuildMetadataList: [
      {
        with: { ...one, type: 'buildAttachment' },
        asks: `GET ${METADATA}?type=buildAttachment`,
        reply: [{ url: expect.stringContaining('notes.txt') as string }],
      },
      { with: { ...one, fileName: 'a b' }, asks: `GET ${METADATA}?filename=a+b`, reply: [] },
    ],
    fetchGameBuildMetadataByKey: {
      with: { ...one, key: 'build-name' },
      asks: `GET ${METADATA}/key/build-name`,
      reply: { value: 'Friday' },
    },
    renameGameBuildMetadataByKey: {
      with: { ...one, key: 'build-name', value: 'Monday' },
      asks: `PATCH ${METADATA}/key/build-name`,
      body: { value: 'Monday' },
      // The key "build-name" stands for the name in the build's row: it reads as "Friday" although
      // no entry with that key was added above, and the patch must change the row itself.
      after: () => expect(build.build_name).toBe('Monday'),
    },
    createMetadata: {
      with: { ...one, key: 'build-name', value: 'Monday' },
      asks: `POST ${METADATA}`,
      body: { build_id: buildId, key: 'build-name', value: 'Monday' },
      // Creating an entry under this key has the same effect as renaming: the build's row gets the
      // new name.
      after: () => expect(build.build_name).toBe('Monday'),
    },
    fetchGameBuildMetadataById: {
      with: { ...version, metadataId },
      asks: `GET ${VERSION}/metadata/${metadataId}`,
      reply: { filename: 'notes.txt', key: null },
    },
    fetchSessionMetadataV2List: {
      with: { ...ofSession, limit: 5 },
      asks: `GET /profiling/v2/${GAME}/versions/${versionId}/sessions/${session.id}/metadata?limit=5`,
      reply: { data: [{ key: 'lighting' }] },
    },
    fetchSessionMetadataByKey: {
      with: { ...ofSession, key: 'lighting' },
      asks: `GET ${VERSION}/sessions/${session.id}/metadata/key/lighting`,
      reply: { value: 'passed' },
      mayBeNull: ['build_id', 'game_version_id', 'key'],
    },
  }
})

test('metadata in a list belongs to a version or to a build, never to both', () => {
  const texts = 'id type filename header footer path url created_at updated_at'
  // Gives each of the nine names a string value. `deleted_at` is set apart because it is null
  // here.
  const metadata = { ...Object.fromEntries(texts.split(' ').map((name) => [name, ''])), deleted_at: null }
  expect(BuildMetadataCodec.is({ ...metadata, build_id: 'b', game_version_id: null })).toBe(true)
  // Only `game_version_id` has changed from the passing object above: a build's list item must
  // have null there.
  expect(BuildMetadataCodec.is({ ...metadata, build_id: 'b', game_version_id: 'v' })).toBe(false)
  // The same object fails here for the opposite reason: a version's list item must have a null
  // `build_id`.
  expect(VersionMetadataCodec.is({ ...metadata, build_id: 'b', game_version_id: 'v' })).toBe(false)
})
