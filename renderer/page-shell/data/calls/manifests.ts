/** What the backend knows about the files of builds. Plain builds have a build info, smart builds a manifest. */
import {
  fetchBasicBuildInfoManifestByAppIdAndVersion,
  fetchBuildInfoStatusBulk,
} from '../../../../shared/api/build-info/operations.ts'
import type { BuildInfoStatus } from '../../../../shared/api/build-info/records.ts'
import {
  fetchSmartBuildManifestStatus,
  fetchSmartBuildManifestWithoutFiles,
} from '../../../../shared/api/smart-builds/operations.ts'
import type { SmartBuildManifest } from '../../../../shared/api/smart-builds/records.ts'
import { isLeft, mapRight, right } from '../../../../shared/core/result.ts'
import { retried } from '../../../foundation/backend/backend.ts'
import type { OfGame } from '../../../foundation/backend/backend.ts'
import { askEach, inBulk, nullAt } from './in-bulk.ts'
import type { Reply } from './in-bulk.ts'

export async function fetchBuildInfoStatusBulkWithRetry({
  gameId,
  versions,
  ...namespace
}: OfGame & { versions: string[] }): Promise<Reply<BuildInfoStatus[]>> {
  return versions.length === 0
    ? right([])
    : retried(fetchBuildInfoStatusBulk)({ ...namespace, appId: gameId, versions })
}

export const fetchBuildInfoStatusWithRetry = async ({ buildId, ...game }: OfGame & { buildId: string }) =>
  mapRight(
    await fetchBuildInfoStatusBulkWithRetry({ ...game, versions: [buildId] }),
    ([status]) => status ?? null,
  )

/** Returns null for a build whose files are missing or still uploading. */
export const fetchBasicManifestWithRetry = async ({
  gameId,
  buildInfoVersion,
  ...namespace
}: OfGame & { buildInfoVersion: string }) =>
  nullAt(
    await retried(fetchBasicBuildInfoManifestByAppIdAndVersion)({
      ...namespace,
      appId: gameId,
      version: buildInfoVersion,
    }),
    404,
    409,
  )

export const fetchBasicManifestBulk = ({
  buildInfoVersions,
  ...game
}: OfGame & { buildInfoVersions: readonly string[] }) =>
  inBulk(buildInfoVersions, async (buildId) =>
    mapRight(await fetchBasicManifestWithRetry({ ...game, buildInfoVersion: buildId }), (basic) => ({
      buildId,
      basic,
    })),
  )

/** Returns the status and manifest of each plain build by its id. Unknown builds are left out. */
export async function fetchMappedBasicAndStatusWithRetry({
  buildIds,
  ...game
}: OfGame & { buildIds: string[] }) {
  const statuses = await fetchBuildInfoStatusBulkWithRetry({ ...game, versions: buildIds })
  if (isLeft(statuses)) return statuses
  const statusOf = new Map(statuses.right.map((status) => [status.version, status]))
  const available = buildIds.filter((buildId) => statusOf.get(buildId)?.status === 'AVAILABLE')
  const manifests = await fetchBasicManifestBulk({ ...game, buildInfoVersions: available })
  return mapRight(manifests, (found) => {
    const basicOf = new Map(found.map(({ buildId, basic }) => [buildId, basic]))
    return new Map(
      buildIds.flatMap((buildId) => {
        const status = statusOf.get(buildId)
        return status ? [[buildId, { status, basic: basicOf.get(buildId) ?? null }] as const] : []
      }),
    )
  })
}

/** Without the list of files, which can take megabytes. */
export const fetchSmartBuildManifest = retried(fetchSmartBuildManifestWithoutFiles)
export const fetchSmartBuildManifestWithoutFilesWithRetry = fetchSmartBuildManifest
export const fetchLaunchArgumentSmartBuildByBuildIdWithRetry = fetchSmartBuildManifest
export const getSmartBuildManifestStatus = retried(fetchSmartBuildManifestStatus)

export interface SmartBuildManifestWithStatus extends SmartBuildManifest {
  status_string?: string
}

interface SmartBuilds extends OfGame {
  buildId: readonly string[]
  /** Receives each failure, so that the caller can retry. */
  onFailure?(reply: Reply<unknown>): unknown
}

/** Never fails. Builds whose manifest can't be read are left out. */
export async function fetchMappedSmartBuildManifestBulk({
  buildId: buildIds,
  onFailure,
  ...game
}: SmartBuilds) {
  const found = await askEach(buildIds, async (buildId): Promise<SmartBuildManifestWithStatus | null> => {
    const manifest = await fetchSmartBuildManifest({ ...game, buildId })
    if (isLeft(manifest)) {
      onFailure?.(manifest)
      return null
    }
    const status = await getSmartBuildManifestStatus({ ...game, buildId })
    if (isLeft(status)) return manifest.right
    return { ...manifest.right, status: status.right.status, status_string: status.right.status_string }
  })
  return right(new Map(found.flatMap((manifest) => (manifest ? [[manifest.id, manifest] as const] : []))))
}
