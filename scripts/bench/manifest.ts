/** Measures how the page and the downloader read the manifests of large builds. */
import { BuildInfoManifestCodec } from '../../shared/api/build-info/records.ts'
import { decode } from '../../shared/core/codec.ts'
import { isLeft } from '../../shared/core/result.ts'
import { startBrowserHub } from '../../test/harness/browser-hub.ts'
import { openProxies } from '../../test/harness/proxies-page.ts'
import { startLoopbackServer } from '../../test/loopback-server.ts'
import type { Figure } from '../bench.ts'
import { watchStalls } from '../page-work.ts'

/**
 * Also appears in the label of the decoding figures, so changing it changes their names.
 */
const FILES = 100_000
const AT_MOST_MS = 300

const uuid = '00000000-0000-4000-8000-000000000000'
const checksum = 'ab'.repeat(32)

/**
 * The details of one file in a manifest of version 2. Version 1 lists blocks instead.
 */
const zsyncFile = {
  zsyncVersion: '0.6.2',
  uuid,
  filename: 'Data.pak',
  blockSize: 2048,
  length: 5,
  seqMatches: 1,
  weaksumLength: 4,
  strongsumLength: 16,
  url: 'file',
  fileChecksum: checksum,
  checksum,
}
const blocks = [{ uuid, offset: 0, checksum, urls: null }]

/**
 * Each file gets its own clone of the entry, as it would after parsing JSON. With one shared
 * object, the decoder would visit the same memory again and again and the figure would look too
 * good.
 */
const manifestOf = (buildInfoVersion: string, entry: object, fileCount = FILES) => ({
  buildId: 'info-1',
  appId: 'comet',
  baseUrls: ['https://store.example/a/'],
  displayVersion: '7',
  buildInfoVersion,
  files: Array.from({ length: fileCount }, (_, at) => ({
    path: `Content/Data${at}.pak`,
    uuid: `file-${at}`,
    filesize: at,
    checksum,
    ...structuredClone(entry),
  })),
})

/**
 * Returns a measurement that builds the manifest when it runs and starts the clock afterwards, so
 * just the decoding is timed.
 */
const decodeManifest = (version: string, entry: object) => (): Figure => {
  const manifest = manifestOf(version, entry)
  const startedMs = performance.now()
  const decoded = decode(BuildInfoManifestCodec, manifest)
  const value = performance.now() - startedMs
  if (isLeft(decoded)) throw new Error('The manifest was rejected')
  // Decoding has to return the very object it was given. A copy of 100,000 entries would cost time
  // and memory, so it counts as a failure even if its contents are equal.
  if ((decoded.right as unknown) !== manifest) throw new Error('The manifest was copied')
  const what = `manifest of version ${version} with ${FILES.toLocaleString('en')} files decoded`
  return { what, value, unit: 'ms', atMost: AT_MOST_MS }
}

const MOST_FILES = 250_000

/** Runs in the page. */
const fetchManifest = (baseUrl: string) => `fetchBuildInfoManifest({
  apiParam: { urls: { baseUrl: '${baseUrl}' }, accessToken: 'token' },
  namespace: 'studio',
  appId: 'comet',
  version: '7',
}).then((fetched) => fetched.right.files.length)`

/**
 * Serves the manifest from a loopback server and lets a real page fetch it. The body is serialized
 * once, before the server starts, so this work isn't part of the stall.
 */
async function readManifest(): Promise<Figure> {
  const body = JSON.stringify(manifestOf('2', { zsyncFile }, MOST_FILES))
  const headers = { 'access-control-allow-origin': '*', 'access-control-allow-headers': 'authorization' }
  // The page has another origin and sends an authorization header, so the browser first asks for
  // permission with OPTIONS. That request gets the same headers but no body.
  const server = await startLoopbackServer(({ method }) => ({
    headers,
    body: method === 'OPTIONS' ? '' : body,
  }))
  const hub = await startBrowserHub()
  try {
    await openProxies(hub.page)
    // Begins after the proxies have been opened, so that loading them doesn't count as a stall.
    const takeLongestStall = await watchStalls(hub.page)
    const count = await hub.page.evaluate<number>(fetchManifest(server.url))
    // Proves that the page has read the complete list, since a fetch that failed early would show
    // hardly any stall.
    if (count !== MOST_FILES) throw new Error('The manifest was not read')
    // The length counts characters, which equals bytes here because the manifest is plain ASCII.
    const megabytes = Math.round(body.length / 1e6)
    const what = `page reads a manifest of ${megabytes} MB: longest stall`
    return { what, value: await takeLongestStall(), unit: 'ms', atMost: 100 }
  } finally {
    await hub.stop()
    await server.close()
  }
}

export default [decodeManifest('2', { zsyncFile }), decodeManifest('1', { blocks }), readManifest]
