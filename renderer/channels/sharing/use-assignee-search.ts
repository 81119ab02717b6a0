import { useMemo, useState } from 'react'

import { debounce } from '../../foundation/helpers/helpers.ts'
import { useUserGroupList, useUserList } from '../../page-shell/data/users.ts'
import { describeGroup, describeUser } from './assignees.ts'
import type { SearchForAssignees } from './assignees.ts'

const END_OF_TYPING_MS = 1000
const SHORTEST_TEXT = 3
/** At most this many members, and as many groups. */
const MOST_FOUND = 3

/** Finds a few members and groups once the member has stopped typing. */
export function useAssigneeSearch(namespace: string): SearchForAssignees {
  const users = useUserList({})
  const groups = useUserGroupList()
  const [typed, setTyped] = useState('')
  const { fetchData: fetchUsers } = users
  const { fetchData: fetchGroups } = groups
  const searchLater = useMemo(
    () =>
      debounce((text: string) => {
        if (text.length < SHORTEST_TEXT) return
        const page = { limit: MOST_FOUND, offset: 0 }
        const query = text.trim()
        const question = query ? { query } : {}
        void fetchUsers({ namespace, additionalParams: { ...page, ...question } }, { keepsData: true })
        void fetchGroups({ namespace, ...page, additionalParams: question }, { keepsData: true })
      }, END_OF_TYPING_MS),
    [fetchUsers, fetchGroups, namespace],
  )
  const found = [
    ...(users.data?.data ?? []).map(describeUser),
    ...(groups.data?.data ?? []).map(describeGroup),
  ]
  function search(text: string) {
    setTyped(text)
    searchLater(text)
  }
  return {
    found: typed.length < SHORTEST_TEXT ? [] : found,
    isSearching: users.isFetching || groups.isFetching,
    error: users.error ?? groups.error,
    search,
    reset: () => search(''),
  }
}
