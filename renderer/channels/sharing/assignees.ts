import type { User, UserGroupWithMember } from '../../../shared/api/users/records.ts'
import type { HookError } from '../../foundation/backend/backend.ts'

/** A member or a group that may be let into a channel, or invited to it. An external one is an address alone. */
export interface Assignee {
  id: string
  name: string
  /** The member's address, or how many are in the group. */
  label: string | number
  type: 'user' | 'group' | 'external'
  /** Of a group. */
  members?: readonly Assignee[]
}

export interface SearchForAssignees {
  found: readonly Assignee[]
  isSearching: boolean
  error: HookError | null
  search(text: string): void
  /** Forgets what was typed. */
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
