/*
 * Runs the invitation operations against a test world and checks two of the codecs directly. Each
 * entry of the table gives the arguments, the request they must produce and the expected reply or
 * effect. The entries share one invitation, which brings Ada into the namespace "harbor-works".
 */
import { expect, test } from 'vitest'

import { inviteToNamespace } from '../../../studio/services/invitations.ts'
import { roleIds } from '../../../studio/world/roles.ts'
import { checkOperations } from '../../../test/operation-cases.ts'
import * as operations from './operations.ts'
import { JoinedNamespaceResponseCodec, NamespaceCodec } from './records.ts'

checkOperations('invitations', operations, ({ world }) => {
  const { namespace } = world
  const ada = world.members[0]!
  const petra = world.member('Petra Novak', 'user', { namespace: 'harbor-works' })
  // The invited member is Ada, as the guest entry after acceptance shows. The object is kept
  // because accepting changes its `status` in place, where `after` reads it.
  const invitation = inviteToNamespace(world, ada, 'harbor-works', petra)
  const body = [{ emailAddress: petra.emailAddress, roleId: roleIds.qa }]
  const EXTERNAL = `/iam/v3/public/namespaces/${namespace}/external`
  return {
    fetchNamespacesInvitationList: {
      with: { namespace },
      asks: `GET ${EXTERNAL}/invitations`,
      reply: { data: [{ externalNamespace: 'harbor-works', status: 'PENDING', deleted_at: null }] },
    },
    inviteUserToJoinNamespace: {
      with: { namespace, body },
      asks: `POST /iam/v3/admin/namespaces/${namespace}/external/users/invite`,
      body,
      reply: [{ userId: petra.userId, namespace: 'harbor-works' }],
    },
    joinNamespaceInvitation: {
      with: { namespace, invitationId: invitation.id },
      asks: `POST ${EXTERNAL}/invitations/${invitation.id}/accept`,
      // Accepting has two effects, and both are checked: the invitation changes its status, and
      // Ada becomes a guest of the other namespace. The exact comparison also catches a second
      // guest entry.
      after: () => {
        expect(invitation.status).toBe('ACCEPTED')
        expect(world.guests).toEqual([{ namespace: 'harbor-works', userId: ada.userId }])
      },
    },
    fetchJoinedNamespaceList: {
      with: { namespace },
      asks: `GET ${EXTERNAL}/namespaces`,
      scripted: { data: ['harbor-works'] },
    },
  }
})

test('an unknown invitation status is rejected, and joined namespaces must be strings', () => {
  const texts = { id: '', userId: '', originNamespace: '', externalNamespace: '', invitedBy: '' }
  const invitation = { ...texts, created_at: '', updated_at: '', deleted_at: null, status: 'DECLINED' }
  // This object has to pass first. The next one differs only in its status, so nothing else can be
  // the cause of its rejection.
  expect(NamespaceCodec.is(invitation)).toBe(true)
  expect(NamespaceCodec.is({ ...invitation, status: 'EXPIRED' })).toBe(false)
  // One number among the strings is enough to reject the whole reply.
  expect(JoinedNamespaceResponseCodec.is({ data: ['a', 1] })).toBe(false)
})
