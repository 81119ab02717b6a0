import { validateEmail } from '../../foundation/validation/validation.ts'
import { useHomeFeatureFlags } from '../../page-shell/data/tenant.ts'
import { useSearchUserAndGroups } from './search-people.ts'
import type { Assignee, SearchForAssignees } from './assignees.ts'

/** Finds members and groups. If there are none and the studio invites outsiders, offers the typed address itself. */
export function useAccessSearch(namespace: string): SearchForAssignees {
  const { studio } = useHomeFeatureFlags()
  const { searchKeyword, searchWithDebounce, filteredUserList, filteredUserGroupList, ...lists } =
    useSearchUserAndGroups({ namespace })
  const isSearching = lists.isFetchingUserList || lists.isFetchingUserGroupList
  const known: Assignee[] = [...filteredUserList, ...filteredUserGroupList]
  const address = searchKeyword.trim()
  const isOutsider =
    studio.kelvo_connect === true &&
    !isSearching &&
    // After a failed search the address may still belong to a colleague.
    !lists.error &&
    known.length === 0 &&
    address !== '' &&
    validateEmail(address) === null
  return {
    found: isOutsider
      ? [{ id: address, name: 'External User', label: address, type: 'external' } satisfies Assignee]
      : known,
    isSearching,
    error: lists.error,
    search: searchWithDebounce,
    reset: lists.resetUserGroupSearch,
    hasNext: lists.hasNext,
    onLoadMore: lists.onLoadMore,
  }
}
