/*
 * Runs the linked account operations against a test world in which one member already has an
 * "atlassian" account, then tests the look-ups on plain lists. The table states for each operation
 * its arguments, the request they must produce and, where it matters, the reply. It also marks the
 * two operations that must not pass on the caller's abort signal.
 */
import { expect, test } from 'vitest'

import { linkSampleAccount } from '../../../studio/services/linked-accounts.ts'
import { checkOperations } from '../../../test/operation-cases.ts'
import { getLinkedAccount, isAccountConnected, isPlatformTokenExpired } from './look-ups.ts'
import * as operations from './operations.ts'
import type { LinkedAccount } from './records.ts'

checkOperations('linked-accounts', operations, ({ world }) => {
  const { namespace } = world
  const { userId } = world.members[0]!
  // Linked before the requests run, so that there is an account to list and unlink, with "site-1"
  // as the selected site in the replies.
  const account = linkSampleAccount(world, world.members[0]!, 'atlassian')
  // The arguments that fill the path of the requests under `me`. `linkAccount` overrides the
  // platform with "jiraserver", which isn't linked yet.
  const of = { namespace, platformId: 'atlassian' }
  const USERS = `/iam/v3/public/namespaces/${namespace}/users`
  const PLATFORM = `${USERS}/me/platforms/atlassian`
  // Differs from the sample's "site-1", so the request is seen to carry the caller's choice and
  // not the site already selected.
  const site = { id: 'site-2', name: 'Northlight publishing', url: 'https://northlight-publishing.example' }
  const resources = { accessibleResources: [site], selectedResource: site }
  return {
    linkAccount: {
      with: { ...of, platformId: 'jiraserver', ticket: 'a&b=c' },
      asks: `POST ${USERS}/me/platforms/jiraserver`,
      headers: 'form',
      body: { ticket: 'a&b=c' },
      ignoresCallerSignal: true,
      reply: { selectedResource: { id: 'site-1' } },
    },
    setLinkAccountResources: {
      with: { ...of, ...resources },
      asks: `PATCH ${PLATFORM}/resources`,
      body: resources,
      ignoresCallerSignal: true,
    },
    fetchLinkedAccountResources: {
      with: of,
      asks: `GET ${PLATFORM}/resources`,
      reply: { selectedResource: { id: 'site-1' } },
    },
    fetchLinkedAccountList: {
      with: { namespace, userId },
      asks: `GET ${USERS}/${userId}/platforms`,
      reply: { data: [{ platformId: 'atlassian', isExpired: false }] },
      mayLack: ['displayName', 'emailAddress', 'platformId', 'platformUserId'],
    },
    unlinkAccount: {
      with: { ...of, platformNamespace: account.originNamespace },
      asks: `DELETE ${PLATFORM}`,
      body: { data: { platformNamespace: account.originNamespace } },
    },
  }
})

test('finds linked accounts by their platform', () => {
  // The look-ups read only `platformId` and `isExpired`, so the cast spares the test the other
  // required fields.
  const account = { platformId: 'atlassian', isExpired: false } as LinkedAccount
  const withoutPlatform = { platformId: '', isExpired: true } as LinkedAccount
  // The account without a platform comes first, so a look-up for "atlassian" has to pass over it.
  const accounts = [withoutPlatform, account]
  expect(getLinkedAccount('atlassian', accounts)).toBe(account)
  expect(getLinkedAccount('', accounts)).toBeUndefined()
  expect(isAccountConnected('jiraserver', accounts)).toBe(false)
  // The expiry check does match an account without a platform, unlike `getLinkedAccount` two lines
  // above.
  expect(isPlatformTokenExpired('', accounts)).toBe(true)
  expect(isPlatformTokenExpired('atlassian', undefined)).toBe(false)
})
