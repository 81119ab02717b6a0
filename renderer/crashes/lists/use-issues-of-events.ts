import { useEffect, useState } from 'react'

import type { EventListResponse } from '../../../shared/api/crash-events/records.ts'
import { fetchIssue } from '../../../shared/api/crash-issues/operations.ts'
import type { Issue } from '../../../shared/api/crash-issues/records.ts'
import { isLeft } from '../../../shared/core/result.ts'
import type { ExtendedFetchErrors } from '../../../shared/request/failures.ts'
import { retried } from '../../foundation/backend/backend.ts'
import { useAPIAsyncParamContextNonAborting } from '../../foundation/bridge/api-async-param.tsx'

export type IssuesOfEvents = ReadonlyMap<string, { data?: Issue; error?: ExtendedFetchErrors }>

interface Events {
  namespace: string
  gameId: string
  /** Null until the first page has loaded. */
  searchResultList: EventListResponse | null
}

const readIssue = retried(fetchIssue)

/**
 * Loads the issues of all crashes on the page in parallel, so a slow or failed one doesn't delay the others. Issues of
 * earlier pages are kept.
 */
export function useFetchIssuesBySearchResult({
  namespace,
  gameId,
  searchResultList,
}: Events): IssuesOfEvents {
  const apiAsyncParam = useAPIAsyncParamContextNonAborting()
  const [issues, setIssues] = useState<IssuesOfEvents>(new Map())

  useEffect(() => {
    const left = new AbortController()
    const caller = { ...apiAsyncParam, getAbortControllerSignal: () => left.signal }

    async function read(issueId: string) {
      const result = await readIssue({ apiAsyncParam: caller, namespace, gameId, issueId })
      if (left.signal.aborted) return
      const issue = isLeft(result) ? { error: result.left } : { data: result.right }
      setIssues((known) => new Map(known).set(issueId, issue))
    }
    const issueIds = new Set(searchResultList?.data.map(({ issue_id: issueId }) => issueId))
    for (const issueId of issueIds) void read(issueId)
    return () => left.abort()
  }, [apiAsyncParam, namespace, gameId, searchResultList])
  return issues
}
