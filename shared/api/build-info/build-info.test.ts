import { describe, expect, test, vi } from 'vitest'

import { checkOperations } from '../../../test/operation-cases.ts'
import { diffCachesOf } from '../../../studio/services/build-info.ts'
import { decode } from '../../core/codec.ts'
import * as operations from './operations.ts'
import {
  BuildInfoManifestCodec,
  BuildInfoV2ManifestCodec,
  RetrieveDiffCacheResponseCodec,
} from './records.ts'

const file = { path: 'Comet.exe', uuid: 'file-1', filesize: 5, checksum: 'ab' }
const zsyncFile = {
  zsyncVersion: '0.6.2',
  uuid: 'control-1',
  filename: 'Comet.exe',
  blockSize: 2048,
  length: 5,
  seqMatches: 1,
  weaksumLength: 4,
  strongsumLength: 16,
  url: 'file-1',
  fileChecksum: 'ab',
  checksum: 'cd',
}
const manifest = {
  buildId: 'info-1',
  appId: 'comet',
  baseUrls: ['https://store.example/a/'],
  displayVersion: '7',
  buildInfoVersion: '2',
  files: [{ ...file, zsyncFile }],
}
const blocks = [{ uuid: 'b1', offset: 0, checksum: 'ef', urls: null }]

checkOperations('build-info', operations, ({ world }) => {
  const { namespace } = world
  const comet = world.game('Comet')
  const build = comet.build({ files: 2, fileBytes: 100 })
  const update = comet.build()
  const { infoId, displayVersion, files } = build.content
  const uuid = files[0]!.uuid
  const PUBLIC = `/buildinfo/public/namespaces/${namespace}`
  const ADMIN = `/buildinfo/admin/namespaces/${namespace}`
  const buildIdRequest = {
    diffCacheRequests: [
      { appId: comet.id, sourceVersion: build.id, destinationVersion: update.id, priority: true },
    ],
  }
  return {
    fetchBasicBuildInfoManifestByAppIdAndVersion: {
      with: { namespace, appId: comet.id, version: build.id },
      asks: `GET ${PUBLIC}/builds/${comet.id}/versions/${build.id}/basic`,
      headers: 'token only',
      reply: { buildId: infoId, appId: comet.id, displayVersion },
    },
    fetchBuildInfoManifest: {
      with: { namespace, appId: comet.id, version: displayVersion },
      asks: `GET ${PUBLIC}/builds/${comet.id}/versions/${displayVersion}`,
      headers: 'token only',
      reply: { buildId: infoId, files: files.map(({ path }) => ({ path })) },
      mayBeNull: ['platformId', 'defaultLaunchProfile'],
    },
    fetchBuildInfoStatusBulk: {
      with: { namespace, appId: comet.id, versions: [build.id, 'other'] },
      asks: `POST ${PUBLIC}/builds/${comet.id}/status`,
      body: { versions: [build.id, 'other'] },
      reply: [{ status: 'AVAILABLE' }, { status: 'NOT_FOUND' }],
    },
    postRequestDispatchDiffCaching: {
      with: { namespace, buildIdRequest },
      asks: `POST ${ADMIN}/diff/calculate/bulk`,
      body: buildIdRequest,
      after: () => expect(diffCachesOf(world)).toEqual(new Set([`${build.id}/${update.id}`])),
    },
    fetchDiff: {
      with: { namespace, sourceBuildId: 'x', destinationBuildId: 'y' },
      asks: `GET ${PUBLIC}/diff/cache/source/x/dest/y`,
      headers: 'token only',
      scripted: { inProgress: true },
    },
    generateBuildInfoBlocksDownloadURLs: {
      with: { namespace, buildInfoBuildId: infoId, blockUUIDs: [uuid, 'other'] },
      asks: `POST ${ADMIN}/builds/${infoId}/blocks/urls`,
      body: { uuids: [uuid, 'other'] },
      reply: { urls: { [uuid]: expect.stringContaining(uuid) as string } },
    },
    fetchLaunchArgumentBuildByBuildId: {
      with: { namespace, buildId: build.id },
      asks: `GET ${ADMIN}/v2/builds/${build.id}/launchargument`,
      reply: {},
    },
    updateLaunchArgumentBuildByBuildId: {
      with: { namespace, buildId: build.id, defaultLaunchArguments: '-dev' },
      asks: `PATCH ${ADMIN}/v2/builds/${build.id}`,
      body: { launchArguments: '-dev' },
      after: () => expect(build.content.launchArguments).toBe('-dev'),
    },
    cancelUpload: {
      with: { namespace, gameId: comet.id, buildId: build.id },
      asks: `POST ${PUBLIC}/games/${comet.id}/versions/${build.id}/cancelupload`,
    },
    deleteUploadedBuild: {
      with: { namespace, appId: comet.id, versionId: build.id },
      asks: `DELETE /buildinfo/v4/admin/namespaces/${namespace}/games/${comet.id}/builds/${build.id}`,
      after: () => expect(world.contents.has(build.id)).toBe(false),
    },
  }
})

describe('build-info records', () => {
  test('an empty list of objects returns no signed addresses and sends no request', async () => {
    const fetch = () => Promise.reject(new Error('sent'))
    const apiParam = { accessToken: 'x', fetch, urls: { baseUrl: 'http://127.0.0.1' } as never }
    const argument = { apiParam, namespace: 'studio', buildInfoBuildId: 'info-1', blockUUIDs: [] }
    expect(await operations.generateBuildInfoBlocksDownloadURLs(argument)).toEqual({
      _tag: 'Right',
      right: { urls: {} },
    })
  })

  test.each([
    ['both kinds of entries', { ...manifest, files: [{ ...file, zsyncFile, blocks }] }, true],
    ['entries of version 1', { ...manifest, files: [{ ...file, blocks }] }, true],
    ['entries of no kind', { ...manifest, files: [file] }, false],
    ['no launch profile', { ...manifest, defaultLaunchProfile: null }, true],
    ['a broken launch profile', { ...manifest, defaultLaunchProfile: { defaultEntryPoint: 1 } }, false],
  ])('a manifest with %s', (_, value, passes) => {
    expect(BuildInfoManifestCodec.is(value)).toBe(passes)
  })

  test('a manifest of version 1 is decoded without collecting the mismatches with version 2', () => {
    const explain = vi.spyOn(BuildInfoV2ManifestCodec, 'explain')
    const old = { ...manifest, files: [{ ...file, blocks }] }
    expect(decode(BuildInfoManifestCodec, old)).toEqual({ _tag: 'Right', right: old })
    expect(explain).not.toHaveBeenCalled()
    decode(BuildInfoManifestCodec, { ...manifest, files: [file] })
    expect(explain).toHaveBeenCalled()
    explain.mockRestore()
  })

  test('a diff cache that is no longer in progress needs all its fields', () => {
    expect(RetrieveDiffCacheResponseCodec.is({ inProgress: false })).toBe(false)
    expect(RetrieveDiffCacheResponseCodec.is({ inProgress: true, baseUrls: 1 })).toBe(true)
  })
})
