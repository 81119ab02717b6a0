/** The default launch arguments of builds. Members and tracks can override them. */
import {
  fetchLaunchArgumentBuildByBuildId,
  updateLaunchArgumentBuildByBuildId,
} from '../../../../shared/api/build-info/operations.ts'
import { updateBuildManifestLaunchArgument } from '../../../../shared/api/smart-builds/operations.ts'
import { left, mapRight } from '../../../../shared/core/result.ts'
import type { APIAsyncParam } from '../../../../shared/request/api-param.ts'
import { MissingSessionError } from '../../../../shared/request/failures.ts'
import { editNow, once, retried } from '../../../foundation/backend/backend.ts'
import type { OfGame } from '../../../foundation/backend/backend.ts'
import { nullAt } from './in-bulk.ts'
import type { Reply } from './in-bulk.ts'
import { fetchLaunchArgumentSmartBuildByBuildIdWithRetry } from './manifests.ts'

export const fetchLaunchArgumentBuildByBuildIdWithRetry = retried(fetchLaunchArgumentBuildByBuildId)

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

/** For both kinds of builds. For a plain build, `buildId` is its id in the build info. */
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

export interface LaunchArgumentsEdit extends OfGame {
  /** The id under which the arguments are stored. */
  buildId: string
  isSmart: boolean
  begun: string
  wanted: string
}

/** For both kinds of builds. */
export const updateLaunchArgumentBuildByBuildIdWithRetry = ({
  begun,
  wanted,
  isSmart,
  apiAsyncParam,
  namespace,
  gameId,
  buildId,
}: LaunchArgumentsEdit) =>
  editNow({
    showsTheirs: true,
    read: async () =>
      mapRight(
        await fetchDefaultLaunchArgsV2(apiAsyncParam, namespace, gameId, buildId, isSmart),
        ({ defaultLaunchArguments = '' }) => ({ text: defaultLaunchArguments }),
      ),
    begun: { text: begun },
    wanted: { text: wanted },
    write({ text }) {
      const build = { apiAsyncParam, namespace, buildId }
      return isSmart
        ? once(updateBuildManifestLaunchArgument)({ ...build, gameId, launch_argument: text })
        : once(updateLaunchArgumentBuildByBuildId)({ ...build, defaultLaunchArguments: text })
    },
  })
