import { validateEmail } from '../../foundation/validation/validation.ts'
import { useHomeFeatureFlags } from '../../page-shell/data/tenant.ts'
import { useSearchUserAndGroups } from './search-people.ts'
import type { Assignee, SearchForAssignees } from './assignees.ts'

/** Members and groups, or else the address itself that was typed, where the studio invites people from outside. */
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
    // Somebody who could not be looked for may well be a colleague.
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
