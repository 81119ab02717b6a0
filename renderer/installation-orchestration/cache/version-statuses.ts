/** Reads the upload statuses of all builds on a page of versions. */
import { isSmartBuild } from '../../../shared/api/builds/flags.ts'
import { VersionSubAttrBuildsCodec } from '../../../shared/api/versions/records.ts'
import { list } from '../../../shared/core/codec.ts'
import type { TypeOf } from '../../../shared/core/codec.ts'
import { isLeft, right } from '../../../shared/core/result.ts'
import type { OfNamespace } from '../../foundation/backend/backend.ts'
import type { Reply } from '../../page-shell/data/calls/in-bulk.ts'
import {
  fetchBuildInfoStatusBulkWithRetry,
  fetchMappedSmartBuildManifestBulk,
} from '../../page-shell/data/calls/manifests.ts'

export type ListedBuild = TypeOf<typeof VersionSubAttrBuildsCodec>['builds'][number]

export interface BuildStatuses {
  /** In the order of their versions. */
  builds: ListedBuild[]
  /** Only plain builds, by id. */
  buildInfoStatusMap: ReadonlyMap<string, string>
  smartBuildStatusMap: ReadonlyMap<string, number>
}

export const NO_BUILDS: BuildStatuses = {
  builds: [],
  buildInfoStatusMap: new Map(),
  smartBuildStatusMap: new Map(),
}

const VersionsWithBuilds = list(VersionSubAttrBuildsCodec)

/** Empty unless every version lists its builds. */
export const findBuilds = (versions: unknown): ListedBuild[] =>
  VersionsWithBuilds.is(versions) ? versions.flatMap(({ builds }) => builds) : []

export async function fetchBuildStatuses(
  game: OfNamespace & { gameId: string },
  builds: ListedBuild[],
): Promise<Reply<BuildStatuses>> {
  const plain = builds.filter((build) => !isSmartBuild(build)).map(({ id }) => id)
  const smart = builds.filter(isSmartBuild).map(({ id }) => id)
  const statuses = await fetchBuildInfoStatusBulkWithRetry({ ...game, versions: plain })
  if (isLeft(statuses)) return statuses
  const manifests = await fetchMappedSmartBuildManifestBulk({ ...game, buildId: smart })
  return right({
    builds,
    buildInfoStatusMap: new Map(statuses.right.map(({ version, status }) => [version, status])),
    smartBuildStatusMap: new Map([...manifests.right].map(([id, { status }]) => [id, status])),
  })
}
