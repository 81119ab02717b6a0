import type { User, UserGroupWithMember } from '../../../shared/api/users/records.ts'
import type { HookError } from '../../foundation/backend/backend.ts'

/** A member or group that can get access to a channel, or an invitation. An external one is only an e-mail address. */
export interface Assignee {
  id: string
  name: string
  /** The member's address, or the number of people in the group. */
  label: string | number
  type: 'user' | 'group' | 'external'
  /** Only for a group. */
  members?: readonly Assignee[]
}

export interface SearchForAssignees {
  found: readonly Assignee[]
  isSearching: boolean
  error: HookError | null
  search(text: string): void
  /** Clears the search. */
  reset(): void
  hasNext?: boolean
  onLoadMore?(): void
}

export const describeUser = ({ userId, displayName, emailAddress }: User): Assignee => ({
  id: userId,
  name: displayName,
  label: emailAddress,
  type: 'user',
})

export const describeGroup = ({ id, name, member_count, members }: UserGroupWithMember): Assignee => ({
  id,
  name,
  label: member_count,
  type: 'group',
  members: members.map(({ user_id, display_name, email_address }) => ({
    id: user_id,
    name: display_name,
    label: email_address,
    type: 'user',
  })),
})
