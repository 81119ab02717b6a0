/** Members who also work in the namespace of another studio. */
import type { Namespace } from '../../shared/api/invitations/records.ts'
import { list, record, text } from '../../shared/core/codec.ts'
import { bodyOf, errorCodes, existing, onlyFor, refuse, defineService } from '../http/service.ts'
import type { Member } from '../world/rows.ts'
import { perWorld } from '../world/world.ts'
import type { World } from '../world/world.ts'

const external = '/iam/v3/public/namespaces/{namespace}/external'

/**
 * Answered invitations stay in this list: accepting changes the status in place and nothing here
 * removes an entry.
 */
const invitationsOf = perWorld((): Namespace[] => [])

/** `inviteToNamespace(world, guest, 'harbor-works', ada)` */
export function inviteToNamespace(world: World, guest: Member, namespace: string, by: Member): Namespace {
  // The two namespaces must not be swapped: the origin is where the guest is at home, the external
  // one is where the guest is invited to work. acceptInvitation later grants the external one.
  const invitation: Namespace = {
    id: world.newId(`invitation to ${namespace}`),
    userId: guest.userId,
    originNamespace: guest.namespace,
    externalNamespace: namespace,
    invitedBy: by.userId,
    status: 'PENDING',
    created_at: world.time(),
    updated_at: world.time(),
    deleted_at: null,
  }
  // The stored object is also the returned one, so passing the result to acceptInvitation changes
  // what the routes list.
  invitationsOf(world).push(invitation)
  return invitation
}

/** Accepts the invitation, as the guest would do. */
export function acceptInvitation(world: World, invitation: Namespace): void {
  // The status is not checked here, so callers must pass a pending invitation. A second call would
  // add a second guest row.
  Object.assign(invitation, { status: 'ACCEPTED', updated_at: world.time() })
  // The route that lists a guest's namespaces reads world.guests and not the invitations. Without
  // this row an accepted invitation would open nothing.
  world.guests.push({ namespace: invitation.externalNamespace, userId: invitation.userId })
}

export const invitations = defineService('invitations', {
  [`GET ${external}/invitations`]: ({ world, member }) => ({
    data: invitationsOf(world).filter(({ userId }) => userId === member.userId),
  }),
  [`POST ${external}/invitations/{invitationId}/accept`]: ({ world, member, path }) => {
    // Searching by id and member together makes an invitation for somebody else look the same as
    // an unknown id.
    const invitation = existing(
      invitationsOf(world).find(({ id, userId }) => id === path.invitationId && userId === member.userId),
      'invitation',
    )
    // Has to come before acceptInvitation, which would otherwise push the same guest row again.
    if (invitation.status !== 'PENDING')
      refuse(409, errorCodes.conflict, 'the invitation was already answered')
    acceptInvitation(world, invitation)
  },
  [`GET ${external}/namespaces`]: ({ world, member }) => ({
    data: world.guests.filter(({ userId }) => userId === member.userId).map(({ namespace }) => namespace),
  }),

  'POST /iam/v3/admin/namespaces/{namespace}/external/users/invite': onlyFor(['admin'], (call) => {
    const invited = bodyOf(call, list(record({ emailAddress: text, roleId: text })))
    return invited.map(({ emailAddress: email, roleId }) => {
      const guest = call.world.members.find(({ emailAddress }) => emailAddress === email)
      // Returning the refusal lets TypeScript treat guest as found in the lines below.
      if (!guest) return refuse(404, errorCodes.userNotFound, `nobody has the address ${email}`)
      inviteToNamespace(call.world, guest, call.path.namespace, call.member)
      // This namespace is the guest's home, not the one in the path that the guest is invited to.
      const { userId, displayName: name, namespace } = guest
      return { userId, name, email, namespace, roles: [roleId] }
    })
  }),
})
