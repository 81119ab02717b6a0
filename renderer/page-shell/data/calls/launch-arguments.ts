/** The arguments with which a build starts unless the member or the track says otherwise. */
import {
  fetchLaunchArgumentBuildByBuildId,
  updateLaunchArgumentBuildByBuildId,
} from '../../../../shared/api/build-info/operations.ts'
import { left, mapRight } from '../../../../shared/core/result.ts'
import type { APIAsyncParam } from '../../../../shared/request/api-param.ts'
import { MissingSessionError } from '../../../../shared/request/failures.ts'
import { once, retried } from '../../../foundation/backend/backend.ts'
import { nullAt } from './in-bulk.ts'
import type { Reply } from './in-bulk.ts'
import { fetchLaunchArgumentSmartBuildByBuildIdWithRetry } from './manifests.ts'

export const fetchLaunchArgumentBuildByBuildIdWithRetry = retried(fetchLaunchArgumentBuildByBuildId)
export const updateLaunchArgumentBuildByBuildIdWithRetry = once(updateLaunchArgumentBuildByBuildId)

export interface DefaultLaunchArguments {
  defaultLaunchArguments: string | undefined
}

/** For plain builds. */
export async function fetchDefaultLaunchArgs(
  apiAsyncParam: APIAsyncParam,
  namespace: string,
  buildId: string | null | undefined,
): Promise<Reply<DefaultLaunchArguments>> {
  if (!buildId) return left(MissingSessionError.make(null))
  const reply = await fetchLaunchArgumentBuildByBuildIdWithRetry({ apiAsyncParam, namespace, buildId })
  return mapRight(reply, ({ defaultLaunchArguments }) => ({ defaultLaunchArguments }))
}

/** For builds of either kind. A plain build is named by its id in the build info. */
export async function fetchDefaultLaunchArgsV2(
  apiAsyncParam: APIAsyncParam,
  namespace: string,
  gameId: string,
  buildId: string,
  isSmartBuild: boolean,
): Promise<Reply<DefaultLaunchArguments>> {
  if (isSmartBuild) {
    const build = { apiAsyncParam, namespace, gameId, buildId }
    return mapRight(await fetchLaunchArgumentSmartBuildByBuildIdWithRetry(build), (manifest) => ({
      defaultLaunchArguments: manifest.default_launch_process.launch_argument,
    }))
  }
  const reply = await fetchLaunchArgumentBuildByBuildIdWithRetry({ apiAsyncParam, namespace, buildId })
  return mapRight(nullAt(reply, 404), (found) => ({
    defaultLaunchArguments: found ? found.defaultLaunchArguments : '',
  }))
}
