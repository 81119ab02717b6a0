/** The people and groups that a member invites to a channel. */
import type { ChannelInviteResponse } from '../../../shared/api/channels/records.ts'
import type { Assignee } from '../sharing/assignees.ts'

/** Removes duplicates and keeps the first of each. */
export function onlyFirst(people: readonly Assignee[]): Assignee[] {
  const ids = new Set<string>()
  return people.filter(({ id }) => !ids.has(id) && ids.add(id))
}

const membersOf = ({ members = [] }: Assignee) => members

/** Returns the groups and also their members. */
export const withMembers = (people: readonly Assignee[]): Assignee[] =>
  onlyFirst([...people, ...people.flatMap(membersOf)])

const addressOf = ({ type, label }: Assignee) => (type === 'group' ? '' : String(label))

export function findInvitees(people: readonly Assignee[], typed: string): Assignee[] {
  const wanted = typed.trim().toLowerCase()
  return people.filter((one) => `${one.name} ${addressOf(one)}`.toLowerCase().includes(wanted))
}

/** Adds somebody to the chosen ones. A group replaces those of its members who were already chosen. */
export function choose(chosen: readonly Assignee[], added: Assignee): readonly Assignee[] {
  if (withMembers(chosen).some(({ id }) => id === added.id)) return chosen
  const replaced = new Set(membersOf(added).map(({ id }) => id))
  return [...chosen.filter(({ id }) => !replaced.has(id)), added]
}

/** One invitation for each person, even if several chosen groups contain them. */
export const listRecipients = (chosen: readonly Assignee[]) =>
  withMembers(chosen)
    .filter(({ type }) => type === 'user')
    .map((person) => ({
      recipient_email_address: addressOf(person),
      recipient_username: person.name,
      recipient_user_id: person.id,
    }))

const MOST_NAMES = 5

/** Names those whose invitation has failed. */
export function nameUnreached(errors: readonly ChannelInviteResponse[]): string {
  const names = errors.map((one) => one.recipient_username || one.recipient_email_address)
  const others = names.length - MOST_NAMES
  return names.slice(0, MOST_NAMES).join(', ') + (others > 0 ? ` and ${others} more` : '')
}
