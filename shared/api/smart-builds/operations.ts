/*
 * Describes the requests about a single smart build: reading its manifest or status, changing its
 * launch argument and cancelling its upload. They share one path, and the two reads also ask for
 * token-only headers.
 */
import { anything } from '../../core/codec.ts'
import { operation } from '../operation/operation.ts'
import { SmartBuildManifestCodec, SmartBuildManifestStatusCodec } from './records.ts'

const BUILD = 'build/namespaces/{namespace}/games/{gameId}/builds/{buildId}'

export const fetchSmartBuildManifestWithoutFiles = operation(`GET ${BUILD}`, SmartBuildManifestCodec, {
  // Added to each request without an argument from the caller. The codec accepts the reply because
  // `files` is optional.
  query: () => ({ withoutFiles: true }),
  headers: 'token only',
})

export const fetchSmartBuildManifestStatus = operation(`GET ${BUILD}/status`, SmartBuildManifestStatusCodec, {
  headers: 'token only',
})

export const updateBuildManifestLaunchArgument = operation(`PUT ${BUILD}/launch-argument`, anything, {
  body: ({ launch_argument }: { launch_argument: string }) => ({ launch_argument }),
})

export const cancelUpload = operation(`POST ${BUILD}/cancelupload`, anything)
