import { anything } from '../../core/codec.ts'
import { right } from '../../core/result.ts'
import { describedBy, operation, unread } from '../operation/operation.ts'
import {
  BuildInfoBasicManifestCodec,
  BuildInfoLaunchArgumentCodec,
  BuildInfoManifestCodec,
  GenerateBlockDownloadURLsResponseCodec,
  GetBuildinfoStatusBulkResponseCodec,
  RetrieveDiffCacheResponseCodec,
} from './records.ts'
import type { DiffingCachingRequestBulk } from './records.ts'

const PUBLIC = 'buildinfo/public/namespaces/{namespace}'
const ADMIN = 'buildinfo/admin/namespaces/{namespace}'

/** Fetches the size and the key of a plain build. `appId` is the game id, `version` is the build id. */
export const fetchBasicBuildInfoManifestByAppIdAndVersion = operation(
  `GET ${PUBLIC}/builds/{appId}/versions/{version}/basic`,
  BuildInfoBasicManifestCodec,
  { headers: 'token only' },
)

/** Fetches the manifest with all files. `version` is the `displayVersion` of the basic manifest. */
export const fetchBuildInfoManifest = operation(
  `GET ${PUBLIC}/builds/{appId}/versions/{version}`,
  BuildInfoManifestCodec,
  { headers: 'token only' },
)

/** Fetches the upload states of plain builds. `versions` are build ids. */
export const fetchBuildInfoStatusBulk = operation(
  `POST ${PUBLIC}/builds/{appId}/status`,
  GetBuildinfoStatusBulkResponseCodec,
  { body: ({ versions }: { versions: string[] }) => ({ versions }) },
)

/** Asks the backend to compute the differences between builds. Fails with 409 if that has been requested before. */
export const postRequestDispatchDiffCaching = operation(`POST ${ADMIN}/diff/calculate/bulk`, anything, {
  body: ({ buildIdRequest }: { buildIdRequest: DiffingCachingRequestBulk }) => buildIdRequest,
})

/** Fetches the differences between two builds, or the message that they are still being computed. */
export const fetchDiff = operation(
  `GET ${PUBLIC}/diff/cache/source/{sourceBuildId}/dest/{destinationBuildId}`,
  RetrieveDiffCacheResponseCodec,
  { headers: 'token only' },
)

const requestDownloadURLs = operation(
  `POST ${ADMIN}/builds/{buildInfoBuildId}/blocks/urls`,
  GenerateBlockDownloadURLsResponseCodec,
  { body: ({ blockUUIDs }: { blockUUIDs: string[] }) => ({ uuids: blockUUIDs }) },
)

/** Returns signed download addresses of stored objects. An empty list sends no request. */
export const generateBuildInfoBlocksDownloadURLs = describedBy(
  requestDownloadURLs,
  async (argument: Parameters<typeof requestDownloadURLs>[0]) =>
    argument.blockUUIDs.length === 0 ? right({ urls: {} }) : requestDownloadURLs(argument),
)

export const fetchLaunchArgumentBuildByBuildId = operation(
  `GET ${ADMIN}/v2/builds/{buildId}/launchargument`,
  BuildInfoLaunchArgumentCodec,
)

export const updateLaunchArgumentBuildByBuildId = operation(`PATCH ${ADMIN}/v2/builds/{buildId}`, unread, {
  body: ({ defaultLaunchArguments }: { defaultLaunchArguments: string }) => ({
    launchArguments: defaultLaunchArguments,
  }),
})

/** Call `deleteUploadedBuild` afterwards to remove what has been uploaded. */
export const cancelUpload = operation(
  `POST ${PUBLIC}/games/{gameId}/versions/{buildId}/cancelupload`,
  anything,
)

/** Deletes the uploaded files of a plain build. `appId` is the game id, `versionId` is the build id. */
export const deleteUploadedBuild = operation(
  'DELETE buildinfo/v4/admin/namespaces/{namespace}/games/{appId}/builds/{versionId}',
  anything,
)
