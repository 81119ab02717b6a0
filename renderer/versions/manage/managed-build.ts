/** What members who manage a build see of it, read again whenever they choose it, and what they change. */
import type { BuildInfoStatus } from '../../../shared/api/build-info/records.ts'
import { isSmartBuild } from '../../../shared/api/builds/flags.ts'
import { fetchBuildById, updateBuildLKGByBuildId } from '../../../shared/api/builds/operations.ts'
import type { BuildComplete } from '../../../shared/api/builds/records.ts'
import { updateBuildManifestLaunchArgument } from '../../../shared/api/smart-builds/operations.ts'
import { SmartBuildManifestStatus } from '../../../shared/api/smart-builds/records.ts'
import { isLeft, mapRight, right } from '../../../shared/core/result.ts'
import { editNow, fetchState, mutation, once, retried } from '../../foundation/backend/backend.ts'
import type { OfGame, Repairable } from '../../foundation/backend/backend.ts'
import { fetchBuildFiles, fetchPlainArguments } from '../../installation/installation.ts'
import type { Reply } from '../../page-shell/data/calls/in-bulk.ts'
import {
  fetchDefaultLaunchArgsV2,
  updateLaunchArgumentBuildByBuildIdWithRetry,
} from '../../page-shell/data/calls/launch-arguments.ts'

/** The default launch arguments are kept with a build's files, so there are none without them. */
type ManagedFiles =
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

/** What members say of a build. */
interface Release {
  status: string
  notes: string
}

export const readRelease = ({ build_status, is_stable, release_notes }: BuildComplete): Release => ({
  status: build_status || is_stable,
  notes: release_notes,
})

interface ReleaseEdit extends BuildOfGame, Repairable {
  begun: Partial<Release>
  wanted: Partial<Release>
}

/** The backend takes the notes only together with the status, which a colleague may have changed meanwhile. */
export const useEditRelease = mutation(({ begun, wanted, onRepaired, ...asked }: ReleaseEdit) =>
  editNow({
    showsTheirs: true,
    read: async () =>
      mapRight(await retried(fetchBuildById)(asked), (build) => ({ ...readRelease(build), build })),
    begun,
    wanted,
    kept: { ...asked, record: `release ${asked.buildId}`, onRepaired },
    write: ({ status, build }, { notes }) =>
      once(updateBuildLKGByBuildId)({
        ...asked,
        gameVersionId: build.game_version_id,
        isStable: status,
        isActive: build.is_active,
        ...(notes !== undefined && { releaseNotes: notes }),
      }),
  }),
)

interface LaunchArgumentsEdit extends BuildOfGame {
  /** Where the arguments are kept. */
  buildId: string
  isSmart: boolean
  begun: string
  wanted: string
}

export const useEditLaunchArguments = mutation(
  ({ begun, wanted, isSmart, apiAsyncParam, namespace, gameId, buildId }: LaunchArgumentsEdit) =>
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
          : updateLaunchArgumentBuildByBuildIdWithRetry({ ...build, defaultLaunchArguments: text })
      },
    }),
)
