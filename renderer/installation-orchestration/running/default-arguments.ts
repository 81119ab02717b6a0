import { fetchLaunchArgumentBuildByBuildId } from '../../../shared/api/build-info/operations.ts'
import { fetchSmartBuildManifestWithoutFiles } from '../../../shared/api/smart-builds/operations.ts'
import { mapRight, right } from '../../../shared/core/result.ts'
import type { Result } from '../../../shared/core/result.ts'
import { APIAsyncParam } from '../../../shared/request/api-param.ts'
import { nullIfMissing, once } from '../../foundation/backend/backend.ts'
import type { OfBuild } from '../installed/mirrors.ts'
import type { OfNamespace } from '../cache/record-cache.ts'

/** Whoever has pressed Play wants to play. */
const LIMIT_MS = 3000

const fetchSmart = once(fetchSmartBuildManifestWithoutFiles)
const fetchPlain = nullIfMissing(once(fetchLaunchArgumentBuildByBuildId))

/** With which the build starts unless its track or the member has others. The studio is asked once. */
export async function fetchDefaultArguments(
  { binding: { criteria } }: OfBuild,
  { apiAsyncParam, namespace }: OfNamespace,
): Promise<Result<unknown, string>> {
  const { gameId, buildId, base } = criteria
  const caller = {
    apiAsyncParam: APIAsyncParam.withAnswerLimit(apiAsyncParam, { limitMs: LIMIT_MS }),
    namespace: criteria.namespace ?? namespace,
  }
  if (base.type === 'smartbuild') {
    const manifest = await fetchSmart({ ...caller, gameId, buildId })
    return mapRight(manifest, ({ default_launch_process: launch }) => launch.launch_argument)
  }
  if (!base.buildInfoId) return right('')
  const found = await fetchPlain({ ...caller, buildId: base.buildInfoId })
  return mapRight(found, (told) => told?.defaultLaunchArguments ?? '')
}
