/*
 * Checks the requests for a smart build and how strict its two codecs are. The table for
 * `checkOperations` is built around a build created in the studio's world, so ids and the entry
 * point come from that build and aren't fixed. The second test feeds hand-made records to the
 * codecs.
 */
import { expect, test } from 'vitest'

import { checkOperations } from '../../../test/operation-cases.ts'
import * as operations from './operations.ts'
import { SmartBuildManifestCodec, SmartBuildManifestStatusCodec } from './records.ts'

checkOperations('smart-builds', operations, ({ world }) => {
  // The only file holds two characters, which is why the manifest must report a size of 2.
  const build = world.game('Comet').build({ smart: true, files: { 'Comet.exe': 'MZ' } })
  const { gameId, entryPoint } = build.content
  const of = { namespace: world.namespace, gameId, buildId: build.id }
  const BUILD = `/build/namespaces/${world.namespace}/games/${gameId}/builds/${build.id}`
  return {
    fetchSmartBuildManifestWithoutFiles: {
      with: of,
      asks: `GET ${BUILD}?withoutFiles=true`,
      headers: 'token only',
      reply: { size: 2, default_launch_process: { entry_point: entryPoint } },
    },
    fetchSmartBuildManifestStatus: {
      with: of,
      asks: `GET ${BUILD}/status`,
      headers: 'token only',
      reply: { status: 1, status_string: 'BUILD_READY' },
    },
    updateBuildManifestLaunchArgument: {
      with: { ...of, launch_argument: '' },
      asks: `PUT ${BUILD}/launch-argument`,
      body: { launch_argument: '' },
    },
    cancelUpload: { with: of, asks: `POST ${BUILD}/cancelupload` },
  }
})

test('an unknown status text is rejected; an unknown status number and a missing file list are accepted', () => {
  // 7 is in no status list, but `status` is a plain number, whereas `status_string` must be one of
  // the enum's names.
  const status = { status: 7, launch_argument: '', status_string: 'BUILD_READY' }
  expect(SmartBuildManifestStatusCodec.is(status)).toBe(true)
  expect(SmartBuildManifestStatusCodec.is({ ...status, status_string: 'READY' })).toBe(false)
  const texts = ['game_id', 'game_version_id', 'hash', 'id', 'namespace', 'updated_at', 'created_at']
  // Has no `files` key, like a manifest fetched without its files.
  const manifest = {
    ...Object.fromEntries(texts.map((name) => [name, ''])),
    status: 1,
    size: 1,
    default_launch_process: { entry_point: '', launch_argument: '' },
  }
  expect(SmartBuildManifestCodec.is(manifest)).toBe(true)
  // A list that is present is checked entry by entry, and this entry has only an `id`.
  expect(SmartBuildManifestCodec.is({ ...manifest, files: [{ id: 'f1' }] })).toBe(false)
  // `launch_argument` may be empty but not absent.
  expect(SmartBuildManifestCodec.is({ ...manifest, default_launch_process: { entry_point: '' } })).toBe(false)
})
