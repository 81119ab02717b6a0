import { fetchLaunchArgumentBuildByBuildId } from '../../../shared/api/build-info/operations.ts'
import { fetchSmartBuildManifestWithoutFiles } from '../../../shared/api/smart-builds/operations.ts'
import { mapRight, right } from '../../../shared/core/result.ts'
import type { Result } from '../../../shared/core/result.ts'
import { APIAsyncParam } from '../../../shared/request/api-param.ts'
import { nullIfMissing, once, retried } from '../../foundation/backend/backend.ts'
import type { OfNamespace } from '../../foundation/backend/backend.ts'
import type { OfBuild } from '../installed/mirrors.ts'

const HURRY_MS = 3000

const inPeace = {
  fetchSmart: retried(fetchSmartBuildManifestWithoutFiles),
  fetchPlain: nullIfMissing(retried(fetchLaunchArgumentBuildByBuildId)),
}
const inHurry = {
  fetchSmart: once(fetchSmartBuildManifestWithoutFiles),
  fetchPlain: nullIfMissing(once(fetchLaunchArgumentBuildByBuildId)),
}

interface Options {
  /** True when a member is waiting after a press on Play. Then there is only one short attempt. */
  isUrgent?: boolean
}

/** Reads the build's default launch arguments, which are used unless the track or the member has others. */
export async function fetchDefaultArguments(
  { binding: { criteria } }: OfBuild,
  { apiAsyncParam, namespace }: OfNamespace,
  { isUrgent = false }: Options = {},
): Promise<Result<unknown, string>> {
  const { gameId, buildId, base } = criteria
  const { fetchSmart, fetchPlain } = isUrgent ? inHurry : inPeace
  const limit = isUrgent ? { limitMs: HURRY_MS } : {}
  const caller = {
    apiAsyncParam: APIAsyncParam.withAnswerLimit(apiAsyncParam, limit),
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
