import { fetchBuildInfoManifest } from '../../../shared/api/build-info/operations.ts'
import type { BuildInfoManifest } from '../../../shared/api/build-info/records.ts'
import { right } from '../../../shared/core/result.ts'
import type { Result } from '../../../shared/core/result.ts'
import type { APIAsyncParam } from '../../../shared/request/api-param.ts'
import type { ExtendedFetchErrors } from '../../../shared/request/failures.ts'
import { retried } from '../../foundation/backend/backend.ts'
import { downloadManagerProxy } from '../../foundation/proxies/proxies.ts'
import { folderOf } from '../engine/installers.ts'
import type { BuildBinding } from '../installed/mirrors.ts'

const fetchManifest = retried(fetchBuildInfoManifest)

/** Only for plain builds. Reads the manifest beside the build, or from the backend if that file is lost. */
export async function fetchManifestWithLocalAsPriority(
  { controlId, criteria }: BuildBinding,
  { apiAsyncParam, namespace }: { apiAsyncParam: APIAsyncParam; namespace: string },
): Promise<Result<ExtendedFetchErrors, BuildInfoManifest>> {
  const appDirectory = await folderOf(controlId)
  const saved = appDirectory ? await downloadManagerProxy.loadManifest({ controlId, appDirectory }) : null
  if (saved?.value) return right(saved.value)
  const { gameId: appId, buildId: version } = criteria
  return fetchManifest({ apiAsyncParam, namespace: criteria.namespace ?? namespace, appId, version })
}
