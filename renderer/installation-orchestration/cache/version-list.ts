/** A list of a game's versions that grows page by page, with the statuses of their builds. Used to choose a build. */
import { useCallback } from 'react'

import { GetGameVersionListResponseCodec } from '../../../shared/api/versions/records.ts'
import type { GetGameVersionListResponse } from '../../../shared/api/versions/records.ts'
import type { VersionFilter } from '../../../shared/api/versions/operations.ts'
import { isLeft, right } from '../../../shared/core/result.ts'
import { APIParamCall } from '../../../shared/request/api-param-call.ts'
import { fetchNextPage } from '../../../shared/request/pagination.ts'
import { fetchState } from '../../foundation/backend/backend.ts'
import type { Caller, OfNamespace } from '../../foundation/backend/backend.ts'
import type { Reply } from '../../page-shell/data/calls/in-bulk.ts'
import { fetchGameVersionsWithRetry } from '../../page-shell/data/calls/versions.ts'
import { fetchBuildStatuses, findBuilds, NO_BUILDS } from './version-statuses.ts'
import type { BuildStatuses } from './version-statuses.ts'

interface VersionList {
  versions: GetGameVersionListResponse
  buildStatus: BuildStatuses
}

interface Question {
  namespace: string
  gameId: string
  offset: number
  limit: number
  additionalParams?: VersionFilter
  /** For pages that show no builds. */
  disabledFetchBuildStatus?: boolean
}

const fetchPageAfter = ({ versions }: VersionList, { apiAsyncParam }: Caller) =>
  APIParamCall.callWithRetry(apiAsyncParam, fetchNextPage<GetGameVersionListResponse>, {
    path: versions.paging.next,
    codec: GetGameVersionListResponseCodec,
  })

const joinLists = (before: VersionList, { versions, buildStatus }: VersionList): VersionList => ({
  versions: { ...versions, data: [...before.versions.data, ...versions.data] },
  buildStatus: {
    builds: [...before.buildStatus.builds, ...buildStatus.builds],
    buildInfoStatusMap: new Map([
      ...before.buildStatus.buildInfoStatusMap,
      ...buildStatus.buildInfoStatusMap,
    ]),
    smartBuildStatusMap: new Map([
      ...before.buildStatus.smartBuildStatusMap,
      ...buildStatus.smartBuildStatusMap,
    ]),
  },
})

async function fetchVersionList({
  before,
  disabledFetchBuildStatus = false,
  ...question
}: Question & OfNamespace & { before?: VersionList }): Promise<Reply<VersionList>> {
  const { apiAsyncParam, namespace, gameId } = question
  const versions = await (before ? fetchPageAfter(before, question) : fetchGameVersionsWithRetry(question))
  if (isLeft(versions)) return versions
  const builds = findBuilds(versions.right.data)
  const statuses = disabledFetchBuildStatus
    ? right({ ...NO_BUILDS, builds })
    : await fetchBuildStatuses({ apiAsyncParam, namespace, gameId }, builds)
  if (isLeft(statuses)) return statuses
  const list = { versions: versions.right, buildStatus: statuses.right }
  return right(before ? joinLists(before, list) : list)
}

const useRead = fetchState(fetchVersionList, { overlaps: true })

export function useVersionList() {
  const { data, fetchData, ...state } = useRead()
  /** Does nothing before the first page has loaded, and at the end of the list. */
  const fetchNextVersions = useCallback(
    async (question: Question) =>
      data?.versions.paging.next && !state.isFetching
        ? fetchData({ ...question, before: data }, { keepsData: true })
        : null,
    [data, state.isFetching, fetchData],
  )
  return {
    ...state,
    data: data?.versions ?? null,
    buildStatus: data?.buildStatus ?? null,
    fetchData,
    fetchNext: fetchNextVersions,
  }
}
