import type { VersionFilter } from '../../../shared/api/versions/operations.ts'
import { useAnswer } from '../../foundation/backend/backend.ts'
import { DEFAULT_DEBOUNCE_DELAY } from '../../foundation/helpers/helpers.ts'
import { useDebounceState } from '../../foundation/hooks/hooks.ts'

interface Question {
  namespace: string
  gameId: string
  limit: number
  offset: number
  additionalParams: VersionFilter
}

interface VersionPages {
  isFetching: boolean
  fetchData(question: Question): unknown
  fetchNext(question: Question): unknown
}

interface SearchedVersions extends VersionFilter {
  namespace: string
  gameId: string
  /** Nothing is requested while this is false. */
  isReady?: boolean
}

/**
 * For fields in which a member chooses one of a game's versions. The backend does the search and returns the versions
 * in pages:
 *
 *   const { list, field } = useVersionSearch(useGrowingVersionList(), { namespace, gameId })
 *   <SelectInput {...field} options={list.data?.data.map(…)} />
 */
export function useVersionSearch<List extends VersionPages>(
  versions: List,
  { namespace, gameId, isReady = true, ...filter }: SearchedVersions,
) {
  const [search, setSearch] = useDebounceState('', DEFAULT_DEBOUNCE_DELAY)
  const question = { namespace, gameId, limit: 20, offset: 0, additionalParams: { ...filter, search } }
  const list = useAnswer<Question, List>(versions, isReady ? question : null)
  return {
    list,
    field: {
      isLoading: list.isFetching,
      filterOption: null,
      onInputChange: setSearch,
      loadMore: () => void list.fetchNext(question),
    },
  }
}
