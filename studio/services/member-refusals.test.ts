/*
 * Checks that requests about members, accounts and outside services are refused with the right
 * status and error code. Each row of a table holds a title, the two expected numbers and a
 * function that sends the request. One shared test body starts a studio, builds the scene with an
 * admin and an ordinary member, and hands it to that function. The requests go through the same
 * shared operations that are imported from the API folders, so a row covers the client's decoding
 * of the error as well as the refusal.
 */
import { expect, test } from 'vitest'

import * as crashIssues from '../../shared/api/crash-issues/operations.ts'
import * as devices from '../../shared/api/devices/operations.ts'
import * as invitations from '../../shared/api/invitations/operations.ts'
import * as linkedAccounts from '../../shared/api/linked-accounts/operations.ts'
import * as solsten from '../../shared/api/solsten/operations.ts'
import * as users from '../../shared/api/users/operations.ts'
import * as vantor from '../../shared/api/vantor/operations.ts'
import { extractServiceErrorCode } from '../../shared/request/backend-error.ts'
import type { Fetched } from '../../shared/request/guards.ts'
import { startStudio } from '../studio.ts'
import type { Studio } from '../studio.ts'
import { roleIds } from '../world/roles.ts'
import { inviteToNamespace } from './invitations.ts'

/**
 * Everything a row may need. The ids are only known once the studio has started, which is why rows
 * are functions of the scene and not finished requests.
 */
interface Scene {
  /** Ada is an admin, Luis an ordinary member. */
  ada: { apiParam: ReturnType<Studio['apiParam']>; namespace: string }
  /**
   * Same shape as Ada's entry, so a row can spread either of them into a request.
   */
  luis: Scene['ada']
  adaId: string
  gameId: string
  /** An invitation for Ada. */
  invitationId: string
}

/**
 * A complete body for an invitation. Rows spread it and override one field, such as the address or
 * the role, so that this field alone causes the refusal.
 */
const newcomer = {
  country: 'DE',
  displayName: 'Kim',
  emailAddress: 'kim@northlight.example',
  roleId: roleIds.user,
}

/**
 * The first number is the status, the second the service's own error code. Both are needed because
 * one status covers several reasons: 400 appears with 20002, 10138 and 10583. The password rows
 * show how: no code was mailed, so '1' cannot match, and 'password1' starts with a word that the
 * service rejects.
 */
const refusals: [string, number, number, (scene: Scene) => Promise<Fetched<unknown>>][] = [
  [
    'an invitation by an ordinary member',
    403,
    20013,
    ({ luis }) => users.inviteUser({ ...luis, ...newcomer }),
  ],
  [
    'a second account for an address',
    409,
    10133,
    ({ ada }) => users.inviteUser({ ...ada, ...newcomer, emailAddress: 'luis.ferreira@northlight.example' }),
  ],
  ['an unknown role', 400, 20002, ({ ada }) => users.inviteUser({ ...ada, ...newcomer, roleId: 'emperor' })],
  [
    'a request for an unknown account',
    404,
    20008,
    ({ ada }) => users.fetchUserById({ ...ada, userId: 'nobody' }),
  ],
  [
    'the removal of one’s own account',
    400,
    20002,
    ({ ada, adaId }) => users.deleteUser({ ...ada, userId: adaId }),
  ],
  [
    'a new password without the mailed code',
    400,
    10138,
    ({ ada }) =>
      users.resetPassword({
        ...ada,
        emailAddress: 'ada.brandt@northlight.example',
        code: '1',
        newPassword: 'x',
      }),
  ],
  [
    'a new password that is known from a data leak',
    400,
    10583,
    ({ ada }) =>
      users.updateCurrentUserNewPassword({ ...ada, newPassword: 'password1', languageTag: 'en-US' }),
  ],
  [
    'a request for somebody else’s linked accounts',
    403,
    20013,
    ({ luis, adaId }) => linkedAccounts.fetchLinkedAccountList({ ...luis, userId: adaId }),
  ],
  [
    'an invitation that was meant for somebody else',
    404,
    20029,
    ({ luis, invitationId }) => invitations.joinNamespaceInvitation({ ...luis, invitationId }),
  ],
  [
    'a request for an unknown crash issue',
    404,
    20029,
    ({ luis, gameId }) => crashIssues.fetchIssue({ ...luis, gameId, issueId: 'x' }),
  ],
  [
    'a device in an unknown group',
    404,
    20029,
    ({ luis }) =>
      devices.createDeviceGroupMember({ ...luis, deviceGroupId: 'x', bodyParams: { members: ['x'] } }),
  ],
  [
    'a sign-in to a game without a client',
    404,
    1180202402,
    ({ luis, gameId }) => vantor.requestLoginToVantor({ ...luis, gameId, username: 'a', password: 'b' }),
  ],
  [
    'a request for personas without a connected company',
    404,
    20029,
    ({ luis }) => solsten.fetchSolstenCompany(luis),
  ],
]

// The title fills the %s of the test's name and is not needed in the body.
test.each(refusals)('the studio rejects %s', async (_, status, errorCode, ask) => {
  // A studio of its own for each row keeps the changes of one request away from the others.
  const studio = await startStudio()
  const { world } = studio
  const ada = world.member('Ada Brandt', 'admin')
  // The row about a second account depends on this member, whose mail address it tries to use
  // again.
  const luis = world.member('Luis Ferreira', 'user')
  const { namespace } = world
  // Luis invites Ada, so the invitation belongs to her. When Luis tries to accept it, he must get
  // a 404.
  const result = await ask({
    ada: { apiParam: studio.apiParam(ada), namespace },
    luis: { apiParam: studio.apiParam(luis), namespace },
    adaId: ada.userId,
    gameId: world.game('Comet').id,
    invitationId: inviteToNamespace(world, ada, 'harbor-works', luis).id,
  })
  // Stops before the expectations, because a failed one would end the test and leave the studio
  // running.
  await studio.stop()
  // A request that succeeds has no left side and fails here.
  expect(result).toMatchObject({ left: { load: { data: { code: status } } } })
  // The check of the tag narrows the type for the call after it. For a successful result it would
  // yield false, which equals no error code.
  expect(result._tag === 'Left' && extractServiceErrorCode(result.left)).toBe(errorCode)
})
