/** The maker's public files, and the optional features of each namespace. */
import { createHash } from 'node:crypto'

import { reply } from '../http/reply.ts'
import { openly, defineService } from '../http/service.ts'
import { perWorld } from '../world/world.ts'

/** The optional features of the studio's namespace. */
export const namespaceConfigOf = perWorld(() => ({ diffcache: true, solsten: false, kelvo_connect: false }))

/**
 * These names become both the keys of the feeds and the start of the file names.
 */
const lines = ['sdk', 'client_symbol_proxy', 'local_cache', 'cli', 'sdk_addon_xboxonegdk', 'sdk_addon_xsx']

/**
 * The feeds describe a latest and an older release per line, and their zip links lead back to the
 * files route here. Nothing is stored: the content is computed from the file name on each request.
 */
export const contentDelivery = defineService('content-delivery', {
  'GET /cdn/release.json': openly(({ studio }) => feed(lines, studio.baseUrl)),
  'GET /cdn/sdk_release.json': openly(({ studio }) => feed(lines, studio.baseUrl)),
  'GET /cdn/cli_release.json': openly(({ studio }) => feed(['sdk', 'cli'], studio.baseUrl)),
  'GET /cdn/latest.json': openly(({ studio }) =>
    mapLines(lines, (line) => ({ latest: release(line, '2.4.0', studio.baseUrl) })),
  ),
  'GET /cdn/other.json': openly(({ studio }) =>
    mapLines(lines, (line) => ({ other: [release(line, '2.3.1', studio.baseUrl)] })),
  ),
  'GET /cdn/files/{name}': openly(({ path }) => reply(200, download(path.name))),
  'GET /cdn/config/namespaces/{namespace}/config': ({ world }) => namespaceConfigOf(world),
})

/**
 * Turns names into an object keyed by them: `sdk` and `cli` give `{ sdk: …, cli: … }`.
 */
const mapLines = <T>(names: readonly string[], make: (line: string) => T) =>
  Object.fromEntries(names.map((line) => [line, make(line)]))

const feed = (names: readonly string[], baseUrl: string) =>
  mapLines(names, (line) => ({
    latest: release(line, '2.4.0', baseUrl),
    other: [release(line, '2.3.1', baseUrl)],
  }))

/**
 * Shared by the files route and `release`, so that the announced hash and size match what is
 * served.
 */
const download = (filename: string) => `This stands for the download ${filename}.\n`

function release(line: string, version: string, baseUrl: string) {
  const filename = `${line}-${version}.zip`
  const content = download(filename)
  // The size is sent as text: for `cli-2.4.0.zip` the content has 44 characters, the final newline
  // included. Characters equal bytes here as long as the text stays ASCII.
  return {
    version,
    releaseNotesURL: `${baseUrl}/cdn/files/${line}-${version}.txt`,
    date: '2026-11-17',
    files: [
      {
        type: 'zip',
        filename,
        url: `${baseUrl}/cdn/files/${filename}`,
        sha512: createHash('sha512').update(content).digest('hex'),
        size: String(content.length),
      },
    ],
  }
}
