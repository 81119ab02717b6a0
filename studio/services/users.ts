/** The accounts of the studio's members and guests. */
import { BulkInviteUserRequestBodyCodec, UserInviteCodec } from '../../shared/api/users/records.ts'
import type { UserInvite } from '../../shared/api/users/records.ts'
import { list, optional, record, text } from '../../shared/core/codec.ts'
import { contains, listed } from '../http/filters.ts'
import { bodyOf, errorCodes, onlyFor, openly, cutPage, refuse, defineService } from '../http/service.ts'
import type { Call } from '../http/service.ts'
import { roleIds } from '../world/roles.ts'
import type { Role } from '../world/roles.ts'
import type { Member } from '../world/rows.ts'

const admin = '/iam/v3/admin/namespaces/{namespace}'

type UserCall = Call<'namespace' | 'userId'>

export const users = defineService('users', {
  'GET /iam/v3/public/users/search': openly(({ world, query }) => {
    // The address must match exactly, and the search covers the members of all namespaces.
    const member = world.members.find(({ emailAddress }) => emailAddress === query['emailAddress'])
    if (!member) return refuse(404, errorCodes.userNotFound, 'the account does not exist')
    return { emailAddress: member.emailAddress, namespace: member.namespace, platformId: '' }
  }),

  [`GET ${admin}/users/{userId}`]: userOf,
  // Lists the members whose own namespace is the one in the path. Guests have a separate route,
  // although both use the same search.
  [`GET ${admin}/users/search`]: (call) =>
    search(
      call,
      call.world.members.filter(({ namespace }) => namespace === call.path.namespace),
    ),
  [`GET ${admin}/external/users/search`]: (call) => search(call, guestsOf(call)),

  [`POST ${admin}/users/invite`]: onlyFor(['admin'], (call) => invite(call, bodyOf(call, UserInviteCodec))),
  [`POST ${admin}/users/invite/bulk`]: onlyFor(['admin'], (call) =>
    bodyOf(call, BulkInviteUserRequestBodyCodec).map((invitation) => invite(call, invitation)),
  ),
  [`PATCH ${admin}/users/{userId}`]: onlyFor(['admin'], (call) => {
    const { displayName, country } = bodyOf(
      call,
      record({ displayName: optional(text), country: optional(text) }),
    )
    const user = userOf(call)
    // Only a missing field keeps the old value. An empty text counts as given and is stored.
    Object.assign(user, { displayName: displayName ?? user.displayName, country: country ?? user.country })
  }),
  [`PUT ${admin}/users/{userId}/roles`]: onlyFor(['admin'], (call) => {
    const roles = bodyOf(call, list(text))
    // Each id is checked before the roles are replaced. The results are not needed, because roleOf
    // refuses an unknown id and that ends the request with the user's roles unchanged.
    roles.forEach(roleOf)
    userOf(call).roles = roles
  }),
  [`PUT ${admin}/users/roles/{roleId}`]: onlyFor(['admin'], (call) => {
    roleOf(call.path.roleId)
    // The role replaces all roles that a user had. usersOf finishes before the loop begins, so one
    // unknown user id stops the request before anyone is changed. Each user gets an array of their
    // own.
    for (const user of usersOf(call)) user.roles = [call.path.roleId]
  }),

  'DELETE /iam/namespaces/{namespace}/users/{userId}': onlyFor(['admin'], (call) =>
    removeUsers(call, [userOf(call)]),
  ),
  [`DELETE ${admin}/users`]: onlyFor(['admin'], (call) => removeUsers(call, usersOf(call))),
  [`DELETE ${admin}/external/users/{userId}`]: onlyFor(['admin'], (call) =>
    removeGuests(call, [call.path.userId]),
  ),
  [`DELETE ${admin}/external/users`]: onlyFor(['admin'], (call) =>
    removeGuests(call, bodyOf(call, list(text))),
  ),
})

/**
 * A guest entry holds only a user id and the namespace being visited, while the account itself is
 * among the world's members. An entry without a matching account adds nothing to the result.
 */
const guestsOf = ({ world, path }: Call<'namespace'>): Member[] => {
  const guests = world.guests.filter(({ namespace }) => namespace === path.namespace)
  return world.members.filter((member) => guests.some(({ userId }) => userId === member.userId))
}

/**
 * Finds an account that belongs to the namespace or is a guest in it. An account known only
 * elsewhere gets the same answer as one that does not exist. Someone in both lists is the same row
 * twice, so it does not matter which is found.
 */
function userOf(call: UserCall): Member {
  const known = [
    ...call.world.members.filter(({ namespace }) => namespace === call.path.namespace),
    ...guestsOf(call),
  ]
  const user = known.find(({ userId }) => userId === call.path.userId)
  return user ?? refuse(404, errorCodes.userNotFound, 'the account does not exist')
}

/** The accounts whose ids are in the request body. */
export const usersOf = (call: Call<'namespace'>): Member[] =>
  bodyOf(call, list(text)).map((userId) => userOf({ ...call, path: { ...call.path, userId } }))

function search(call: Call, rows: readonly Member[]) {
  // Without user ids in the query every row passes this part, and only the text query narrows the
  // list. That query is compared with the name and the address joined by a space.
  const ids = listed(call.query['userId'])
  const found = rows.filter(
    ({ userId, displayName, emailAddress }) =>
      (ids?.includes(userId) ?? true) && contains(`${displayName} ${emailAddress}`, call.query['query']),
  )
  return cutPage(call, found)
}

/**
 * The table goes from role to id, so the lookup runs backwards through its keys. An id without a
 * role ends the request, which lets callers use this function purely as a check.
 */
const roleOf = (roleId: string): Role =>
  (Object.keys(roleIds) as Role[]).find((role) => roleIds[role] === roleId) ??
  refuse(400, errorCodes.validation, `there is no role ${roleId}`)

/**
 * An address can be used once across all namespaces, not once in each. The role id is resolved
 * before the member is created, so an unknown role creates no account.
 */
function invite(
  { world, path }: Call<'namespace'>,
  { country, displayName, emailAddress, roleId }: UserInvite,
) {
  if (world.members.some((member) => member.emailAddress === emailAddress)) {
    return refuse(409, errorCodes.addressTaken, 'the e-mail address is already in use')
  }
  const { namespace } = path
  const details = { country, emailAddress, namespace, defaultPassword: true }
  return world.member(displayName, roleOf(roleId), details)
}

/**
 * If the caller is among the accounts, the whole request is refused before anything changes, so
 * the others on the list stay as well.
 */
function removeUsers(call: Call<'namespace'>, removed: readonly Member[]): void {
  const { world, member } = call
  if (removed.includes(member)) refuse(400, errorCodes.validation, 'nobody can remove their own account')
  world.members = world.members.filter((other) => !removed.includes(other))
  for (const row of world.groups) {
    // Groups hold copies and not the member rows, so they are matched by user id. The count is
    // stored separately and must be set again after each change.
    row.members = row.members.filter(({ user_id }) => removed.every(({ userId }) => userId !== user_id))
    row.member_count = row.members.length
  }
}

/**
 * Ends the visit to this namespace only: the account stays, and so do its guest entries elsewhere.
 * An entry is kept if its namespace differs or its id is not listed. Ids that are no guests here
 * are passed over without an error.
 */
function removeGuests({ world, path }: Call<'namespace'>, userIds: readonly string[]): void {
  world.guests = world.guests.filter(
    ({ namespace, userId }) => namespace !== path.namespace || !userIds.includes(userId),
  )
}
