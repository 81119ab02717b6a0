/**
 * The details of a build for members who manage it, and their edits. The details are read again whenever the member
 * chooses the build.
 */
import type { BuildInfoStatus } from '../../../shared/api/build-info/records.ts'
import { isSmartBuild } from '../../../shared/api/builds/flags.ts'
import { fetchBuildById } from '../../../shared/api/builds/operations.ts'
import type { BuildComplete } from '../../../shared/api/builds/records.ts'
import { SmartBuildManifestStatus } from '../../../shared/api/smart-builds/records.ts'
import { isLeft, mapRight, right } from '../../../shared/core/result.ts'
import { fetchState, mutation, retried } from '../../foundation/backend/backend.ts'
import type { OfGame } from '../../foundation/backend/backend.ts'
import { fetchBuildFiles, fetchPlainArguments } from '../../installation/installation.ts'
import { updateBuildsLKGWithRetry } from '../../page-shell/data/calls/builds.ts'
import type { Reply } from '../../page-shell/data/calls/in-bulk.ts'
import { updateLaunchArgumentBuildByBuildIdWithRetry } from '../../page-shell/data/calls/launch-arguments.ts'

/** The backend stores the default launch arguments with a build's files, so a build without files has none. */
type ManagedFiles =
  | { phase: 'absent' }
  /** A smart build whose files are still being uploaded, or whose upload has failed. */
  | { phase: 'unready' }
  | {
      phase: 'ready'
      /** Null when nothing was ever saved. */
      launchArguments: string | null
      /** The id under which the backend stores the arguments. */
      argumentsId: string
    }

export interface ManagedBuild {
  build: BuildComplete
  /** Null for a smart build, and for a plain one whose files the backend does not know. */
  status: BuildInfoStatus['status'] | null
  files: ManagedFiles
}

interface BuildOfGame extends OfGame {
  buildId: string
}

const absent: ManagedFiles = { phase: 'absent' }

async function manageSmartBuild(build: BuildComplete, asked: BuildOfGame): Promise<Reply<ManagedBuild>> {
  const found = await fetchBuildFiles(build, asked)
  const manifest = isLeft(found) ? null : found.right.smartBuildManifest
  if (!manifest) return right({ build, status: null, files: absent })
  const files: ManagedFiles =
    manifest.status === SmartBuildManifestStatus.Ready
      ? {
          phase: 'ready',
          launchArguments: manifest.default_launch_process.launch_argument,
          argumentsId: build.id,
        }
      : { phase: 'unready' }
  return right({ build, status: null, files })
}

async function managePlainBuild(build: BuildComplete, asked: BuildOfGame): Promise<Reply<ManagedBuild>> {
  const found = await fetchBuildFiles(build, asked)
  if (isLeft(found)) return found
  const { basic = null, status = null } = found.right.buildInfoBasicStatusPair ?? {}
  if (!basic) {
    const isLost = status?.status === 'AVAILABLE'
    return right({ build, status: isLost ? null : (status?.status ?? null), files: absent })
  }
  const { apiAsyncParam, namespace } = asked
  const { buildId: argumentsId } = basic
  const saved = await fetchPlainArguments({ apiAsyncParam, namespace, buildId: argumentsId })
  return mapRight(saved, (launchArguments) => ({
    build,
    status: status?.status ?? null,
    files: { phase: 'ready', launchArguments: launchArguments || null, argumentsId },
  }))
}

async function fetchManagedBuild(asked: BuildOfGame): Promise<Reply<ManagedBuild>> {
  const found = await retried(fetchBuildById)(asked)
  if (isLeft(found)) return found
  const manage = isSmartBuild(found.right) ? manageSmartBuild : managePlainBuild
  return manage(found.right, asked)
}

export const useManagedBuild = fetchState(fetchManagedBuild, { keepsData: true })

export const useEditRelease = mutation(updateBuildsLKGWithRetry)
export const useEditLaunchArguments = mutation(updateLaunchArgumentBuildByBuildIdWithRetry)
