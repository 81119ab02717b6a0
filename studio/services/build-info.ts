/** Plain builds: manifests, upload states, signed URLs and diff caches. */
import { list, optional, record, text } from '../../shared/core/codec.ts'
import { memoize } from '../../shared/core/cache.ts'
import { blockSumsOf, checksumOf } from '../content/digests.ts'
import { reply } from '../http/reply.ts'
import { bodyOf, errorCodes, existing, onlyFor, refuse, defineService } from '../http/service.ts'
import type { Call } from '../http/service.ts'
import { contributors } from '../world/roles.ts'
import type { BuildContent, BuildFile } from '../world/rows.ts'
import { perWorld } from '../world/world.ts'
import type { World } from '../world/world.ts'
import { contentOf, isSmart } from './build-contents.ts'

const builds = '/buildinfo/public/namespaces/{namespace}/builds/{appId}'

/** The pairs of builds ("source/destination") for which a diff was requested. */
export const diffCachesOf = perWorld(() => new Set<string>())

const DiffRequestCodec = record({
  diffCacheRequests: list(record({ appId: text, sourceVersion: text, destinationVersion: text })),
})

export const buildInfo = defineService('build-info', {
  [`GET ${builds}/versions/{version}/basic`]: ({ world, path }) =>
    basicManifest(world, uploaded(world, path)),
  [`GET ${builds}/versions/{version}`]: ({ world, studio, path }) =>
    manifest(world, studio.baseUrl, uploaded(world, path)),
  [`POST ${builds}/status`]: (call) =>
    bodyOf(call, record({ versions: list(text) })).versions.map((version) => ({
      appId: call.path.appId,
      version,
      status: contentOf(call.world, version, 'plain')?.state ?? 'NOT_FOUND',
    })),

  'POST /buildinfo/admin/namespaces/{namespace}/builds/{infoId}/blocks/urls': (call) => {
    const { uuids } = bodyOf(call, record({ uuids: list(text) }))
    const content = existing(byInfoId(call.world, call.path.infoId), 'build')
    const files = filesByUuid(content.files)
    const known = uuids.filter((uuid) => files.has(uuid))
    const address = (uuid: string) => call.studio.storage.sign(`/storage/builds/${content.infoId}/${uuid}`)
    return { urls: Object.fromEntries(known.map((uuid) => [uuid, address(uuid)])) }
  },

  'POST /buildinfo/admin/namespaces/{namespace}/diff/calculate/bulk': onlyFor(contributors, (call) => {
    const known = diffCachesOf(call.world)
    const pairs = bodyOf(call, DiffRequestCodec).diffCacheRequests.map(
      ({ sourceVersion, destinationVersion }) => `${sourceVersion}/${destinationVersion}`,
    )
    if (pairs.every((pair) => known.has(pair))) refuse(409, errorCodes.conflict, 'already requested')
    for (const pair of pairs) known.add(pair)
    return reply(202)
  }),
  'GET /buildinfo/public/namespaces/{namespace}/diff/cache/source/{source}/dest/{destination}': diffCache,

  'GET /buildinfo/admin/namespaces/{namespace}/v2/builds/{buildId}/launchargument': ({ world, path }) => {
    const { launchArguments } = existing(byEitherId(world, path.buildId), 'build')
    return launchArguments ? { defaultLaunchArguments: launchArguments } : {}
  },
  'PATCH /buildinfo/admin/namespaces/{namespace}/v2/builds/{buildId}': onlyFor(contributors, (call) => {
    const body = bodyOf(call, record({ launchArguments: optional(text) }))
    const content = existing(byEitherId(call.world, call.path.buildId), 'build')
    content.launchArguments = body.launchArguments ?? content.launchArguments
    return reply(200)
  }),

  'POST /buildinfo/public/namespaces/{namespace}/games/{gameId}/versions/{buildId}/cancelupload': onlyFor(
    contributors,
    ({ world, path }) => {
      const content = existing(contentOf(world, path.buildId, 'plain'), 'upload')
      if (content.state === 'UPLOADING') content.state = 'UPLOAD_INCOMPLETE'
    },
  ),
  'DELETE /buildinfo/v4/admin/namespaces/{namespace}/games/{appId}/builds/{versionId}': onlyFor(
    contributors,
    ({ world, path }) => void world.contents.delete(path.versionId),
  ),
})

/** Requests for launch arguments contain either the build's own id or the id of its stored files. */
const byEitherId = (world: World, id: string) => contentOf(world, id, 'plain') ?? byInfoId(world, id)

export const byInfoId = (world: World, infoId: string): BuildContent | undefined =>
  [...world.contents.values()].find((content) => content.infoId === infoId)

export const filesByUuid = memoize((files: BuildFile[]) => new Map(files.map((file) => [file.uuid, file])))

/** The request names either the build's id or the display version from its basic manifest. */
function uploaded(world: World, { appId, version }: { appId: string; version: string }): BuildContent {
  const content = [...world.contents.values()].find(
    (other) => other.gameId === appId && (other.buildId === version || other.displayVersion === version),
  )
  return content?.state === 'AVAILABLE' && !isSmart(world, content.buildId)
    ? content
    : refuse(404, errorCodes.notFound, 'build not found')
}

const platformNameOf = (world: World, { buildId }: BuildContent): string =>
  world.builds.find(({ id }) => id === buildId)?.platform_name ?? ''

const basicManifest = (world: World, content: BuildContent) => ({
  buildId: content.infoId,
  platformId: platformNameOf(world, content),
  appId: content.gameId,
  appSize: content.files.reduce((sum, file) => sum + file.content.bytes, 0),
  displayVersion: content.displayVersion,
})

async function manifest(world: World, baseUrl: string, content: BuildContent) {
  const entries = content.manifestForm === 2 ? entriesOf(content) : blockEntriesOf(content)
  return {
    buildId: content.infoId,
    appId: content.gameId,
    baseUrls: [`${baseUrl}/storage/builds/${content.infoId}/`],
    displayVersion: content.displayVersion,
    buildInfoVersion: String(content.manifestForm),
    obsoleteFiles: content.obsoleteFiles.map((path) => ({ path })),
    defaultLaunchProfile: content.entryPoint ? { defaultEntryPoint: content.entryPoint } : null,
    platformId: platformNameOf(world, content),
    launchArguments: content.launchArguments,
    files: await entries,
  }
}

const entriesOf = ({ files, blockSize }: BuildContent) =>
  Promise.all(
    files.map(async ({ path, uuid, content }) => {
      const checksum = await checksumOf(content)
      const zsyncFile = {
        zsyncVersion: '0.6.2',
        uuid: `${uuid}.zsync`,
        filename: path.split('/').at(-1),
        blockSize,
        length: content.bytes,
        seqMatches: 1,
        weaksumLength: 4,
        strongsumLength: 16,
        url: uuid,
        fileChecksum: checksum,
        checksum,
      }
      return { path, uuid, filesize: content.bytes, checksum, zsyncFile }
    }),
  )

/** The older manifest format, which lists every block. */
const blockEntriesOf = ({ files, blockSize }: BuildContent) =>
  Promise.all(
    files.map(async ({ path, uuid, content }) => {
      const { strong } = await blockSumsOf(content, blockSize)
      const blocks = strong.map((checksum, block) => ({
        uuid: `${uuid}-${block}`,
        offset: block * blockSize,
        checksum,
        urls: null,
      }))
      return { path, uuid, filesize: content.bytes, checksum: await checksumOf(content), blocks }
    }),
  )

function diffCache({ world, studio, path }: Call<'source' | 'destination' | 'namespace'>) {
  const source = existing(contentOf(world, path.source, 'plain'), 'build')
  const destination = existing(contentOf(world, path.destination, 'plain'), 'build')
  if (!diffCachesOf(world).has(`${path.source}/${path.destination}`)) {
    return refuse(404, errorCodes.notFound, 'diff cache not found')
  }
  const oldPaths = new Set(source.files.map((file) => file.path))
  return {
    summaryFile: 'summary.json',
    baseUrls: [`${studio.baseUrl}/storage/diffs/${path.source}/${path.destination}/`],
    diffCaches: destination.files
      .filter((file) => oldPaths.has(file.path))
      .map((file) => ({ filePath: file.path, diffFile: file.uuid })),
    inProgress: false,
  }
}
