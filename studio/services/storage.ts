/** The HTTP routes of the object store. They need no session, only a signed URL. */
import { buildSettings } from '../../shared/build-settings.ts'
import { blockSumsOf } from '../content/digests.ts'
import { diffOf } from '../content/diff.ts'
import { contentReply, reply } from '../http/reply.ts'
import { errorCodes, existing, openly, refuse, defineService } from '../http/service.ts'
import type { OpenCall } from '../http/service.ts'
import { byInfoId, filesByUuid } from './build-info.ts'

/** Browsers need the right type to play a video. */
const contentTypes: Record<string, string> = {
  '.webm': 'video/webm',
  '.vtt': 'text/vtt',
  '.log': 'text/plain',
  '.xml': 'text/xml',
}

export const storage = defineService('storage', {
  'GET /storage/builds/{infoId}/{name}': openly((call) => buildObject(call, call.url)),
  'GET /storage/files/{...name}': openly((call) => {
    requireSignature(call, call.url, 'read')
    const { name } = call.path
    const type = contentTypes[name.slice(name.lastIndexOf('.'))]
    return contentReply(existing(call.studio.storage.get(name), 'file'), call.headers.range, type)
  }),
  'PUT /storage/files/{...name}': {
    access: 'open',
    isStreaming: true,
    async run({ url, studio, path, query, request }) {
      requireSignature({ studio, query }, url, 'write')
      await studio.storage.receive(path.name, request)
      return reply(200)
    },
  },
  'GET /storage/diffs/{source}/{destination}/{uuid}': openly(async ({ world, path }) => {
    const destination = existing(world.contents.get(path.destination), 'build')
    const file = existing(filesByUuid(destination.files).get(path.uuid), 'file')
    const old = world.contents.get(path.source)?.files.find((other) => other.path === file.path)
    const sums = (content: typeof file.content) => blockSumsOf(content, destination.blockSize)
    return diffOf(await sums(existing(old, 'file').content), await sums(file.content))
  }),

  // Serves the same blocks like a cache on the studio's local network.
  'GET /blocks-cache/healthz': openly(() => reply(200, buildSettings.localBlocksCacheSignature)),
  'GET /blocks-cache/storage/builds/{infoId}/{name}': openly((call) => {
    if (call.headers['x-forwarded-to'] !== call.studio.baseUrl) return reply(400, 'X-Forwarded-To is missing')
    return buildObject(call, call.url.slice('/blocks-cache'.length))
  }),
})

/** The block sums of a file need no signature, but the file itself does. */
async function buildObject(call: OpenCall<'infoId' | 'name'>, signedPath: string) {
  const content = existing(byInfoId(call.world, call.path.infoId), 'build')
  const isSummary = call.path.name.endsWith('.zsync')
  if (!isSummary) requireSignature(call, signedPath, 'read')
  const uuid = isSummary ? call.path.name.slice(0, -'.zsync'.length) : call.path.name
  const file = existing(filesByUuid(content.files).get(uuid), 'file')
  return isSummary
    ? blockSumsOf(file.content, content.blockSize)
    : contentReply(file.content, call.headers.range)
}

function requireSignature(
  { studio, query }: Pick<OpenCall, 'studio' | 'query'>,
  path: string,
  use: 'read' | 'write',
): void {
  if (!studio.storage.isSigned(path, query, use)) {
    refuse(403, errorCodes.forbidden, 'the address is not signed or has expired')
  }
}
