/**
 * Polls the builds of a version. Each poll makes one request for the list and one for the upload statuses of all plain
 * builds. A build's manifest is only read when the build is new or has changed.
 */
import { useQuery, useQueryClient } from '@tanstack/react-query'
import { useCallback, useRef } from 'react'

import { isSmartBuild } from '../../../shared/api/builds/flags.ts'
import { fetchBuildList } from '../../../shared/api/builds/operations.ts'
import type { BuildComplete } from '../../../shared/api/builds/records.ts'
import type { BuildInfoStatus } from '../../../shared/api/build-info/records.ts'
import { isLeft, right } from '../../../shared/core/result.ts'
import type { ExtendedFetchErrors } from '../../../shared/request/failures.ts'
import { retried } from '../../foundation/backend/backend.ts'
import type { Caller, OfGame } from '../../foundation/backend/backend.ts'
import { useAPIAsyncParamContextNonAborting } from '../../foundation/bridge/api-async-param.tsx'
import { useMember } from '../../foundation/state/state.ts'
import { fetchSmartManifest } from '../../installation/installation.ts'
import type { DestinationBuild } from '../../installation/installation.ts'
import { askEach } from '../../page-shell/data/calls/in-bulk.ts'
import type { Reply } from '../../page-shell/data/calls/in-bulk.ts'
import {
  fetchBasicManifestWithRetry,
  fetchBuildInfoStatusBulkWithRetry,
} from '../../page-shell/data/calls/manifests.ts'

interface VersionOfGame {
  namespace: string
  gameId: string
  version: DestinationBuild['version']
}

type Files = Pick<DestinationBuild, 'buildInfoBasicStatusPair' | 'smartBuildManifest' | 'isUnread'>
type Known = ReadonlyMap<string, DestinationBuild>

/** Files that are complete only change when their build does. */
function isUnchanged(before: DestinationBuild, build: BuildComplete, status?: BuildInfoStatus): boolean {
  if (before.build.updated_at !== build.updated_at) return false
  const { buildInfoBasicStatusPair: plain, smartBuildManifest: smart } = before
  if (isSmartBuild(build)) return smart?.status_string === 'BUILD_READY'
  return Boolean(plain?.basic) && plain?.status.status === status?.status
}

interface AskedFiles {
  build: BuildComplete
  status: BuildInfoStatus | undefined
  /** The build as the last poll has found it. */
  before: DestinationBuild | undefined
  game: OfGame
}

/** If the manifest cannot be read, the build is still shown, and the next poll tries again. */
async function readFiles({ build, status, before, game }: AskedFiles): Promise<Files> {
  if (before && isUnchanged(before, build, status)) return before
  if (isSmartBuild(build)) {
    const manifest = await fetchSmartManifest({ ...game, buildId: build.id })
    const smartBuildManifest = isLeft(manifest) ? (before?.smartBuildManifest ?? null) : manifest.right
    const isUnread = isLeft(manifest) && !smartBuildManifest
    return { buildInfoBasicStatusPair: null, smartBuildManifest, isUnread }
  }
  if (status?.status !== 'AVAILABLE') {
    return { buildInfoBasicStatusPair: status ? { status, basic: null } : null, smartBuildManifest: null }
  }
  const manifest = await fetchBasicManifestWithRetry({ ...game, buildInfoVersion: build.id })
  const basic = isLeft(manifest) ? (before?.buildInfoBasicStatusPair?.basic ?? null) : manifest.right
  return { buildInfoBasicStatusPair: { status, basic }, smartBuildManifest: null }
}

const MOST_BUILDS = 1000

/** About as many cards as the largest window shows at once. */
export const SCREENFUL = 24

interface ReadOptions {
  /** The builds of the last poll. */
  known: Known
  /** Called with the first builds, before the manifests of the others have loaded. */
  onFirst?(builds: DestinationBuild[], total: number): void
}

/** Known builds keep their place, and stay even if the list no longer contains them. */
export async function readBuilds(
  { version, ...asked }: VersionOfGame & Caller,
  { known, onFirst }: ReadOptions,
): Promise<Reply<Known>> {
  const queryParams = { offset: 0, limit: MOST_BUILDS }
  const list = await retried(fetchBuildList)({ ...asked, gameVersionId: version.id, queryParams })
  if (isLeft(list)) return list
  const builds = list.right.data
  const plain = builds.filter((build) => !isSmartBuild(build)).map(({ id }) => id)
  const statuses = await fetchBuildInfoStatusBulkWithRetry({ ...asked, versions: plain })
  if (isLeft(statuses)) return statuses

  const statusOf = new Map(statuses.right.map((status) => [status.version, status]))
  const findAll = (some: readonly BuildComplete[]) =>
    askEach(some, async (build): Promise<DestinationBuild> => {
      const status = statusOf.get(build.id)
      const files = await readFiles({ build, status, before: known.get(build.id), game: asked })
      const { buildInfoBasicStatusPair, smartBuildManifest, isUnread = false } = files
      return { build, version, buildInfoBasicStatusPair, smartBuildManifest, isUnread }
    })
  const first = await findAll(builds.slice(0, SCREENFUL))
  onFirst?.(first, builds.length)
  const found = [...first, ...(await findAll(builds.slice(SCREENFUL)))]
  return right(new Map([...known, ...found.map((one) => [one.build.id, one] as const)]))
}

export interface BuildsOfVersion {
  builds: DestinationBuild[]
  /** Greater than `builds.length` while the others are still loading. */
  total: number
}

export const hasBuild = ({ builds }: BuildsOfVersion, buildId: string): boolean =>
  builds.some(({ build }) => build.id === buildId)

const PASS_MS = 8000

export function useGameVersionBuildsLoader({ gameId, version }: Omit<VersionOfGame, 'namespace'>) {
  const { namespace } = useMember()
  const own = useAPIAsyncParamContextNonAborting()
  const known = useRef<Known>(new Map())
  const client = useQueryClient()
  const queryKey = ['versionBuilds', { namespace, gameId, version }]
  const { data, error, refetch } = useQuery<BuildsOfVersion, ExtendedFetchErrors>({
    queryKey,
    async queryFn({ signal }) {
      const apiAsyncParam = { ...own, getAbortControllerSignal: () => signal }
      const read = await readBuilds(
        { apiAsyncParam, namespace, gameId, version },
        {
          known: known.current,
          onFirst(builds, total) {
            if (!client.getQueryData(queryKey)) client.setQueryData(queryKey, { builds, total })
          },
        },
      )
      if (isLeft(read)) throw read.left
      if (!signal.aborted) known.current = read.right
      const builds = [...read.right.values()]
      return { builds, total: builds.length }
    },
    refetchInterval: PASS_MS,
    retry: false,
    placeholderData: undefined,
  })
  const readAgain = useCallback(() => void refetch(), [refetch])
  /** False also when the builds could not be read. */
  const isGone = useCallback(
    async (buildId: string) => {
      const read = await refetch({ cancelRefetch: false })
      return read.isSuccess && !hasBuild(read.data, buildId)
    },
    [refetch],
  )
  /** Also removes builds that the list no longer contains. */
  const readAnew = useCallback(() => {
    known.current = new Map()
    void refetch()
  }, [refetch])
  return { data, error, readAgain, readAnew, isGone }
}
