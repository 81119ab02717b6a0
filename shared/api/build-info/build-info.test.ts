import { describe, expect, test } from 'vitest'

import { checkOperations } from '../../../test/operation-cases.ts'
import * as operations from './operations.ts'
import { BuildInfoManifestCodec, RetrieveDiffCacheResponseCodec } from './records.ts'

const namespace = 'studio'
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

checkOperations('build-info', operations, {
  fetchBasicBuildInfoManifestByAppIdAndVersion: {
    with: { namespace, appId: 'comet', version: 'a build/7' },
    asks: 'GET /buildinfo/public/namespaces/studio/builds/comet/versions/a%20build%2F7/basic',
    headers: 'token only',
    reply: { buildId: 'info-1', platformId: '1', appId: 'comet', appSize: 5, displayVersion: '7' },
  },
  fetchBuildInfoManifest: {
    with: { namespace, appId: 'comet', version: '7' },
    asks: 'GET /buildinfo/public/namespaces/studio/builds/comet/versions/7',
    headers: 'token only',
    reply: manifest,
  },
  fetchBuildInfoStatusBulk: {
    with: { namespace, appId: 'comet', versions: ['7', '8'] },
    asks: 'POST /buildinfo/public/namespaces/studio/builds/comet/status',
    body: { versions: ['7', '8'] },
    reply: [{ appId: 'comet', version: '7', status: 'AVAILABLE' }],
  },
  postRequestDispatchDiffCaching: {
    with: {
      namespace,
      buildIdRequest: {
        diffCacheRequests: [{ appId: 'comet', sourceVersion: '7', destinationVersion: '8', priority: true }],
      },
    },
    asks: 'POST /buildinfo/admin/namespaces/studio/diff/calculate/bulk',
    body: {
      diffCacheRequests: [{ appId: 'comet', sourceVersion: '7', destinationVersion: '8', priority: true }],
    },
  },
  fetchDiff: {
    with: { namespace, sourceBuildId: 'x', destinationBuildId: 'y' },
    asks: 'GET /buildinfo/public/namespaces/studio/diff/cache/source/x/dest/y',
    headers: 'token only',
    reply: { inProgress: true },
  },
  generateBuildInfoBlocksDownloadURLs: {
    with: { namespace, buildInfoBuildId: 'info-1', blockUUIDs: ['b1', 'b2'] },
    asks: 'POST /buildinfo/admin/namespaces/studio/builds/info-1/blocks/urls',
    body: { uuids: ['b1', 'b2'] },
    reply: { urls: { b1: 'https://store.example/b1?signature=x' } },
  },
  fetchLaunchArgumentBuildByBuildId: {
    with: { namespace, buildId: 'b7' },
    asks: 'GET /buildinfo/admin/namespaces/studio/v2/builds/b7/launchargument',
    reply: {},
  },
  updateLaunchArgumentBuildByBuildId: {
    with: { namespace, buildId: 'b7', defaultLaunchArguments: '' },
    asks: 'PATCH /buildinfo/admin/namespaces/studio/v2/builds/b7',
    body: { launchArguments: '' },
  },
  cancelUpload: {
    with: { namespace, gameId: 'comet', buildId: 'b7' },
    asks: 'POST /buildinfo/public/namespaces/studio/games/comet/versions/b7/cancelupload',
  },
  deleteUploadedBuild: {
    with: { namespace, appId: 'comet', versionId: 'b7' },
    asks: 'DELETE /buildinfo/v4/admin/namespaces/studio/games/comet/builds/b7',
  },
})

describe('build-info records', () => {
  test('asking for no signed addresses sends nothing', async () => {
    const fetch = () => Promise.reject(new Error('sent'))
    const apiParam = { accessToken: 'x', fetch, urls: { baseUrl: 'http://127.0.0.1' } as never }
    const argument = { apiParam, namespace, buildInfoBuildId: 'info-1', blockUUIDs: [] }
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

  test('a diff cache is ready only when all of it is there', () => {
    expect(RetrieveDiffCacheResponseCodec.is({ inProgress: false })).toBe(false)
    expect(RetrieveDiffCacheResponseCodec.is({ inProgress: true, baseUrls: 1 })).toBe(true)
  })
})
