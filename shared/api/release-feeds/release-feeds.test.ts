/*
 * Checks which files the release feeds request, that no token goes with them, and which feed
 * fields may be absent. The operations built by `feed` are covered by the table for
 * `checkOperations`. The other exports are plain functions, so separate tests call them, either
 * against a running studio or with a `fetch` that records its URLs. The last test calls the codecs
 * without any request.
 */
import { expect, test } from 'vitest'

import { buildSettings } from '../../build-settings.ts'
import type { APIParam } from '../../request/api-param.ts'
import { startStudio } from '../../../studio/studio.ts'
import { checkOperations } from '../../../test/operation-cases.ts'
import * as operations from './operations.ts'
import { DownloadableLatestSdkDataCodec, DownloadableSdkDataCodec } from './records.ts'

/**
 * The studio's own release carries the version of this build, so replies and file names are
 * compared with the setting instead of a fixed number.
 */
const version = buildSettings.vars['APP_VERSION']!
/**
 * Shared by all entries below, because `feed` declares each operation with no headers and no
 * signal, and `send` passes only the method to `fetch`.
 */
const open = { headers: 'none', ignoresCallerSignal: true } as const

checkOperations('release-feeds', operations, {
  fetchDownloadableSdkData: {
    with: {},
    asks: 'GET /cdn/release.json',
    ...open,
    reply: { sdk: { latest: { files: [{ type: 'zip' }] } } },
  },
  fetchDownloadableSdkV2Data: {
    with: {},
    asks: 'GET /cdn/sdk_release.json',
    ...open,
    reply: { cli: { latest: {} } },
  },
  fetchDownloadableCliData: {
    with: {},
    asks: 'GET /cdn/cli_release.json',
    ...open,
    reply: { cli: { latest: {} } },
  },
  fetchDownloadableLatestSdkData: {
    with: {},
    asks: 'GET /cdn/latest.json',
    ...open,
    reply: { sdk: { latest: { version: '2.4.0' } } },
  },
  fetchDownloadableOtherSdkData: {
    with: {},
    asks: 'GET /cdn/other.json',
    ...open,
    reply: { sdk: { other: [{ version: '2.3.1' }] } },
    mayBeNull: ['other'],
  },
  fetchDownloadableDesktopAppData: {
    with: {},
    asks: 'GET /updates/win32-x64/revamp/latest.json',
    ...open,
    reply: { version, platform: 'win32' },
  },
})

test('the hub’s own releases can be fetched without signing in', async () => {
  const studio = await startStudio()
  const param = studio.apiParam()
  const windows = await operations.fetchUnauthorizedDownloadableDesktopAppData(param)
  const mac = await operations.fetchUnauthorizedDownloadableMacAppData(param)
  // The macOS reply is a raw `Response`. Reading its body starts here, while the studio is still
  // running, and is awaited after the stop.
  const macFeed = mac._tag === 'Right' ? mac.right.text() : undefined
  const fileName = `KelvoHub-${version}.exe`
  const size = await operations.fetchDownloadableDesktopAppSize({ apiParam: param, fileName })
  await studio.stop()
  expect(windows).toMatchObject({ right: { fileName } })
  // "." doesn't match a line break, so each match ends with its line. If the feed failed, `files`
  // is undefined and the comparison fails.
  const files = (await macFeed)?.match(/url: .*/g)
  expect(files).toEqual([
    `url: KelvoHub-${version}-universal.dmg`,
    `url: KelvoHub-${version}-universal-mac.zip`,
  ])
  // A failed request gives `false` here, which is not a number above 3,145,728, so it can't pass
  // unnoticed.
  expect(size._tag === 'Right' && size.right).toBeGreaterThan(3 * 1024 * 1024)
  // The three calls were awaited one by one, so their order is fixed. The size is asked for with
  // HEAD, which returns the header without the file.
  expect(studio.requests.map(({ method, path }) => `${method} ${path}`)).toEqual([
    'GET /updates/win32-x64/revamp/latest.json',
    'GET /darwin-universal/latest-mac.yml',
    `HEAD /updates/win32-x64/revamp/${fileName}`,
  ])
  for (const { headers } of studio.requests) expect(headers).not.toHaveProperty('authorization')
})

test('a base URL that ends in "/" is not normalised, and a missing size is 0', async () => {
  const asked: unknown[] = []
  // Only the URL that the function reads is given, hence the cast.
  const urls = { desktopReleaseURL: 'https://files.example/a/' } as APIParam['urls']
  const fetch: APIParam['fetch'] = async (url) => {
    asked.push(url)
    // A response without a body has no `content-length`, so `get` returns null and `Number(null)`
    // gives 0.
    return new Response(null)
  }
  const size = await operations.fetchDownloadableDesktopAppSize({
    apiParam: { urls, fetch },
    fileName: 'b.exe',
  })
  // The base ends in "/" and the join adds another, so both stay in the URL.
  expect(asked).toEqual(['https://files.example/a//b.exe'])
  expect(size).toMatchObject({ right: 0 })
})

// Only the origin is kept, so the path goes but port 8080 stays. "staging" anywhere in the URL
// selects the staging folder. Without a URL the origin is empty and the result starts with "/".
test.each([
  ['https://files.example/win32-x64/revamp', 'https://files.example/darwin-universal'],
  ['https://staging.example:8080/win32-x64', 'https://staging.example:8080/darwin-universal-staging'],
  [undefined, '/darwin-universal'],
])('for releases at %s, the macOS feed is in %s', (releaseURL, folder) => {
  expect(operations.getDownloadableMacUrl(releaseURL)).toBe(folder)
})

test('which fields of a release feed are optional', () => {
  const latest = { version: '1', releaseNotesURL: '', date: '', files: null }
  const line = { latest, other: null }
  // Everything fits the file codec except `size`, which is a number instead of a string.
  const file = { type: '', filename: '', url: '', sha512: '', size: 5 }
  expect(DownloadableSdkDataCodec.is({ sdk: line, cli: line })).toBe(true)
  expect(DownloadableSdkDataCodec.is({ cli: line })).toBe(false)
  expect(DownloadableSdkDataCodec.is({ sdk: { ...line, latest: { ...latest, files: [file] } } })).toBe(false)
  expect(DownloadableLatestSdkDataCodec.is({ sdk_addon_playstation5: 'unchecked' })).toBe(true)
})
