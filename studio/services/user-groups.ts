/** Named groups of members, with which a channel can be shared. */
import { optional, record, text } from '../../shared/core/codec.ts'
import { contains, listed } from '../http/filters.ts'
import { bodyOf, errorCodes, existing, onlyFor, cutPage, refuse, defineService } from '../http/service.ts'
import type { Call } from '../http/service.ts'
import type { Group, Member } from '../world/rows.ts'
import { usersOf } from './users.ts'

const ofNamespace = '/iam/v3/admin/namespaces/{namespace}/groups'
const one = `${ofNamespace}/{groupId}`

const ChangesCodec = record({ name: optional(text), description: optional(text) })

export const userGroups = defineService('user-groups', {
  [`GET ${ofNamespace}`]: (call) => {
    // Without ids in the query the filter below lets every group of the namespace through. With
    // ids, a group must be among them and also fit the text query.
    const ids = listed(call.query['groupId'])
    const groups = call.world.groups.filter(
      ({ id, name, namespace }) =>
        namespace === call.path.namespace &&
        (ids?.includes(id) ?? true) &&
        contains(name, call.query['query']),
    )
    return cutPage(call, groups)
  },
  [`POST ${ofNamespace}`]: onlyFor(['admin'], (call) => {
    const { name, description = '' } = bodyOf(call, record({ name: text, description: optional(text) }))
    const { namespace } = call.path
    // A name is unique within its namespace only. Two namespaces can each have a group "Testers",
    // and a different spelling such as "testers" counts as another name.
    if (call.world.groups.some((other) => other.name === name && other.namespace === namespace)) {
      return refuse(409, errorCodes.conflict, 'the group already exists')
    }
    // The group is made without members. The PUT route for members fills it later.
    return Object.assign(call.world.group(name, []), { description, namespace })
  }),
  [`PATCH ${one}`]: onlyFor(['admin'], (call) => {
    const row = groupOf(call)
    // A field that is left out keeps its current value. An empty description is a value of its own
    // and clears the old one.
    const { name = row.name, description = row.description } = bodyOf(call, ChangesCodec)
    Object.assign(row, { name, description })
  }),
  [`DELETE ${one}`]: onlyFor(['admin'], (call) => {
    const row = groupOf(call)
    // Emptying the group first takes its id out of every member's list. If only the row were
    // removed, members would keep the id of a group that is gone.
    setGroupMembers(call, row, [])
    call.world.groups = call.world.groups.filter((other) => other !== row)
  }),
  [`PUT ${one}/members`]: onlyFor(['admin'], (call) => setGroupMembers(call, groupOf(call), usersOf(call))),
})

const groupOf = ({ world, path }: Call<'namespace' | 'groupId'>): Group =>
  existing(
    world.groups.find(({ id, namespace }) => id === path.groupId && namespace === path.namespace),
    'group',
  )

/**
 * Membership is stored twice, as group ids on each member and as short entries on the group, and
 * this function keeps both in step. The given list replaces the old one: with A and B in the group
 * and B and C given, A loses the id and C gains it.
 */
function setGroupMembers({ world }: Call, row: Group, members: readonly Member[]): void {
  for (const member of world.members) {
    // Removing the id before adding it again keeps it from appearing twice for someone who stays
    // in the group.
    member.userGroups = member.userGroups.filter((id) => id !== row.id)
    // The comparison is by object, so the caller must pass rows from the world's own member list
    // and not copies. usersOf returns such rows.
    if (members.includes(member)) member.userGroups.push(row.id)
  }
  // These entries are copies. A later change of a member's name does not reach them until the
  // members are set again.
  row.members = members.map(({ userId, displayName, emailAddress }) => ({
    user_id: userId,
    display_name: displayName,
    email_address: emailAddress,
  }))
  row.member_count = members.length
}
