import { useEffect } from 'react'

import { useBuildList } from '../../page-shell/data/builds.ts'
import { offerBuilds } from './build-option.tsx'
import type { VersionOption } from './version-select.tsx'

interface Asked {
  namespace: string
  gameId: string
  version: VersionOption | null
  platformId: number
}

const FIRST_PAGE = { limit: 20, offset: 0 }

/** The builds of the version that match the track's platform. */
export function useHeadCandidates({ namespace, gameId, version, platformId }: Asked) {
  const { data, isFetching, buildStatus, fetchData, fetchBulkBuildStatus } = useBuildList()
  const versionId = version?.value

  useEffect(() => {
    if (!versionId) return
    const question = { namespace, gameId, gameVersionId: versionId, queryParams: FIRST_PAGE }
    void fetchData(question, {
      onSuccess: ({ data: builds }) => fetchBulkBuildStatus({ namespace, gameId, builds }),
    })
  }, [fetchData, fetchBulkBuildStatus, namespace, gameId, versionId])

  // Until the builds have loaded, or if that fails, those from the list of versions are used.
  const builds = (data?.data ?? version?.builds ?? []).filter(({ platform_id }) => platform_id === platformId)
  return { options: buildStatus ? offerBuilds(builds, buildStatus) : [], isLoading: isFetching }
}
