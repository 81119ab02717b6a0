/** Searches members and groups together, to give them access to something. */
import { useMemo, useState } from 'react'

import { fetchUserGroupList, fetchUserList } from '../../../shared/api/users/operations.ts'
import { Enum } from '../../../shared/core/enum.ts'
import { endlessList, repeating, retried } from '../../foundation/backend/backend.ts'
import type { Caller, OfNamespace } from '../../foundation/backend/backend.ts'
import { debounce } from '../../foundation/helpers/helpers.ts'

/** External: an e-mail address that belongs to nobody in the studio. */
export const UserType = Enum('user', 'group', 'external')

const END_OF_TYPING_MS = 1000

interface Search extends OfNamespace {
  query?: string
  limit: number
  offset: number
}

const useUsers = endlessList(
  'searchedUsers',
  repeating(({ apiAsyncParam, namespace, ...additionalParams }: Search) =>
    retried(fetchUserList)({ apiAsyncParam, namespace, additionalParams }),
  ),
  ({ userId }) => userId,
)
const useGroups = endlessList(
  'searchedGroups',
  repeating(({ query, ...page }: Search) =>
    retried(fetchUserGroupList)({ ...page, additionalParams: query === undefined ? {} : { query } }),
  ),
  ({ id }) => id,
)

export function useSearchUserAndGroups({ namespace, ...caller }: Partial<Caller> & { namespace: string }) {
  const [searchKeyword, setKeyword] = useState('')
  const searchWithDebounce = useMemo(() => debounce(setKeyword, END_OF_TYPING_MS), [])
  const query = searchKeyword.trim()
  const question = { ...caller, namespace, ...(query && { query }) }
  const users = useUsers(question)
  const groups = useGroups(question)
  return {
    searchKeyword,
    filteredUserList: users.rows.map(({ userId, emailAddress, displayName }) => ({
      id: userId,
      name: displayName,
      label: emailAddress,
      type: UserType.user,
    })),
    filteredUserGroupList: groups.rows.map(({ id, name, member_count }) => ({
      id,
      name,
      label: member_count,
      type: UserType.group,
    })),
    isFetchingUserList: users.isFetching,
    isFetchingUserGroupList: groups.isFetching,
    error: users.error ?? groups.error,
    searchWithDebounce,
    /** Clears the search at once, without waiting for the debounce. */
    resetUserGroupSearch() {
      setKeyword('')
      searchWithDebounce('')
    },
    hasNext: users.hasNext || groups.hasNext,
    onLoadMore() {
      for (const list of [users, groups]) if (list.hasNext) list.fetchNext()
    },
  }
}
