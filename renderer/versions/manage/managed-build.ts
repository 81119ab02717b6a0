/** What members who manage a build see of it, read anew whenever they choose it. */
import type { BuildInfoStatus } from '../../../shared/api/build-info/records.ts'
import { isSmartBuild } from '../../../shared/api/builds/flags.ts'
import { fetchBuildById, updateBuildLKGByBuildId } from '../../../shared/api/builds/operations.ts'
import type { BuildComplete } from '../../../shared/api/builds/records.ts'
import { updateBuildManifestLaunchArgument } from '../../../shared/api/smart-builds/operations.ts'
import { SmartBuildManifestStatus } from '../../../shared/api/smart-builds/records.ts'
import { isLeft, mapRight, right } from '../../../shared/core/result.ts'
import { fetchState, mutation, once, retried } from '../../foundation/backend/backend.ts'
import type { Caller } from '../../foundation/backend/backend.ts'
import type { Reply } from '../../page-shell/data/calls/in-bulk.ts'
import {
  fetchLaunchArgumentBuildByBuildIdWithRetry,
  updateLaunchArgumentBuildByBuildIdWithRetry,
} from '../../page-shell/data/calls/launch-arguments.ts'
import {
  fetchMappedBasicAndStatusWithRetry,
  fetchSmartBuildManifest,
} from '../../page-shell/data/calls/manifests.ts'

/** The default launch arguments are kept with a build's files, so there are none without them. */
type BuildFiles =
  | { phase: 'absent' }
  /** Of a smart build: they are on their way, or have failed. */
  | { phase: 'unready' }
  | {
      phase: 'ready'
      /** Null when nothing was ever saved. */
      launchArguments: string | null
      /** The build's id where its arguments are kept. */
      argumentsId: string
    }

export interface ManagedBuild {
  build: BuildComplete
  /** Of a plain build, as far as the backend has heard of its files. */
  status: BuildInfoStatus['status'] | null
  files: BuildFiles
}

interface BuildOfGame extends Caller {
  namespace: string
  gameId: string
  buildId: string
}

type FilesAndStatus = Omit<ManagedBuild, 'build'>

const absent: BuildFiles = { phase: 'absent' }

async function fetchSmartFiles(asked: BuildOfGame): Promise<Reply<FilesAndStatus>> {
  const manifest = await fetchSmartBuildManifest(asked)
  if (isLeft(manifest)) return right({ status: null, files: absent })
  const { status, default_launch_process: start } = manifest.right
  const files: BuildFiles =
    status === SmartBuildManifestStatus.Ready
      ? { phase: 'ready', launchArguments: start.launch_argument, argumentsId: asked.buildId }
      : { phase: 'unready' }
  return right({ status: null, files })
}

async function fetchPlainFiles({ buildId, ...game }: BuildOfGame): Promise<Reply<FilesAndStatus>> {
  const pairs = await fetchMappedBasicAndStatusWithRetry({ ...game, buildIds: [buildId] })
  if (isLeft(pairs)) return pairs
  const { status, basic } = pairs.right.get(buildId) ?? {}
  if (!basic) {
    const isLost = status?.status === 'AVAILABLE'
    return right({ status: isLost ? null : (status?.status ?? null), files: absent })
  }
  const saved = await fetchLaunchArgumentBuildByBuildIdWithRetry({ ...game, buildId: basic.buildId })
  return mapRight(saved, ({ defaultLaunchArguments }) => ({
    status: status?.status ?? null,
    files: {
      phase: 'ready',
      launchArguments: defaultLaunchArguments || null,
      argumentsId: basic.buildId,
    },
  }))
}

async function fetchManagedBuild(asked: BuildOfGame): Promise<Reply<ManagedBuild>> {
  const found = await retried(fetchBuildById)(asked)
  if (isLeft(found)) return found
  const build = found.right
  const files = await (isSmartBuild(build) ? fetchSmartFiles(asked) : fetchPlainFiles(asked))
  return mapRight(files, (known) => ({ build, ...known }))
}

export const useManagedBuild = fetchState(fetchManagedBuild, { keepsData: true })

interface NewLaunchArguments extends Caller {
  namespace: string
  build: BuildComplete
  gameId: string
  argumentsId: string
  launchArguments: string
}

const updateLaunchArguments = ({
  build,
  gameId,
  argumentsId: buildId,
  launchArguments,
  ...caller
}: NewLaunchArguments) =>
  isSmartBuild(build)
    ? once(updateBuildManifestLaunchArgument)({
        ...caller,
        gameId,
        buildId,
        launch_argument: launchArguments,
      })
    : updateLaunchArgumentBuildByBuildIdWithRetry({
        ...caller,
        buildId,
        defaultLaunchArguments: launchArguments,
      })

export const useUpdateLaunchArguments = mutation(updateLaunchArguments)

/** Changes its status, its release notes, or both. */
export const useUpdateManagedBuild = mutation(once(updateBuildLKGByBuildId))
