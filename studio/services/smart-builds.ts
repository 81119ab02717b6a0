/** Smart builds: their manifests for the hub, and their files for the maker's tool. */
import { createHash } from 'node:crypto'

import { record, text } from '../../shared/core/codec.ts'
import { contentReply } from '../http/reply.ts'
import { bodyOf, existing, onlyFor, defineService } from '../http/service.ts'
import { contributors } from '../world/roles.ts'
import type { BuildContent, BuildUploadState } from '../world/rows.ts'
import { contentOf } from './build-contents.ts'
import { filesByUuid } from './build-info.ts'
import { checksumOf } from '../content/digests.ts'

const build = '/build/namespaces/{namespace}/games/{gameId}/builds/{buildId}'

const statusTexts: Record<BuildUploadState, string> = {
  AVAILABLE: 'BUILD_READY',
  NOT_FOUND: 'BUILD_NOT_READY',
  UPLOADING: 'BUILD_UPLOADING',
  UPLOAD_INCOMPLETE: 'BUILD_UPLOAD_FAILED',
}

export const smartBuilds = defineService('smart-builds', {
  [`GET ${build}`]: async ({ world, path, query }) => {
    const content = existing(contentOf(world, path.buildId, 'smart'), 'build')
    const version = world.builds.find(({ id }) => id === path.buildId)?.game_version_id ?? ''
    return {
      ...manifest(content, version, path.namespace),
      ...(query['withoutFiles'] !== 'true' && { files: await fileEntries(content) }),
    }
  },
  [`GET ${build}/status`]: ({ world, path }) => {
    const content = existing(contentOf(world, path.buildId, 'smart'), 'build')
    return {
      status: readiness(content),
      launch_argument: content.launchArguments,
      status_string: statusTexts[content.state],
    }
  },
  [`PUT ${build}/launch-argument`]: onlyFor(contributors, (call) => {
    const content = existing(contentOf(call.world, call.path.buildId, 'smart'), 'build')
    content.launchArguments = bodyOf(call, record({ launch_argument: text })).launch_argument
  }),
  [`POST ${build}/cancelupload`]: onlyFor(contributors, ({ world, path }) => {
    const content = existing(contentOf(world, path.buildId, 'smart'), 'upload')
    if (content.state === 'UPLOADING') content.state = 'UPLOAD_INCOMPLETE'
  }),
  [`GET ${build}/files/{fileId}`]: ({ world, path, headers }) => {
    const { files } = existing(contentOf(world, path.buildId, 'smart'), 'build')
    return contentReply(existing(filesByUuid(files).get(path.fileId), 'file').content, headers.range)
  },
})

const readiness = ({ state }: BuildContent) => (state === 'AVAILABLE' ? 1 : 0)

const manifest = (content: BuildContent, versionId: string, namespace: string) => ({
  id: content.buildId,
  game_id: content.gameId,
  game_version_id: versionId,
  namespace,
  hash: createHash('sha256')
    .update(content.files.map(({ uuid }) => uuid).join())
    .digest('hex'),
  status: readiness(content),
  size: content.files.reduce((sum, file) => sum + file.content.bytes, 0),
  default_launch_process: { entry_point: content.entryPoint, launch_argument: content.launchArguments },
  created_at: content.updatedAt,
  updated_at: content.updatedAt,
})

/** The maker's tool needs the checksum to check the files that it has staged. */
const fileEntries = (content: BuildContent) =>
  Promise.all(
    content.files.map(async (file) => ({
      id: file.uuid,
      path: file.path,
      filesize: file.content.bytes,
      checksum: await checksumOf(file.content),
      status: readiness(content),
      created_at: content.updatedAt,
      updated_at: content.updatedAt,
    })),
  )
