import { useQueryParams } from '../../page-shell/hooks/query-params.ts'

type IssueQuery = 'eventId' | 'versionId' | 'platform' | 'startTime' | 'endTime'

/** The open crash and the filters of an issue's crash list. They are kept in the URL. */
export function useIssueQuery() {
  const { getSearchQueryStringValue, setQueryParam, removeQueryParams, updateQueryParam } = useQueryParams()
  return {
    eventId: getSearchQueryStringValue('eventId'),
    versionId: getSearchQueryStringValue('versionId'),
    platform: getSearchQueryStringValue('platform'),
    startTime: getSearchQueryStringValue('startTime'),
    endTime: getSearchQueryStringValue('endTime'),
    /** An empty value is removed from the URL. */
    change(values: Partial<Record<IssueQuery, string>>): void {
      for (const [name, value] of Object.entries(values)) {
        if (value) setQueryParam(name, value)
        else removeQueryParams(name)
      }
      updateQueryParam({ replace: true })
    },
  }
}
