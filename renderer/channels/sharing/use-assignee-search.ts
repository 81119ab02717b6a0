import { useMemo, useState } from 'react'

import { debounce } from '../../foundation/helpers/helpers.ts'
import { useUserGroupList, useUserList } from '../../page-shell/data/users.ts'

/** A member or a group that may be let into a channel. */
export interface Assignee {
  id: string
  name: string
  /** The member's address, or how many are in the group. */
  label: string | number
  type: 'user' | 'group'
}

const END_OF_TYPING_MS = 1000
const SHORTEST_TEXT = 3
/** Of members and of groups. */
const MOST_FOUND = 3

/** Finds a few members and groups once the member has stopped typing. */
export function useAssigneeSearch(namespace: string) {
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
  const found: Assignee[] = [
    ...(users.data?.data ?? []).map(({ userId, displayName, emailAddress }) => ({
      id: userId,
      name: displayName ?? '',
      label: emailAddress ?? '',
      type: 'user' as const,
    })),
    ...(groups.data?.data ?? []).map(({ id, name, member_count }) => ({
      id,
      name,
      label: member_count ?? 0,
      type: 'group' as const,
    })),
  ]
  return {
    found: typed.length < SHORTEST_TEXT ? [] : found,
    isSearching: users.isFetching || groups.isFetching,
    search(text: string) {
      setTyped(text)
      searchLater(text)
    },
  }
}
