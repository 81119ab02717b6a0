import { useQueryParams } from '../../page-shell/hooks/query-params.ts'

type IssueQuery = 'eventId' | 'versionId' | 'platform' | 'startTime' | 'endTime'

/** Which of an issue's crashes are listed, and the one that is open. It stands in the address. */
export function useIssueQuery() {
  const { getSearchQueryStringValue, setQueryParam, removeQueryParams, updateQueryParam } = useQueryParams()
  return {
    eventId: getSearchQueryStringValue('eventId'),
    versionId: getSearchQueryStringValue('versionId'),
    platform: getSearchQueryStringValue('platform'),
    startTime: getSearchQueryStringValue('startTime'),
    endTime: getSearchQueryStringValue('endTime'),
    /** An empty value leaves the address. */
    change(values: Partial<Record<IssueQuery, string>>): void {
      for (const [name, value] of Object.entries(values)) {
        if (value) setQueryParam(name, value)
        else removeQueryParams(name)
      }
      updateQueryParam({ replace: true })
    },
  }
}
